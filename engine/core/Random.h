#pragma once

#include <cstdint>

namespace Engine
{

/// The process-wide random source. What a level draws comes from the level's own.
class Random
{
public:
    static void SetSeed(uint64_t seed);
    static uint32_t Next()
    {
        uint64_t x = state += 0x9E3779B97F4A7C15u; // a counter whose bits are mixed well
        x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9u;
        x = (x ^ (x >> 27)) * 0x94D049BB133111EBu;
        return uint32_t((x ^ (x >> 31)) >> 32);
    }
    static float Value(); // 0 to 1, both included
    static int Range(int from, int end) // without the end; the start when the range is empty
    {
        if (end <= from) return from;
        const uint64_t count = uint64_t(int64_t(end) - from);
        return int(from + int64_t((uint64_t(Next()) * count) >> 32));
    }
    static float Range(float from, float to); // both included

private:
    static uint64_t state;
};

}
