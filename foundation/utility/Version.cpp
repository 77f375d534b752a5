/*
 * Reads dotted numbers into a fixed array where -1 marks an absent part, and writes them back up
 * to the first -1.
 */
#include "foundation/utility/Version.h"

#include <charconv>

namespace Q7NModule::Utility
{

Version::Version(std::string_view text)
{
    size_t count = 0;
    bool isSound = true;
    for (const auto part : std::views::split(text, '.'))
    {
        int number = -1;
        const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
        // The count is checked before the write, so a fifth part throws instead of overrunning the
        // array; "1.-2" and "1..2" fail too.
        isSound = isSound && error == std::errc() && end == part.data() + part.size() && number >= 0 && count < parts.size();
        if (isSound) parts[count++] = number;
    }
    if (!isSound || count < 2) throw std::invalid_argument(fmt::format("\"{}\" is no version", text));
}

std::string Version::ToString() const { return fmt::format("{}", fmt::join(parts.begin(), std::ranges::find(parts, -1), ".")); }

}
