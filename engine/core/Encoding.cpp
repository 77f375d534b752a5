#include "engine/core/Encoding.h"

#include <iconv.h>
#include <unistd.h>

#include <charconv>
#include <stdexcept>

namespace Engine
{

static constexpr std::string_view base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64::Encode(std::string_view bytes)
{
    std::string text;
    for (size_t at = 0; at < bytes.size(); at += 3)
    {
        const size_t count = std::min<size_t>(3, bytes.size() - at);
        uint32_t group = 0;
        for (size_t i = 0; i < count; ++i) group |= uint32_t(uint8_t(bytes[at + i])) << (16 - 8 * i);
        for (size_t i = 0; i < 4; ++i) text += i <= count ? base64Digits[group >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

std::string Base64::Decode(std::string_view text)
{
    std::string bytes;
    uint32_t group = 0;
    size_t digits = 0, padding = 0;
    for (const char c : text)
    {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
        if (c == '=')
        {
            ++padding;
            continue;
        }
        const size_t value = base64Digits.find(c);
        if (value == base64Digits.npos || padding > 0) throw std::invalid_argument("the text is no Base64");
        group = (group & 63) << 6 | uint32_t(value);
        if (const size_t place = digits++ % 4; place > 0) bytes += char(group >> (6 - 2 * place) & 255);
    }
    if (padding > 2 || (digits + padding) % 4 != 0) throw std::invalid_argument("the Base64 text is cut off");
    return bytes;
}

std::string EscapeUrl(std::string_view text, UrlStyle style)
{
    const bool isForm = style == UrlStyle::Form;
    std::string escaped;
    for (const unsigned char c : text)
    {
        if ((c < 128 && std::isalnum(c)) || c == '-' || c == '_' || c == '.' || c == '~') escaped += char(c);
        else if (isForm && (c == '(' || c == ')' || c == '*')) escaped += char(c);
        else if (!isForm) escaped += fmt::format("%{:02X}", c);
        else escaped += c == ' ' ? "+" : fmt::format("%{:02x}", c);
    }
    return escaped;
}

std::string UnescapeUrl(std::string_view text)
{
    std::string plain;
    for (size_t at = 0; at < text.size(); ++at)
    {
        uint8_t code = 0;
        const char* digits = text.data() + at + 1;
        if (text[at] == '%' && at + 2 < text.size() && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2)
        {
            plain += char(code);
            at += 2;
        }
        else plain += text[at] == '+' ? ' ' : text[at];
    }
    return plain;
}

std::string Utf8Of(std::string text)
{
    struct ByteOrderMark
    {
        std::string_view bytes;
        const char* encoding;
    };
    static constexpr ByteOrderMark marks[] = {{"\xEF\xBB\xBF", nullptr},
                                              {{"\xFF\xFE\0\0", 4}, "UTF-32LE"},
                                              {{"\0\0\xFE\xFF", 4}, "UTF-32BE"},
                                              {"\xFF\xFE", "UTF-16LE"},
                                              {"\xFE\xFF", "UTF-16BE"}};
    const auto mark = std::ranges::find_if(marks, [&](const ByteOrderMark& candidate) { return text.starts_with(candidate.bytes); });
    if (mark == std::end(marks)) return text;
    text.erase(0, mark->bytes.size());
    if (!mark->encoding) return text;
    std::string result(text.size() * 2, '\0'); // a character of two bytes may take three
    char *in = text.data(), *out = result.data();
    size_t inLeft = text.size(), outLeft = result.size();
    const iconv_t converter = iconv_open("UTF-8", mark->encoding);
    const size_t converted = iconv(converter, &in, &inLeft, &out, &outLeft);
    iconv_close(converter);
    if (converted == size_t(-1)) throw std::runtime_error(std::string("the text is no ") + mark->encoding);
    result.resize(result.size() - outLeft);
    return result;
}

std::string ToHex(std::string_view bytes)
{
    std::string text;
    for (const unsigned char c : bytes) text += fmt::format("{:02x}", c);
    return text;
}

std::string RandomBytes(size_t count)
{
    std::string bytes(count, '\0');
    if (getentropy(bytes.data(), count) != 0) throw std::system_error(errno, std::generic_category(), "no random bytes");
    return bytes;
}

std::string NewGuid()
{
    std::string bytes = RandomBytes(16);
    bytes[6] = char((bytes[6] & 0x0F) | 0x40); // version 4
    bytes[8] = char((bytes[8] & 0x3F) | 0x80);
    std::string text = ToHex(bytes);
    for (const size_t at : {8, 13, 18, 23}) text.insert(at, 1, '-');
    return text;
}

}
