/*
 * Wraps Base64 coding and compares text with wildcard patterns. Like first turns both texts into
 * lower-case wide characters, then MatchesWildcard walks them side by side.
 */
#include "platform/spare/StringExt.h"

#include "engine/core/Encoding.h"
#include "engine/core/Words.h"

#include <codecvt>
#include <locale>

namespace Vorteq
{

using namespace Engine;

// Working on wide characters lets ? stand for a whole letter such as é and not for one of its
// bytes. Text that is not valid UTF-8 makes from_bytes throw, which the Guard in Like catches.
static std::wstring LowerCharacters(std::string_view text)
{
    static const std::locale unicode("C.UTF-8");
    std::wstring characters = std::wstring_convert<std::codecvt_utf8<wchar_t>>().from_bytes(std::string(text));
    for (wchar_t& character : characters) character = std::tolower(character, unicode);
    return characters;
}

static bool MatchesWildcard(std::wstring_view text, std::wstring_view pattern)
{
    // Only the last star is remembered. With "abcb" and "*b" the star first takes "a" and b
    // matches, but text is left over; the star then takes "ab" and "abc", and the last b fits.
    size_t at = 0, in = 0, star = pattern.npos, takenByStar = 0;
    while (at < text.size())
    {
        if (in < pattern.size() && pattern[in] == '*')
        {
            star = in++;
            takenByStar = at;
        }
        else if (in < pattern.size() && (pattern[in] == '?' || pattern[in] == text[at]))
        {
            ++in;
            ++at;
        }
        else if (star == pattern.npos) return false;
        else
        {
            in = star + 1;
            at = ++takenByStar;
        }
    }
    // Only stars may be left of the pattern: "ab" matches "ab**" but not "ab?".
    return pattern.find_first_not_of('*', in) == pattern.npos;
}

std::string StringExt::Base64Encode(std::string_view src) { return Base64::Encode(src); }

std::optional<std::string> StringExt::Base64Decode(std::string_view src)
{
    return Guard([&] { return std::optional(Base64::Decode(src)); });
}

bool StringExt::IsBase64String(std::string_view s)
{
    s = Trim(s);
    // For "TQ==" the digits are "TQ" and two signs are padding. An empty text passes.
    const std::string_view digits = s.substr(0, s.find_last_not_of('=') + 1);
    // The unsigned type and the limit of 128 keep bytes of UTF-8 letters away from isalnum.
    const auto isDigit = [](unsigned char c) { return c < 128 && (std::isalnum(c) || c == '+' || c == '/'); };
    return s.size() % 4 == 0 && s.size() - digits.size() <= 3 && std::ranges::all_of(digits, isDigit);
}

bool StringExt::Like(std::string_view str, std::string_view wildcard)
{
    return Guard([&] { return MatchesWildcard(LowerCharacters(str), LowerCharacters(wildcard)); });
}

}
