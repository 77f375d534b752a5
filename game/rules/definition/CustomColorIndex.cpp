/*
 * Turns colour indices into names, letters and score colours through one table and one string,
 * both read by position. IsRealColor() guards each lookup, so the rainbow (999) or a negative
 * index never reaches them and gets a fallback instead.
 */
#include "game/rules/definition/CustomColorIndex.h"

#include "engine/core/Words.h"

namespace Custom
{

struct ColorOfGame
{
    const char* name;
    std::array<float, 3> score; // 0 to 255
};
// The entries stand in the order of the constants, RED{0} to ORANGE{5}, and "rygbpo" below follows
// the same order; a new colour needs its place in both and a higher Count.
static constexpr ColorOfGame Colors[CustomColorIndex::Count] = {{"Red", {255, 56, 35}},     {"Yellow", {255, 228, 47}},
                                                                {"Green", {130, 255, 38}},  {"Blue", {40, 214, 255}},
                                                                {"Purple", {251, 55, 255}}, {"Orange", {255, 168, 35}}};

std::string CustomColorIndex::ColorIndexToString(ColorIndex colorIndex)
{
    if (IsRealColor(colorIndex)) return Colors[colorIndex.Value()].name;
    if (colorIndex == ColorIndex::RANDOM) return "Random";
    if (colorIndex == ColorIndex::NO_COLOR) return "No Color (Single Touch)";
    return colorIndex.ToString();
}

std::string CustomColorIndex::ColorIndexToWord(ColorIndex colorIndex) { return InSmallLetters(ColorIndexToString(colorIndex)); }

char CustomColorIndex::ColorIndexToChar(ColorIndex colorIndex, char defaultValue)
{
    return IsRealColor(colorIndex) ? "rygbpo"[colorIndex.Value()] : defaultValue;
}

std::array<float, 4> ScoreColorMatcher::GetScoreColorByColorIndex(ColorIndex color)
{
    if (!CustomColorIndex::IsRealColor(color)) return {1, 1, 1, 1};
    const auto& [red, green, blue] = Colors[color.Value()].score;
    return {red / 255, green / 255, blue / 255, 1};
}

}
