/*
 * Takes the levels from FriBidi, but only when the piece holds a character of the right-to-left
 * blocks. Otherwise the zeros stand, which mean left to right. The result has one entry per
 * character, so both share their indices.
 */
#include "engine/text/ReadingOrder.h"

#include <algorithm>
#include <fribidi/fribidi.h>

namespace Engine
{

std::vector<uint8_t> ReadingLevels(std::u32string_view characters)
{
    std::vector<uint8_t> levels(characters.size());
    const auto isFromTheRight = [](char32_t one) { return (one >= 0x590 && one < 0x900) || (one >= 0xFB1D && one < 0xFEFD); };
    if (std::ranges::none_of(characters, isFromTheRight)) return levels;
    const std::vector<FriBidiChar> text(characters.begin(), characters.end());
    const auto count = FriBidiStrIndex(text.size());
    std::vector<FriBidiCharType> types(text.size());
    std::vector<FriBidiBracketType> brackets(text.size());
    std::vector<FriBidiLevel> found(text.size());
    fribidi_get_bidi_types(text.data(), count, types.data());
    fribidi_get_bracket_types(text.data(), count, types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_ON; // that of the first letter
    // The call returns the highest level plus one, so 0 means failure, and the zeros stay.
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, found.data()) != 0)
        std::ranges::transform(found, levels.begin(), [](FriBidiLevel level) { return uint8_t(level); });
    return levels;
}

}
