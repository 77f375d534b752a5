/*
 * Encrypts and decrypts byte strings with OpenSSL's AES-CBC. Both public calls go through RunAes,
 * which picks the cipher by the key's length and reports wrong sizes and OpenSSL's refusals alike
 * as std::invalid_argument.
 */
#include "engine/core/Aes.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

namespace Engine
{

namespace
{

constexpr size_t aesBlock = 16;

std::string RunAes(bool encrypts, std::string_view bytes, std::string_view key, std::string_view iv, Aes::Padding padding)
{
    if (key.size() != 16 && key.size() != 24 && key.size() != 32) throw std::invalid_argument("an AES key has 16, 24 or 32 bytes");
    if (iv.size() != aesBlock) throw std::invalid_argument("an AES vector has 16 bytes");
    const EVP_CIPHER* cipher = key.size() == 16 ? EVP_aes_128_cbc() : key.size() == 24 ? EVP_aes_192_cbc() : EVP_aes_256_cbc();
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    const auto in = [](std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); };

    // Pkcs7 always adds something, up to a whole block: 16 bytes encrypt to 32. The spare block
    // makes room for it, and the resize below cuts off what was not written.
    std::string result(bytes.size() + aesBlock, '\0');
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    int length = 0, rest = 0;
    if (!context || !EVP_CipherInit_ex(context.get(), cipher, nullptr, in(key), in(iv), encrypts) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), padding == Aes::Padding::Pkcs7) ||
        !EVP_CipherUpdate(context.get(), out, &length, in(bytes), int(bytes.size())) ||
        !EVP_CipherFinal_ex(context.get(), out + length, &rest))
        throw std::invalid_argument("the bytes were not encrypted with this key");
    result.resize(size_t(length + rest));
    return result;
}

}

std::string Aes::Encrypt(std::string_view bytes, std::string_view key, std::string_view iv, Padding padding)
{
    std::string filled(bytes);
    // Rounds up to whole blocks: 17 bytes become (17 + 15) / 16 * 16 = 32, while 0 and 16 stay.
    // OpenSSL's own padding is off for zeros, and its last step then fails on a part of a block.
    if (padding == Padding::Zeros) filled.resize((bytes.size() + aesBlock - 1) / aesBlock * aesBlock);
    return RunAes(true, filled, key, iv, padding);
}

std::string Aes::Decrypt(std::string_view bytes, std::string_view key, std::string_view iv, Padding padding)
{
    return RunAes(false, bytes, key, iv, padding);
}

}
