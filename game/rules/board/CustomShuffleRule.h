/*
 * Finds a shuffle by trying it on a clone of the level until the result is good, with a timer
 * around the search, and separately keeps a count of shuffles that can be restored with a saved
 * game.
 */
#pragma once

#include "foundation/utility/TimeTracker.h"
#include "game/Prelude.h"
#include "match3/matching/ShuffleRule.h"

namespace Custom
{

/// Gives a stuck board a move, and watches how long that takes.
class CustomShuffleRule : public ShuffleRuleMatch3InjectCondition
{
protected:
    ShuffleHistories FindShuffle(IPlayGameController& controller, bool isUnstable) override
    {
        using Tracker = Q7NModule::Utility::ANRLoggingTimeTracker;
        // Lives until the function returns, so it also covers what Try does after the test
        // succeeds.
        Tracker::Scope tracker = Tracker::Get("CustomShuffleRule.TryShuffle");
        return Try(controller, [&](IPlayGameController& clone, ShuffleHistories& tried)
        {
            const bool isGood = IsGood(clone, tried, isUnstable);
            if (isGood) tracker = Tracker::Get("CustomShuffleRule.CopyEntitiesFromCloned"); // which comes next
            return isGood;
        });
    }
};

/// Counts the shuffles of a level.
class ShuffleCounter : public Object, public IPlayGameShuffleEvent
{
public:
    int ShuffleCount() const { return shuffleCount; }
    void OnShuffle() override { ++shuffleCount; }

    // Replaces the count rather than adding to it; a saved -3 becomes 0.
    void OnRecoverPlay(int savedCount) { shuffleCount = std::clamp(savedCount, 0, 1'000'000); }

private:
    int shuffleCount = 0;
};

}
