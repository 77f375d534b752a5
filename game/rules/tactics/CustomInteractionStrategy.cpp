#include "game/rules/tactics/CustomInteractionStrategy.h"

#include "game/levels/CurrentGameData.h"
#include "match3/matching/Match3InteractionStrategyToJob.h"
#include "match3/matching/MatchInteraction.h"

namespace Custom
{

CustomInteractionStrategy::CustomInteractionStrategy()
    : miniGameStrategy(New<Match3InteractionStrategy>()), commonStrategy(New<Match3InteractionStrategyToJob>())
{}

IInteractionStrategy& CustomInteractionStrategy::CurrentStrategy() const
{
    return CurrentGameData::PlayMode == LevelPlayMode::MiniGame ? *miniGameStrategy : *commonStrategy;
}

Task<std::optional<Interactions>> CustomInteractionStrategy::Interact(IPlayGameController& controller, std::vector<Tile*> tiles)
{
    return CurrentStrategy().Interact(controller, std::move(tiles));
}

Ref<MatchInteraction> CustomInteractionStrategy::CreateMatchData(IPlayGameController& controller, Tile& tile, bool byInput)
{
    return Guard([&] { return CurrentStrategy().CreateMatchData(controller, tile, byInput); });
}

Generator<Ref<IInteraction>> CustomInteractionStrategy::CreateInteractionInfos(IPlayGameController& controller,
                                                                               std::optional<BoardArea> boardArea)
{
    return CurrentStrategy().CreateInteractionInfos(controller, boardArea);
}

bool CustomInteractionStrategy::IsUnstable(IPlayGameController& controller, std::optional<BoardArea> boardArea)
{
    return Guard([&] { return CurrentStrategy().IsUnstable(controller, boardArea); });
}

}
