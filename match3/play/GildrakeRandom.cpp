/*
 * Fills the generator's table from a seed and draws whole numbers from it. Each draw moves the
 * generator on, so the number and order of draws must stay as they are for a seed to give the same
 * level. Calls can be counted and their stacks kept, which helps to find where two runs part.
 */
#include "match3/play/GildrakeRandom.h"

#include "engine/core/Calls.h"

#if __has_include(<execinfo.h>)
#include <execinfo.h>
#endif

using namespace Engine;

namespace Gildrake
{

static constexpr int Modulus = 2147483647;

GildrakeRandom::Core::Core(int seed)
{
    // The arithmetic wraps at 32 bits for the most extreme seeds, and the sequence depends on it.
    auto subtract = [](int a, int b) { return int(unsigned(a) - unsigned(b)); };
    // The smallest int has no positive counterpart, so it is replaced. Seeds 5 and -5 both start
    // from 161803393.
    int previous = subtract(161803398, seed == std::numeric_limits<int>::min() ? Modulus : std::abs(seed));
    table[55] = previous;
    int next = 1;
    for (int i = 1; i < 55; ++i)
    {
        // 21 and 55 share no factor, so the steps 21, 42, 8 and so on reach each place from 1 to
        // 54 once. Place 55 is already set and place 0 stays unused.
        int& entry = table[21 * i % 55];
        entry = next;
        next = subtract(previous, next);
        if (next < 0) next += Modulus;
        previous = entry;
    }
    for (int pass = 0; pass < 4; ++pass)
        for (int i = 1; i < 56; ++i)
        {
            // The partner is 31 places on and wraps within 1 to 55: place 1 takes 32, place 24
            // takes 55, place 25 takes 1.
            table[i] = subtract(table[i], table[1 + (i + 30) % 55]);
            if (table[i] < 0) table[i] += Modulus;
        }
}

int GildrakeRandom::Next(int a, int b)
{
    // Comes before the check, so a refused call is recorded though it draws nothing.
    Record();
    if (a > b) return Guard([&]() -> int { throw std::invalid_argument(fmt::format("no number between {} and {}", a, b)); });

    int64_t range = int64_t(b) - a;
    // For 3 and 7, a sample of 0.6 gives 2.4, cut to 2, and so 5. Equal bounds still use up a
    // draw.
    if (range <= Modulus) return int(core.Sample() * double(range)) + a;

    int value = core.Draw();
    // One draw can't cover a range this wide, so a second gives the sign. The value then lies
    // within 2147483646 either side of zero, and the next line shifts and scales it to 0 up to
    // just below 1.
    if (core.Draw() % 2 == 0) value = -value;
    return int(uint32_t(int64_t((value + 2147483646.0) / 4294967293.0 * double(range)) + a));
}

void GildrakeRandom::RecordStack()
{
    std::vector<std::string> names;
#if __has_include(<execinfo.h>)
    constexpr int First = 6, Count = 10;
    void* frames[First + Count];
    // With fewer than 6 frames found, this makes the rest empty instead of a negative length.
    const int found = std::max(backtrace(frames, First + Count), First);
    std::istringstream calls(CallStack(std::span(frames).first(size_t(found)).subspan(First)));
    // Cuts each line at its first bracket; a line without one is kept whole.
    for (std::string name; std::getline(calls, name);) names.push_back(name.substr(0, name.find('(')));
#endif
    // Traces are numbered from 1. Where the platform has no backtrace, only the number is kept.
    stackTraces.push_back(fmt::format("{} {}", stackTraces.size() + 1, fmt::join(names, " >> ")));
}

}
