/*
 * Hashes, replaces and wraps text, and expands a query such as "1-3,7" into indices. For the
 * query, QueryToIndices cuts at commas, ReadRange turns each piece into a first and a last number
 * with the help of ToInt, and the numbers are yielded one by one. A piece that cannot be read is
 * skipped, while too wide a range ends the walk with an exception.
 */
#include "foundation/utility/StringExtension.h"

#include "engine/core/Words.h"
#include "foundation/utility/ColoredDebug.h"

namespace Q7NModule::Utility
{

uint64_t Hash(std::string_view str)
{
    uint64_t hash = 5381;
    const auto add = [&](uint32_t unit) { hash = hash * 33 + unit; };
    for (size_t i = 0; i < str.size();)
    {
        // The lead byte tells how many bytes follow, and its mask narrows with them. For C3 A9 one
        // follows: 0xC3 & 0x1F is 3, and 3 << 6 | 0x29 is 0xE9, so this text hashes to 5381 * 33 +
        // 233 = 177806.
        const auto lead = uint8_t(str[i++]);
        const int more = lead < 0xC0 ? 0 : lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
        uint32_t point = more == 0 ? lead : lead & (0x3Fu >> more);
        for (int k = 0; k < more && i < str.size(); ++k) point = point << 6 | (uint8_t(str[i++]) & 0x3F);
        if (point < 0x10000)
        {
            add(point);
            continue;
        }
        // Beyond 0xFFFF a character counts as its two surrogates: U+1F600 adds 0xD83D, then
        // 0xDE00.
        add(0xD800 + ((point - 0x10000) >> 10));
        add(0xDC00 + (point & 0x3FF));
    }
    return hash;
}

std::string Replace(std::string text, std::string_view from, std::string_view to)
{
    if (from.empty()) return text;
    // The search goes on behind the inserted text, so "a" to "aa" turns "aba" into "aabaa" and
    // still ends.
    for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size())) text.replace(at, from.size(), to);
    return text;
}

std::string WrapLog(std::string_view str, bool clearFixes)
{
    std::string text = fmt::format("{}{}{}", GlobalLogWrapper::Prefix, str, GlobalLogWrapper::Postfix);
    if (clearFixes) GlobalLogWrapper::Reset();
    return text;
}

static std::optional<int> ToInt(std::string_view text)
{
    int value = 0;
    return Engine::FromText(value, Engine::Trim(text)) ? std::optional(value) : std::nullopt;
}

/// Its first and its last number.
static std::optional<std::pair<int, int>> ReadRange(const std::string& piece, int min, int max)
{
    const auto reject = [&](const std::string& why)
    {
        Engine::Log::Info(why);
        return std::nullopt;
    };
    if (const auto index = ToInt(piece)) return std::pair(*index, *index);

    const size_t hyphen = piece.find('-');
    if (hyphen == piece.npos || piece.find('-', hyphen + 1) != piece.npos)
        return reject("나눠진 부분이 하이픈으로 연결되어 있지 않습니다: " + piece);
    const std::string before = piece.substr(0, hyphen), after = piece.substr(hyphen + 1);
    // With the bounds 0 and 50, "20-" is 20 to 50 and "-" is 0 to 50.
    const std::optional<int> first = before.empty() ? min : ToInt(before), last = after.empty() ? max : ToInt(after);
    if (!first) return reject("하이픈 앞을 숫자로 변환할 수 없습니다: " + piece + " -> " + before);
    if (!last) return reject("하이픈 뒤를 숫자로 변환할 수 없습니다: " + piece + " -> " + after);
    if (*last < *first) return reject("시작 숫자가 뒤 숫자보다 큽니다. " + piece);
    return std::pair(*first, *last);
}

Engine::Generator<int> QueryToIndices(std::string query, int min, int max)
{
    for (const auto part : std::views::split(query, ','))
    {
        const std::string piece(part.begin(), part.end());
        if (piece.empty()) continue;
        const auto range = ReadRange(piece, min, max);
        if (!range)
        {
            Engine::Log::Info(piece + "은 변환할 수 없습니다.");
            continue;
        }
        // In 64 bits neither the difference nor the step past the last index can overflow. The
        // default bounds, 0 to 2147483646, just pass the check.
        const int64_t first = range->first, last = range->second;
        if (last - first >= INT_MAX) throw std::out_of_range(piece + " are too many numbers");
        for (int64_t index = first; index <= last; ++index) co_yield int(index);
    }
}

}
