#include "engine/core/Random.h"

#include <random>

namespace Engine
{

uint64_t Random::state = std::random_device{}() | uint64_t(std::random_device{}()) << 32;

void Random::SetSeed(uint64_t seed) { state = seed; }

uint32_t Random::Next()
{
    uint64_t x = state += 0x9E3779B97F4A7C15u; // a counter whose bits are mixed well
    x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9u;
    x = (x ^ (x >> 27)) * 0x94D049BB133111EBu;
    return uint32_t((x ^ (x >> 31)) >> 32);
}

float Random::Value() { return float(Next() >> 8) / float((1 << 24) - 1); }

int Random::Range(int from, int end)
{
    if (end <= from) return from;
    const uint64_t count = uint64_t(int64_t(end) - from);
    return int(from + int64_t((uint64_t(Next()) * count) >> 32));
}

float Random::Range(float from, float to) { return from + (to - from) * Value(); }

}
