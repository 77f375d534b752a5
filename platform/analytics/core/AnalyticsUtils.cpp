/*
 * Checks, measures and cuts UTF-8 text by 16-bit units, and reads and extends the query of an
 * address. Measuring, cutting and replacing all rest on one rule that gives a character's whole
 * size to its first byte and nothing to the rest. The address functions parse the old query into a
 * map, merge the new entries into it and write the address again.
 */
#include "platform/analytics/core/AnalyticsUtils.h"

#include "foundation/logging/LogQuery.h"

namespace Q7NPlatform::AnalyticsBase
{

using Diagnostics::LogQuery;

// The test for 128 comes first because isalnum follows the locale for higher bytes, and those
// would cut into UTF-8 characters.
static bool IsSafeCharacter(unsigned char c) { return c < 128 && (std::isalnum(c) || c == '_'); }

/// For how many units a byte of UTF-8 stands: the first of a character for all of them.
static size_t UnitsOf(unsigned char c) { return c >= 0xF0 ? 2 : (c & 0xC0) == 0x80 ? 0 : 1; }

static std::string_view FirstUnits(std::string_view text, size_t count)
{
    size_t end = 0;
    // Continuation bytes weigh nothing, so they always follow their first byte into the result.
    // With "a", a four-byte character and a count of 2, the sum would go from 1 to 3, so only "a"
    // is kept.
    for (size_t units = 0; end < text.size() && (units += UnitsOf(text[end])) <= count;) ++end;
    return text.substr(0, end);
}

bool AnalyticsUtils::IsAlphanumericOrUnderscore(std::string_view str) { return std::ranges::all_of(str, IsSafeCharacter); }

std::string AnalyticsUtils::Convert2AlphanumericOrUnderscore(std::string_view str)
{
    std::string safe;
    // Appends one underscore for each unit, which keeps the length: "é" gives one, a four-byte
    // character two.
    for (const char c : str) safe.append(UnitsOf(c), IsSafeCharacter(c) ? c : '_');
    return safe;
}

size_t AnalyticsUtils::Length(std::string_view text)
{
    size_t units = 0;
    for (const char c : text) units += UnitsOf(c);
    return units;
}

std::string AnalyticsUtils::TruncateText(std::string_view text, size_t maxLen, std::string_view suffix)
{
    if (Length(text) <= maxLen) return std::string(text);
    if (Length(suffix) > maxLen) throw std::invalid_argument("the suffix is longer than the text may be");
    // The suffix counts towards the limit: "abcdefgh" with 5 and ".." keeps three units and gives
    // "abc..".
    return std::string(FirstUnits(text, maxLen - Length(suffix))).append(suffix);
}

std::vector<std::string> AnalyticsUtils::Slices(std::string_view text, size_t length)
{
    std::vector<std::string> slices;
    // Each turn removes the slice just made. An empty slice would make the loop endless, so it
    // throws, as happens with length 0, or with length 1 before a four-byte character.
    for (; !text.empty(); text.remove_prefix(slices.back().size()))
        if (slices.emplace_back(FirstUnits(text, length)).empty()) throw std::invalid_argument("a piece is too short for a character");
    return slices;
}

std::vector<std::string> AnalyticsUtils::SplitStrByPartLen(std::string_view str, size_t partLen)
{
    std::vector<std::string> pieces = Slices(str, partLen);
    // A full last piece gets an empty one after it: "abcd" by 2 gives "ab", "cd" and "", while
    // "abc" gives "ab" and "c".
    if (pieces.empty() || Length(pieces.back()) == partLen) pieces.emplace_back();
    return pieces;
}

StringMap AnalyticsUtils::ConvertUriQuery2Dict(std::string_view queryStr)
{
    StringMap dict;
    while (!queryStr.empty())
    {
        // Drops the separator in front of each part, the question mark at first and an ampersand
        // later, so the text must begin with one.
        queryStr.remove_prefix(1);
        const std::string_view part = queryStr.substr(0, queryStr.find('&'));
        queryStr.remove_prefix(part.size());
        const size_t sign = part.find('=');
        const std::string key(part.substr(0, sign));
        // One part without a sign, or a key that comes twice, discards everything read so far.
        if (sign == part.npos || dict.Contains(key)) return {};
        const std::string_view rest = part.substr(sign + 1);
        dict[key] = rest.substr(0, rest.find('='));
    }
    return dict;
}

std::string AnalyticsUtils::ConvertDict2UriQuery(const StringMap& dict) { return LogQuery::ToText(dict); }

std::string AnalyticsUtils::AddDict2Uri(std::string_view uri, const StringMap& dict)
{
    if (uri.find("://") == uri.npos) throw std::invalid_argument(fmt::format("\"{}\" is no absolute address", uri));
    StringMap query = ConvertUriQuery2Dict(LogQuery::QueryOf(uri));
    // An entry from dict replaces one of the same key in the address.
    for (const auto& [key, value] : dict) query[key] = value;
    return LogQuery::Address(uri, query);
}

std::string AnalyticsUtils::AddEventQueries2Uri(std::string_view uri, std::string_view eventName, const EventValues& values)
{
    if (ConvertUriQuery2Dict(LogQuery::QueryOf(uri)).Contains("e")) throw std::invalid_argument("the address names an event already");
    StringMap added;
    added["e"] = eventName;
    for (size_t i = 0; i < values.size(); ++i) added[fmt::format("v{0}", i + 1)] = values[i].ToString();
    return AddDict2Uri(uri, added);
}

}
