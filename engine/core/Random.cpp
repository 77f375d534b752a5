#include "engine/core/Random.h"

#include <random>

namespace Engine
{

uint64_t Random::state = std::random_device{}() | uint64_t(std::random_device{}()) << 32;

void Random::SetSeed(uint64_t seed) { state = seed; }

float Random::Value() { return float(Next() >> 8) / float((1 << 24) - 1); }

float Random::Range(float from, float to) { return from + (to - from) * Value(); }

}
