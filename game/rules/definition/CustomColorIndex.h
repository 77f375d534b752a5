#pragma once

#include "game/Prelude.h"
#include "match3/model/ColorIndex.h"

namespace Custom
{

/// The game's colours.
struct CustomColorIndex
{
    static constexpr ColorIndex RED{0}, YELLOW{1}, GREEN{2}, BLUE{3}, PURPLE{4}, ORANGE{5}, RAINBOW{999};
    static constexpr int Count = 6; // without the rainbow

    static constexpr bool IsRealColor(ColorIndex colorIndex) { return unsigned(colorIndex.Value()) < unsigned(Count); }
    static std::string ColorIndexToString(ColorIndex colorIndex);
    static std::string ColorIndexToWord(ColorIndex colorIndex); // the same in small letters, as the names of sprites have it
    static char ColorIndexToChar(ColorIndex colorIndex, char defaultValue);
};

/// The colours of the points that pieces show; white for those without one.
struct ScoreColorMatcher
{
    static std::array<float, 4> GetScoreColorByColorIndex(ColorIndex color);
};

}
