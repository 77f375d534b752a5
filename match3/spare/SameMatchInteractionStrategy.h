#pragma once

#include "match3/matching/IInteractionStrategy.h"

namespace Gildrake
{

class MergeCondition;

/// The player taps: special pieces merge with those that touch them, otherwise the tapped group of one colour is cleared, or the
/// special piece goes off.
class SameMatchInteractionStrategy : public IInteractionStrategy
{
public:
    Task<std::optional<Interactions>> Interact(IPlayGameController& controller, std::vector<Tile*> tiles) override;
    Ref<MatchInteraction> CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput) override;
    Engine::Generator<Ref<IInteraction>> CreateInteractionInfos(IPlayGameController& controller,
                                                                std::optional<BoardArea> boardArea) override;
    bool IsUnstable(IPlayGameController& controller, std::optional<BoardArea> boardArea) override { return false; }

protected:
    /// A merge and the two tiles whose pieces it combines; all null without one.
    struct Combination
    {
        Ref<MergeCondition> merge;
        Tile *a = nullptr, *b = nullptr;

        /// The better of two, itself when they are equal.
        void Improve(Ref<MergeCondition> other, Tile* otherA, Tile* otherB);
    };
    virtual Combination GetMergeCondition(IPlayGameController& controller, Tile& tile) = 0;

    virtual Task<Interactions> MergeOrMatch(IPlayGameController& controller, Tile& tile);
    virtual Task<Ref<MergeCondition>> Merge(IPlayGameController& controller, Tile& tile);
};

/// The tapped piece merges with the neighbour that gives the best combination.
class AdjacentMergeInteractionStrategy final : public SameMatchInteractionStrategy
{
protected:
    Combination GetMergeCondition(IPlayGameController& controller, Tile& tile) override;
};

/// All special pieces that touch one another take part, and the best combination among them happens.
class ChainMergeInteractionStrategy final : public SameMatchInteractionStrategy
{
protected:
    Combination GetMergeCondition(IPlayGameController& controller, Tile& tile) override;
};

}
