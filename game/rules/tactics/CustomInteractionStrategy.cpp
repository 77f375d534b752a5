/*
 * Passes questions about swaps and matches on to one of two framework strategies. Both are created
 * once in the constructor, and StrategyOf picks between them on each call by asking whether the
 * level plays part by part. No choice is stored, so one object can serve both sorts of level.
 */
#include "game/rules/tactics/CustomInteractionStrategy.h"

#include "match3/matching/Match3InteractionStrategyToJob.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/model/IGameInitializer.h"

namespace Custom
{

// StrategyOf dereferences its pick without a test, so neither member may be left empty here.
CustomInteractionStrategy::CustomInteractionStrategy()
    : miniGameStrategy(New<Match3InteractionStrategy>()), commonStrategy(New<Match3InteractionStrategyToJob>())
{}

IInteractionStrategy& CustomInteractionStrategy::StrategyOf(const IGameController& controller) const
{
    return controller.Initializer().PlaysPartByPart() ? *miniGameStrategy : *commonStrategy;
}

Task<std::optional<Interactions>> CustomInteractionStrategy::Interact(IPlayGameController& controller, std::vector<Tile*> tiles)
{
    // Returns the chosen strategy's own task without being a coroutine itself, so the tiles can be
    // moved straight on.
    return StrategyOf(controller).Interact(controller, std::move(tiles));
}

Ref<MatchInteraction> CustomInteractionStrategy::CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput)
{
    return Guard([&] { return StrategyOf(controller).CreateMatchData(controller, tile, byInput); });
}

Generator<Ref<IInteraction>> CustomInteractionStrategy::CreateInteractionInfos(IPlayGameController& controller,
                                                                               std::optional<BoardArea> boardArea)
{
    return StrategyOf(controller).CreateInteractionInfos(controller, boardArea);
}

bool CustomInteractionStrategy::IsUnstable(IPlayGameController& controller, std::optional<BoardArea> boardArea)
{
    return Guard([&] { return StrategyOf(controller).IsUnstable(controller, boardArea); });
}

}
