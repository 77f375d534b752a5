#pragma once

#include <string>
#include <string_view>

namespace Q7NPlatform::Talvor
{

/// Keeps what would let somebody act as the player, or tell who they are, out of the store and the logs.
struct Secrets
{
    /// Encrypts a text with a key of its own, which stays in the device's protected storage. Throws when that does not take it.
    static std::string Seal(std::string_view text);

    /// A text that was never sealed is given as it is. Throws when the key is lost or the text is damaged.
    static std::string Open(std::string_view stored);

    /// For log lines: tells only whether there is one.
    static std::string_view Mask(std::string_view secret) { return secret.empty() ? "" : "***"; }
};

}
