#pragma once

#include <cstdint>

namespace Engine
{

/// The process-wide random source. What a level draws comes from the level's own.
class Random
{
public:
    static void SetSeed(uint64_t seed);
    static uint32_t Next();
    static float Value(); // 0 to 1, both included
    static int Range(int from, int end); // without the end; the start when the range is empty
    static float Range(float from, float to); // both included

private:
    static uint64_t state;
};

}
