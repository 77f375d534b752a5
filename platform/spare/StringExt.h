#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Vorteq
{

/// Texts are UTF-8.
struct StringExt
{
    static std::string Base64Encode(std::string_view src);
    static std::optional<std::string> Base64Decode(std::string_view src); // nothing, and logged, when it is no Base64
    static bool IsBase64String(std::string_view s);

    /// The whole text against a pattern in which * is any run of characters and ? is one, in any case of letters.
    static bool Like(std::string_view str, std::string_view wildcard);
};

}
