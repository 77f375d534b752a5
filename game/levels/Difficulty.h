#pragma once

#include "game/levels/DynamicThemeHelper.h"

namespace Custom
{

/// How a level is announced. The tables of the levels have it as this number.
NAMED_ENUM(Difficulty, NORMAL, HARD, SUPER_HARD)

inline DynamicThemeHelper::Theme ConvertToTheme(Difficulty difficulty)
{
    using Theme = DynamicThemeHelper::Theme;
    return difficulty == Difficulty::SUPER_HARD ? Theme::SuperHardLevel : difficulty == Difficulty::HARD ? Theme::HardLevel : Theme::Normal;
}

}
