#pragma once

#include <string>
#include <string_view>

namespace Engine
{

/// The standard alphabet, padded with '=', in one line.
struct Base64
{
    static std::string Encode(std::string_view bytes);

    /// White space is passed over. Throws std::invalid_argument when the text is no Base64.
    static std::string Decode(std::string_view text);
};

enum class UrlStyle {
    Standard, // "a%20b%2Fc"
    Form // "a+b%2fc", as the older services and the forms have it
};

/// Makes a text fit to stand as one value in an address.
std::string EscapeUrl(std::string_view text, UrlStyle style = UrlStyle::Standard);

/// Reads both styles. A '%' that begins no escape stays.
std::string UnescapeUrl(std::string_view text);

/// Text in UTF-8, whatever encoding the mark at its start names; without a mark it is taken as it is. Throws std::runtime_error when the
/// mark is wrong.
std::string Utf8Of(std::string text);

/// Two small letters or digits for each byte.
std::string ToHex(std::string_view bytes);

/// Up to 256 bytes that nobody can guess, whatever the game's seed.
std::string RandomBytes(size_t count);

/// "3f2b8c1e-9d4a-4e67-b5f0-2a7c9e1d6b38"
std::string NewGuid();

}
