#pragma once

#include <string>
#include <string_view>

namespace Engine
{

/// AES in CBC mode, from bytes to bytes. The key has 16, 24 or 32 bytes and the vector 16. Throws std::invalid_argument when they have
/// not, and when the bytes cannot have been encrypted with them.
struct Aes
{
    enum class Padding {
        Pkcs7,
        Zeros // they fill the last block, and are still there after decryption
    };

    static std::string Encrypt(std::string_view bytes, std::string_view key, std::string_view iv, Padding padding = Padding::Pkcs7);
    static std::string Decrypt(std::string_view bytes, std::string_view key, std::string_view iv, Padding padding = Padding::Pkcs7);
};

}
