/*
 * Supplies random numbers, either from the engine or from a small repeatable generator, and
 * decides from which day a gradually released feature is active on a device. MSRandom and the
 * seeded path of Rand share the step MS_Rand, each advancing a state of its own. IsActive turns
 * the device's fixed index into a start day, stores it once and afterwards only compares dates.
 */
#include "tools/spare/Chance.h"

#include "engine/core/DateTime.h"
#include "engine/core/Random.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/Profile.h"

#include <numeric>

namespace Toolkit
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;

// The wider type matters for the lowest int by -1, whose quotient does not fit an int.
static int Remainder(int number, int by) { return by == 0 ? number : int(int64_t(number) % by); }
// Unsigned, so that a span wider than an int wraps instead of being undefined.
static int Difference(int a, int b) { return int(uint32_t(a) - uint32_t(b)); }

// Whole seconds: two generators made within the same second give the same numbers.
MSRandom::MSRandom() : MSRandom(int64_t((DateTime::Now() - DateTime::UnixEpoch().ToLocalTime()).TotalSeconds())) {}

int MSRandom::Next() { return Chance::MS_Rand(state); }
int MSRandom::Next(int max) { return Remainder(Next(), max); }

int MSRandom::Next(int min, int max)
{
    Assertion::Check(max >= min, "Vorteq.MSRandom - Min can not be larget than the Max.");
    // From 5 to 8 a step of 10 gives 5 + 10 % 3 = 6. A step is at most 32767, so results stay
    // within min + 32767 however large max is.
    return min + Remainder(Next(), Difference(max, min));
}

int Chance::MS_Rand(int& state)
{
    // Unsigned arithmetic wraps at 32 bits, which the sequence relies on. State 1 becomes 2745024,
    // whose bits from 16 up give 41.
    state = int(uint32_t(state) * 214013 + 2531011);
    return int(uint32_t(state) >> 16 & 32767);
}

int Chance::Rand(int min, int max)
{
    if (!UseSeed) return Random::Range(min, max);
    Assertion::Check(max >= min, "VQTool.Rand - Min can not be larger than the Max.");
    // Equal bounds return without a step, so the seed stays where it was.
    return min == max ? min : min + Remainder(MS_Rand(seed), Difference(max, min));
}

void Chance::ExecuteForEachRandomIndex(int begin, int end, const std::function<bool(int)>& action)
{
    Assertion::Check(begin >= 0 && end >= begin, "ExecuteOfEachRandomIndex - Index bigger than zero. Begin index bigger than end index.");
    if (end < begin) return;
    std::vector<int> pending(size_t(end - begin) + 1);
    std::iota(pending.begin(), pending.end(), begin);
    while (!pending.empty())
    {
        // Moving the drawn number to the back makes its removal cheap and keeps it from being
        // drawn twice: drawing 2 from {2, 3, 4} leaves {4, 3}.
        std::swap(pending[size_t(Random::Range(0, int(pending.size())))], pending.back());
        const int next = pending.back();
        pending.pop_back();
        if (!action(next)) return;
    }
}

int Chance::GetUniqueIndex(int max)
{
    int sum = 0;
    for (const unsigned char letter : Vorteq::Profile::VID())
        sum += letter < 128 ? letter : letter >= 192 ? '?' : 0; // a letter beyond ASCII counts once, whatever its bytes
    return Remainder(sum, max);
}

bool IncrementalUpdate::IsActive(const std::string& id, int days)
{
    constexpr const char *pattern = "yyyy-MM-dd HH:mm:ss", *installedKey = "installed"; // the same in every language
    Store& store = Store::Main();
    const DateTime today = DateTime::UtcNow().Date();
    if (!store.HasKey(id))
    {
        const std::string text = store.GetString(installedKey);
        const std::optional<DateTime> installed = DateTime::ParseExact(text, pattern);
        // An install time that is there but unreadable settles nothing, so a later call tries
        // again.
        if (!installed && store.HasKey(installedKey))
        {
            Q7NLogger::LogWarning("{} waits: the game was installed at \"{}\"", id, text);
            return false;
        }
        const bool isNew = !installed || installed->Date() == today;
        // With 7 days and index 3 the feature begins three days from now. Later calls find the
        // key, so another number of days no longer matters.
        store.SetString(id, DateTime::Now().AddDays(isNew ? 0 : Chance::GetUniqueIndex(days)).ToString(pattern));
    }
    const std::string text = store.GetString(id);
    const std::optional<DateTime> start = DateTime::ParseExact(text, pattern);
    if (!start) Q7NLogger::LogWarning("{} waits: it was to begin at \"{}\"", id, text);
    return start && start->Date() <= today;
}

}
