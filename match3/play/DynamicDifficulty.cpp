/*
 * Turns the text of a table's key into a difficulty, refusing text that isn't wholly a number and
 * clamping numbers out of range.
 */
#include "match3/play/DynamicDifficulty.h"

#include <charconv>

using namespace Engine;

namespace Gildrake
{

std::optional<DynamicDifficulty> DynamicDifficulty::Parse(std::string_view text)
{
    int value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Parsing stops at the first character that doesn't fit, so "2x" reads 2 but is refused
    // because the end isn't reached.
    if (error != std::errc() || end != text.data() + text.size())
    {
        Guard([&] { throw std::invalid_argument(fmt::format("\"{}\" is no difficulty", text)); });
        return {};
    }
    // A number out of range is still accepted: "7" becomes 3.
    return From(value);
}

}
