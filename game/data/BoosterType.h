#pragma once

#include "engine/core/Describe.h"

/// Keys of the store and of texts are made of these names.
NAMED_ENUM(BoosterType, NONE, HAMMER, RAINBOW, BOMB, LINE, VERTICAL, HORIZONTAL, MINIBOMB, MAGICGLOVE)

/// The level that brings it.
constexpr int UnlockLevelOf(BoosterType type)
{
    switch (type)
    {
    case BoosterType::HAMMER: return 8;
    case BoosterType::HORIZONTAL: return 11;
    case BoosterType::VERTICAL: return 17;
    case BoosterType::MINIBOMB: return 19;
    case BoosterType::MAGICGLOVE: return 23;
    case BoosterType::NONE: return 0;
    default: return 7; // those that are chosen before a level
    }
}
