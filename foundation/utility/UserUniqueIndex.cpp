/*
 * Hashes the profile's Vid once per run and folds the first four bytes of the hash into a bucket
 * number.
 */
#include "foundation/utility/UserUniqueIndex.h"

#include "engine/core/Digest.h"
#include "foundation/utility/ProfileHooks.h"

namespace Q7NModule::Utility
{

const std::array<uint8_t, 16>& UserUniqueIndex::HashedVid()
{
    static const std::array<uint8_t, 16> hashed = Engine::Md5(ProfileHooks::Vid());
    return hashed;
}

int UserUniqueIndex::IndexOf(const std::array<uint8_t, 16>& hash, int max)
{
    // Widened before abs, as -2147483648 has no positive int; with max 0 it is capped at
    // 2147483647.
    const int64_t number = std::abs(int64_t(int32_t(hash[0] | hash[1] << 8 | hash[2] << 16 | uint32_t(hash[3]) << 24)));
    return int(max == 0 ? std::min<int64_t>(number, std::numeric_limits<int>::max()) : number % max);
}

}
