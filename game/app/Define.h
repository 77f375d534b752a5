#pragma once

#include "platform/core/Profile.h"

/// What kind of run this is.
struct Define
{
    static bool IsTesting() { return Vorteq::Profile::IsEnableCheat(); }
};
