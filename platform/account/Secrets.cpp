#include "platform/account/Secrets.h"

#include "engine/core/Aes.h"
#include "engine/core/Encoding.h"
#include "engine/device/ProtectedStorage.h"

// A sealed text is "sealed-NAME:BASE64". What is before the colon names its key, and the first block of the bytes is their vector.
// The text itself stays in the player's store, and so is written and wiped together with all else there.

namespace Q7NPlatform::Talvor
{

using Engine::Aes, Engine::Base64, Engine::ProtectedStorage;

static constexpr std::string_view sealedMark = "sealed-";
static constexpr size_t sealKeySize = 32, sealVectorSize = 16;

std::string Secrets::Seal(std::string_view text)
{
    const std::string name = fmt::format("{}{}", sealedMark, Engine::NewGuid());
    const std::string key = Engine::RandomBytes(sealKeySize), iv = Engine::RandomBytes(sealVectorSize);
    ProtectedStorage::Get().Write(name, Base64::Encode(key));
    return name + ":" + Base64::Encode(iv + Aes::Encrypt(text, key, iv));
}

std::string Secrets::Open(std::string_view stored)
{
    if (!stored.starts_with(sealedMark)) return std::string(stored);
    const std::string name(stored.substr(0, stored.find(':')));
    const std::optional<std::string> key = ProtectedStorage::Get().Read(name);
    if (!key) throw std::runtime_error("the protected storage has lost the key");
    const std::string bytes = Base64::Decode(stored.substr(name.size() + 1));
    return Aes::Decrypt(bytes.substr(sealVectorSize), Base64::Decode(*key), bytes.substr(0, sealVectorSize));
}

}
