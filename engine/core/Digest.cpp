#include "engine/core/Digest.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace Engine
{

std::array<uint8_t, 16> Md5(std::string_view bytes)
{
    std::array<uint8_t, 16> digest;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 is not available");
    return digest;
}

}
