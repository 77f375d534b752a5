/*
 * Declares an interaction strategy that owns two others and decides nothing about matches itself.
 * Its overrides go through StrategyOf, which keeps the choice of rules in one place.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/matching/IInteractionStrategy.h"

namespace Custom
{

/// The framework's rules of swapping. All levels but the mini games have the fast search for possible moves.
class CustomInteractionStrategy : public IInteractionStrategy
{
public:
    CustomInteractionStrategy();

    Task<std::optional<Interactions>> Interact(IPlayGameController& controller, std::vector<Tile*> tiles) override;
    Ref<MatchInteraction> CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput) override;
    bool MayMatch(IPlayGameController& controller, const Tile& tile) const override
    {
        return StrategyOf(controller).MayMatch(controller, tile);
    }
    Generator<Ref<IInteraction>> CreateInteractionInfos(IPlayGameController& controller, std::optional<BoardArea> boardArea) override;
    bool IsUnstable(IPlayGameController& controller, std::optional<BoardArea> boardArea) override;

private:
    // The reference points to an object held by the members below, so it must not be kept longer
    // than this strategy.
    IInteractionStrategy& StrategyOf(const IGameController& controller) const;

    Ref<IInteractionStrategy> miniGameStrategy, commonStrategy;
};

}
