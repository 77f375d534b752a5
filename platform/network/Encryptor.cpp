/*
 * Turns texts into Base64 of AES output and back, in two ways. Encryptor adds its own padding
 * before Aes fills up with zeros, and Decrypt undoes both in reverse; one setting serves as key
 * and vector. Cipher takes both from its caller and leaves the padding to Aes. EncodeWithKey uses
 * no AES, just a repeating exclusive-or.
 */
#include "platform/network/Encryptor.h"

#include "engine/core/Aes.h"
#include "engine/core/Encoding.h"
#include "foundation/config/Configuration.h"
#include "foundation/logging/Q7NLogger.h"

#include <boost/locale/encoding_utf.hpp>

namespace Vorteq
{

using Engine::Aes, Engine::Base64, Engine::Guard;

namespace
{

constexpr size_t paddingBlock = 16;

std::u16string ToUtf16(std::string_view text) { return boost::locale::conv::utf_to_utf<char16_t>(text.data(), text.data() + text.size()); }

/// The services count UTF-16 units, not bytes; where the two differ, zeros fill the last block.
std::string PKCS7_Pad(std::string_view val)
{
    // "hello" has 5 units and gets 11 bytes of value 11. A full 16 units get 16 more, so there is
    // padding to find in each case. "é" is one unit but two bytes: with 15 added it makes 17, and
    // the zeros carry it to 32.
    const size_t count = paddingBlock - ToUtf16(val).size() % paddingBlock;
    return std::string(val).append(count, char(count));
}

std::string PKCS7_UnPad(std::string val)
{
    // The zeros go first, as they lie behind the padding. Padding bytes are 1 to 16, so this stops
    // at the last of them.
    val.erase(val.find_last_not_of('\0') + 1);
    const size_t count = val.empty() ? 0 : uint8_t(val.back());
    if (count == 0 || count > paddingBlock || !val.ends_with(std::string(count, char(count))))
        throw std::invalid_argument("the decrypted text does not end in its padding");
    return val.erase(val.size() - count);
}

}

const std::string& Encryptor::Key()
{
    static const std::string rijnKey = Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("Encryptor_Key", "");
    return rijnKey;
}

std::optional<std::string> Encryptor::Encrypt(std::string_view s)
{
    return Guard([&] { return std::optional(Base64::Encode(Aes::Encrypt(PKCS7_Pad(s), Key(), Key(), Aes::Padding::Zeros))); });
}

std::optional<std::string> Encryptor::Decrypt(std::string_view s)
{
    return Guard([&] { return std::optional(PKCS7_UnPad(Aes::Decrypt(Base64::Decode(s), Key(), Key(), Aes::Padding::Zeros))); });
}

std::optional<std::string> Encryptor::EncodeWithKey(std::string_view text, std::string_view key)
{
    using Q7NPlatform::Diagnostics::Assertion;
    const std::u16string units = ToUtf16(text), keyUnits = ToUtf16(key);
    Assertion::Check(!units.empty(), "Encryptor.EncodeWithKey text instance is null or empty");
    // The key's length is the divisor below, so an empty key must end here.
    if (!Assertion::Check(!keyUnits.empty(), "Encryptor.EncodeWithKey key instance is null or empty")) return std::nullopt;
    std::string bytes;
    // The cast keeps the low byte: 'A' (0x41) with 'k' (0x6B) gives 0x2A.
    for (size_t i = 0; i < units.size(); ++i) bytes += char(units[i] ^ keyUnits[i % keyUnits.size()]);
    return Base64::Encode(bytes);
}

}

namespace Q7NPlatform::Core::Security
{

std::optional<std::string> Cipher::Encrypt(std::string_view plainText, std::string_view key, std::string_view IV)
{
    return Engine::Guard([&] { return std::optional(Engine::Base64::Encode(Engine::Aes::Encrypt(plainText, key, IV))); });
}

std::optional<std::string> Cipher::Decrypt(std::string_view cipherText, std::string_view key, std::string_view IV)
{
    return Engine::Guard([&] { return std::optional(Engine::Aes::Decrypt(Engine::Base64::Decode(cipherText), key, IV)); });
}

}
