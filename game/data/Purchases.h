#pragma once

#include "game/data/SavedValue.h"

/// What others than the shop ask of it.
struct Purchases
{
    static inline SavedValue<Engine::DateTime> LastTime{"LAST_BUY_DATETIME", OnPhone}; // the least date before the first
};
