/*
 * Splits an address into host and query, and the query into named values. The constructor checks
 * length and scheme, cuts off the fragment and keeps the query undecoded. Parameters then decodes
 * in a fixed order: HTML references first, then the split at '&', then the URL escapes of each
 * name and value. An escaped '&' thus stays inside its value.
 */
#include "platform/deep_link/Link.h"

#include "engine/core/Encoding.h"
#include "engine/core/Words.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <ranges>
#include <stdexcept>

namespace Q7NPlatform::DeepLink
{

namespace
{

// The cast matters: isalnum is undefined for the negative values that a char above 127 may have.
bool IsLetterOrDigitOr(char c, std::string_view others) { return std::isalnum(uint8_t(c)) || others.find(c) != others.npos; }

std::optional<uint32_t> NumberIn(std::string_view digits, int base)
{
    uint32_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, base);
    // The whole text must be the number. Empty text, "80a" and what exceeds 32 bits all give
    // nothing.
    return error == std::errc() && end == digits.data() + digits.size() ? std::optional(number) : std::nullopt;
}

std::string HostIn(std::string_view authority)
{
    // Without an '@' rfind gives npos, and npos + 1 wraps to 0, so nothing is removed.
    authority.remove_prefix(authority.rfind('@') + 1);
    const std::string_view host = authority.substr(0, authority.find(':'));
    if (!std::ranges::all_of(host, [](char c) { return uint8_t(c) > 127 || IsLetterOrDigitOr(c, "-._~"); }))
        throw std::invalid_argument("the link's host cannot be read");

    // For "open" the minimum is 4 and the port is empty; for "open:80" it is 5 and leaves "80".
    // Without the minimum, substr would throw out_of_range for a host with no port.
    const std::string_view port = authority.substr(std::min(host.size() + 1, authority.size()));
    // An unreadable port becomes the largest number and fails the same comparison as one out of
    // range.
    if (!port.empty() && NumberIn(port, 10).value_or(~0u) > 65535) throw std::invalid_argument("the link's port cannot be read");
    return Engine::InSmallLetters(host);
}

/// At the first '#' that is not the one of "&#38;".
size_t FragmentIn(std::string_view text)
{
    // In "a=1&#38;b=2#top" the first '#' is passed over and the text ends before "#top". With no
    // fragment the result is npos, and substr keeps everything.
    size_t at = text.find('#');
    while (at != text.npos && at > 0 && text[at - 1] == '&') at = text.find('#', at + 1);
    return at;
}

std::string Utf8Of(uint32_t code)
{
    if (code < 0x80) return {char(code)};
    const int following = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    // The shift makes the marker of the first byte. 0xA0 has one following byte: 0xC0 with 0xA0 >>
    // 6 = 2 gives C2, and the low six bits give A0.
    std::string bytes{char((0xFF80 >> following) | (code >> 6 * following))};
    for (int i = following; i-- > 0;) bytes += char(0x80 | (code >> 6 * i & 0x3F));
    return bytes;
}

/// Of "amp", "#38" or "#x26".
std::optional<uint32_t> CharacterCalled(std::string_view name)
{
    constexpr std::pair<std::string_view, uint32_t> names[] = {{"amp", '&'},  {"lt", '<'},    {"gt", '>'},
                                                               {"quot", '"'}, {"apos", '\''}, {"nbsp", 0xA0}};
    for (const auto& [known, code] : names)
        if (name == known) return code;
    if (!name.starts_with('#')) return std::nullopt;

    const bool isHex = name.starts_with("#x") || name.starts_with("#X");
    const std::optional<uint32_t> code = NumberIn(name.substr(isHex ? 2 : 1), isHex ? 16 : 10);
    // Surrogates and numbers above 0x10FFFF are no characters; such a reference stays in the text
    // as written.
    return code && *code <= 0x10FFFF && (*code < 0xD800 || *code > 0xDFFF) ? code : std::nullopt;
}

/// A link that was copied out of a web page has "&amp;" for "&".
std::string WithoutHtmlReferences(std::string_view text)
{
    constexpr size_t longestReference = 12;
    std::string plain;
    while (!text.empty())
    {
        const size_t end = text.front() == '&' ? text.substr(0, longestReference).find(';') : text.npos;
        const std::optional<uint32_t> code = end == text.npos ? std::nullopt : CharacterCalled(text.substr(1, end - 1));
        if (code) plain += Utf8Of(*code);
        else plain += text.front();
        // What was decoded is not read again, so "&amp;lt;" becomes "&lt;" and not "<".
        text.remove_prefix(code ? end + 1 : 1);
    }
    return plain;
}

}

bool Link::IsScheme(std::string_view name)
{
    return !name.empty() && std::isalpha(uint8_t(name.front())) &&
           std::ranges::all_of(name, [](char c) { return IsLetterOrDigitOr(c, "+-."); });
}

Link::Link(std::string_view url)
{
    if (url.size() > MostBytes) throw std::invalid_argument("the link is too long");
    const size_t colon = url.find(':');
    if (colon == url.npos || !IsScheme(url.substr(0, colon))) throw std::invalid_argument("the link's scheme cannot be read");

    std::string_view rest = url.substr(colon + 1);
    // The fragment goes first, or a '?' within it would be taken for the start of the query.
    rest = rest.substr(0, FragmentIn(rest));
    // An address without "//" keeps an empty host and may still have a query.
    if (rest.starts_with("//")) host = HostIn(rest.substr(2, rest.find_first_of("/?", 2) - 2));
    if (const size_t mark = rest.find('?'); mark != rest.npos) query = rest.substr(mark + 1);
}

LinkParameters Link::Parameters() const
{
    LinkParameters parameters;
    std::map<std::string, std::string> firstSpellings;
    const std::string plain = WithoutHtmlReferences(query);
    for (const auto range : std::views::split(plain, '&'))
    {
        const std::string_view part(range.begin(), range.end());
        const size_t equals = part.find('=');
        // An empty part fails too, as in "a=1&&b=2" or after a final '&'. A wholly empty query has
        // no parts and gives an empty map.
        if (equals == part.npos) throw std::invalid_argument("a part of the link's query has no name");

        const std::string name = Engine::UnescapeUrl(part.substr(0, equals));
        // The first spelling names the entry: "UserLv=1&userlv=2" gives "1,2" under "UserLv".
        const auto [spelling, isNew] = firstSpellings.try_emplace(Engine::InSmallLetters(name), name);
        parameters[spelling->second] += (isNew ? "" : ",") + Engine::UnescapeUrl(part.substr(equals + 1));
    }
    return parameters;
}

}
