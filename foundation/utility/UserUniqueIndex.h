#pragma once

#include <array>
#include <cstdint>

namespace Q7NModule::Utility
{

/// Spreads players over buckets, always the same for one device.
struct UserUniqueIndex
{
    static const std::array<uint8_t, 16>& HashedVid();

    /// From 0 to below max; the number itself when max is 0.
    static int GetUniqueIndex(int max) { return IndexOf(HashedVid(), max); }
    static int IndexOf(const std::array<uint8_t, 16>& hash, int max);
};

}
