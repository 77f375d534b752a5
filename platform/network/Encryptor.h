#pragma once

#include <optional>
#include <string>
#include <string_view>

// From texts to Base64 and back. What fails is logged and gives nothing.

namespace Vorteq
{

/// The cipher of the older profile services, whose key is the setting "Encryptor_Key".
struct Encryptor
{
    static std::optional<std::string> Encrypt(std::string_view s);
    static std::optional<std::string> Decrypt(std::string_view s);

    /// Each character's low byte, exclusive-ored with the repeated key's.
    static std::optional<std::string> EncodeWithKey(std::string_view text, std::string_view key);

    /// Read at the first call, which is the main thread's to make. It is the initialisation vector too.
    static const std::string& Key();
};

}

namespace Q7NPlatform::Core::Security
{

/// AES-CBC with PKCS #7 padding.
struct Cipher
{
    static std::optional<std::string> Encrypt(std::string_view plainText, std::string_view key, std::string_view IV);
    static std::optional<std::string> Decrypt(std::string_view cipherText, std::string_view key, std::string_view IV);
};

}
