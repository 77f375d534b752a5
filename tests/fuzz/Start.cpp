#include "engine/core/Calendar.h"
#include "engine/core/Random.h"

/// What a fuzzer has found, it finds again on another day.
extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    Engine::Random::SetSeed(1);
    Engine::Calendar::FollowFrames({2026, 3, 4});
    return 0;
}
