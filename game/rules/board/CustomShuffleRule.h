#pragma once

#include "game/rules/Common.h"
#include "match3/matching/ShuffleRule.h"

namespace Custom
{

/// The framework's rule that gives a stuck board a move.
class CustomShuffleRule : public ShuffleRuleMatch3InjectCondition
{
};

/// Counts the shuffles of a level.
class ShuffleCounter : public Object, public IPlayGameShuffleEvent
{
public:
    int ShuffleCount() const { return shuffleCount; }
    void OnShuffle() override { ++shuffleCount; }

    /// Takes over the count of an interrupted level, if it has one.
    void OnRecoverPlay(IPlayGameController& controller) { if (const auto saved = LoadSavedCount()) shuffleCount = *saved; }

    /// The saved games install it.
    static inline std::function<std::optional<int>()> LoadSavedCount = [] { return std::optional<int>(); };

private:
    int shuffleCount = 0;
};

}
