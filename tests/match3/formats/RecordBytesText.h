#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace Gildrake
{

/// Bytes as the description of a file has them, made without the program's own writer:
///     7       a number of four bytes          t f     true and false, a byte each
///     0.5f    a number with a point           'ab'    a text behind its length
///     -       what is absent                  [ … ]   a record: its length, these four bytes included, and its fields
///     < … >   a byte array: the number of bytes, and they
inline std::string BytesOf(std::string_view& text)
{
    std::string bytes;
    const auto add = [&](auto value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); };
    while (!text.empty())
    {
        const char first = text.front();
        const size_t length = first == '\'' ? text.find('\'', 1) + 1 : std::min(text.find_first_of(" []<>", 1), text.size());
        const std::string word(text.substr(0, length));
        if (first != '[' && first != '<' && first != ' ') text.remove_prefix(length);
        else text.remove_prefix(1);

        if (first == ' ') continue;
        if (first == ']' || first == '>') return bytes;
        if (first == '[' || first == '<')
        {
            const std::string inner = BytesOf(text);
            add(int32_t(inner.size() + (first == '[' ? 4 : 0)));
            bytes += inner;
        }
        else if (first == '\'')
        {
            add(int32_t(word.size() - 2));
            bytes += word.substr(1, word.size() - 2);
        }
        else if (word == "t" || word == "f") bytes += char(word == "t");
        else if (word == "-") add(int32_t(-1));
        else if (word.back() == 'f') add(std::stof(word));
        else add(int32_t(std::stol(word)));
    }
    return bytes;
}

inline std::string BytesOf(const char* text)
{
    std::string_view all = text;
    return BytesOf(all);
}

/// For messages: "08 00 00 00".
inline std::string HexText(std::string_view bytes)
{
    std::string text;
    for (const char byte : bytes) text += fmt::format("{:02X} ", uint8_t(byte));
    return text;
}

/// Where two long texts part, with what stands around it; empty when they are the same.
inline std::string Difference(std::string_view a, std::string_view b)
{
    if (a == b) return {};
    const size_t at = size_t(std::ranges::mismatch(a, b).in1 - a.begin()), start = at - std::min<size_t>(at, 80);
    return fmt::format("at {}:\n{}\n{}", at, a.substr(start, 160), b.substr(start, 160));
}

}
