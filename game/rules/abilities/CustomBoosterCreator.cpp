/*
 * Swaps pieces on the board for boosters supplied by a listener. CreateIf gathers the tiles that
 * pass a test and, as long as the listener has something to give, draws one and hands it to
 * CreateBooster, which converts the tile, reports the booster and adds the score. TilesOfAnyMatch
 * and CanCreateBoosterBeside go together: the first gives the tiles of a possible match, the
 * second refuses those tiles.
 */
#include "game/rules/abilities/CustomBoosterCreator.h"

#include "foundation/utility/CollectionExtension.h"
#include "foundation/utility/EnumerableExtension.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/rules/tactics/BoosterUtility.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/matching/MatchConditions.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

bool CustomBoosterCreator::CanCreateBooster(const Tile& tile)
{
    return !tile.GetEntity(Layer::LOCK) && tile.HasEntity(EntityIndex::NORMAL_PIECE);
}

std::set<const Tile*> CustomBoosterCreator::TilesOfAnyMatch(IPlayGameController& controller)
{
    std::vector<Ref<MatchInteraction>> matches;
    for (const Ref<IInteraction>& move :
         controller.Initializer().InteractionStrategy().CreateInteractionInfos(controller, controller.CreateCurrentCameraBoardArea()))
    {
        auto* match = dynamic_cast<MatchInteraction*>(move.Get());
        // Matches made under a NoColorMatchCondition do not count, nor do interactions that are
        // not matches at all.
        if (match && !dynamic_cast<const NoColorMatchCondition*>(match->matchCondition.Get())) matches.emplace_back(match);
    }
    // An empty set means that there is no match to protect, so CanCreateBoosterBeside then
    // excludes no tile on that account.
    if (matches.empty()) return {};

    const Ref<MatchInteraction> kept = Q7NModule::Utility::PickRandom(matches);
    std::set<const Tile*> tiles(kept->InputTiles().begin(), kept->InputTiles().end());
    tiles.insert(kept->TargetTiles().begin(), kept->TargetTiles().end());
    return tiles;
}

bool CustomBoosterCreator::CanCreateBoosterBeside(const std::set<const Tile*>& match, const Tile& tile)
{
    // Stricter than CanCreateBooster, which only looks at the LOCK layer itself: here an entity in
    // LOCK or in any layer above it rules the tile out.
    return tile.HasEntity(EntityIndex::NORMAL_PIECE) && !match.contains(&tile) &&
           std::ranges::all_of(tile.Entities(), [](const Entity* entity) { return entity->GetLayer() < Layer::LOCK; });
}

Task<> CustomBoosterCreator::CreateIf(TileTest canCreate, IPlayGameController& controller, IBoosterCreatorListener& listener,
                                      CreateBoosterReason reason)
{
    std::vector<Tile*> candidates;
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(candidates), [&](const Tile* tile) { return canCreate(*tile); });
    candidates = Q7NModule::Utility::Shuffle(candidates);

    std::vector<Task<>> placements;
    while (listener.CanCreate(controller) && !candidates.empty())
    {
        const auto picked = candidates.begin() + controller.Random().Next(0, int(candidates.size()));
        Tile& tile = **picked;
        // A drawn tile leaves the list, so no tile gets two boosters in one run, and the loop ends
        // even if the listener still has some to give.
        candidates.erase(picked);
        placements.push_back(CreateBooster(tile, controller, listener.GetCreateEntity(controller, tile), listener, reason));
        co_await listener.AfterCreateBooster(controller.CancellationToken());
    }
    if (controller.View()) co_await All(std::move(placements));
}

void CustomBoosterCreator::Tell(const IPlayGameController& controller, Entity& booster)
{
    if (!controller.IsCloned()) OnCreateBooster.Run(booster);
}

Task<> CustomBoosterCreator::CreateBooster(Tile& tile, IPlayGameController& controller, Ref<Entity> booster,
                                           IBoosterCreatorListener& listener, CreateBoosterReason reason)
{
    // Taken before the conversion, because OnCreateBooster below is told what the booster
    // replaced.
    const Ref<Entity> previous(tile.GetEntity(booster->GetLayer()));
    // The direction is set before Tell, so that whoever hears of a line already sees the way it
    // points.
    if (auto* line = booster->As<CustomLinePiece>()) BoosterUtility::SetSmartLineDirection(*line, tile, controller);
    Tell(controller, *booster);

    const IColor* colored = booster->As<IColor>();
    // The last argument is true only for a booster with a real colour; one that has no IColor, or
    // has NO_COLOR, passes false.
    tile.Convert(controller, booster, colored && colored->Color() != ColorIndex::NO_COLOR).Start();
    co_await controller.OnCreateBooster(tile, *booster, previous, reason);
    // The level may have been cancelled during the wait, and then no bonus is added.
    if (!controller.CancellationToken().IsCancelled()) controller.AddScore(listener.GetBonusScore());
}

}
