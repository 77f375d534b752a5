#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace Toolkit
{

/// Numbers from 0 to 32767 that are the same on every device for the same seed. Each call takes one step.
class MSRandom
{
public:
    MSRandom(); // seeded from the clock
    explicit MSRandom(int64_t seed) : state(int(seed)) {} // whose higher bits change nothing

    int Next();
    int Next(int max); // below max; any number when that is 0
    int Next(int min, int max); // below max; min plus any number when both are the same

private:
    int state;
};

/// One source for the whole program: the engine's, or from the first seed on one that can be repeated.
struct Chance
{
    static inline bool UseSeed = false;
    static int Seed() { return seed; }
    static void SetSeed(int value)
    {
        seed = value;
        UseSeed = true;
    }

    static int Rand(int min, int max); // below max, or min when both are the same
    static int MS_Rand(int& state); // the bare step: 0 to 32767

    /// Calls the action for each number from begin to end, both included, in any order, until it answers false.
    static void ExecuteForEachRandomIndex(int begin, int end, const std::function<bool(int)>& action);

    /// This device's place among so many groups, always the same.
    static int GetUniqueIndex(int max);

private:
    static inline int seed = 0;
};

/// A feature that reaches the devices over some days:
///     if (IncrementalUpdate::IsActive("new_map", 7)) …
/// The first question settles the day. A device on which the game is new has the feature at once.
struct IncrementalUpdate
{
    static bool IsActive(const std::string& id, int days);
};

}
