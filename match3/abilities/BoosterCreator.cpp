/*
 * Replaces normal pieces on random tiles with boosters supplied by a listener. Create asks the
 * listener for an entity, checks that the board stays playable with it, starts the placement and
 * tells the listener, until the listener wants no more or the tiles run out. CheckBoosterStep is
 * such a listener: it feeds Create from its queue and removes a booster only after it was placed.
 */
#include "match3/abilities/BoosterCreator.h"

#include "engine/core/Cancellation.h"
#include "foundation/utility/CollectionExtension.h"
#include "match3/abilities/RainbowPiece.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GildrakeRandom.h"

using namespace Engine;

namespace Gildrake
{

Task<> BoosterCreator::Create(IPlayGameController& controller, IBoosterCreatorListener& listener, CreateBoosterReason reason)
{
    std::vector<Tile*> candidates;
    std::ranges::copy_if(controller.PlayingTiles(), std::back_inserter(candidates),
                         [](const Tile* tile) { return CanCreateBooster(*tile); });
    candidates = Q7NModule::Utility::Shuffle(candidates);

    std::vector<Task<>> placements;
    while (listener.CanCreate(controller) && !candidates.empty())
    {
        const auto picked = candidates.begin() + controller.Random().Next(0, int(candidates.size()));
        Tile& tile = **picked;
        // The tile leaves the candidates before it is tried, so no tile is tried twice and the
        // loop ends even if every one is refused.
        candidates.erase(picked);
        const Ref<Entity> entity = Guard([&] { return listener.GetCreateEntity(controller, tile); });
        // A refusal costs the tile but not the booster: AfterCreateBooster is skipped, so the
        // listener can offer the same entity for the next tile.
        if (!entity || !Guard([&] { return CanMatchAfterCreateBooster(controller, entity.Get(), tile); })) continue;
        placements.push_back(CreateBooster(tile, controller, entity, listener, reason));
        // Has to end before CanCreate is asked again, because the listener may move on to its next
        // booster here. The placements themselves are awaited together after the loop.
        co_await listener.AfterCreateBooster(controller.CancellationToken());
    }
    co_await All(std::move(placements));
}

bool BoosterCreator::CanCreateBooster(const Tile& tile) { return !tile.HasLayer(Layer::LOCK) && tile.HasEntity(EntityIndex::NORMAL_PIECE); }

bool BoosterCreator::CanMatchAfterCreateBooster(IPlayGameController& controller, const Entity* createEntity, const Tile& targetTile)
{
    // Only a rainbow piece is tested; all other entities pass without the cost of a cloned board.
    if (!createEntity || !createEntity->As<RainbowPiece>()) return true;

    struct Trial
    {
        Ref<IPlayGameController> copy;
        // The cloned board is destroyed on every way out, also when the trial throws.
        ~Trial() { copy->DestroySelf(); }
    };
    const Trial trial{controller.Clone()};
    // A clone of the entity goes on the same coordinates of the copied board, so neither the real
    // tile nor the real entity is touched by the trial.
    trial.copy->GetTile(targetTile.X(), targetTile.Y())->SetEntitySilently(createEntity->Clone(), true, true, false);
    return InteractionHelper::IsInteractable(*trial.copy, std::nullopt);
}

Task<> BoosterCreator::CreateBooster(Tile& tile, IPlayGameController& controller, Ref<Entity> entity, IBoosterCreatorListener& listener,
                                     CreateBoosterReason reason)
{
    // Fetched before Convert puts the new entity on the tile, since OnCreateBooster needs to be
    // told what was there.
    const Ref<Entity> previous(tile.GetEntity(entity->GetLayer()));

    // A coloured booster goes on counting as the piece that it was.
    const IColor* colored = entity->As<IColor>();
    tile.Convert(controller, entity, colored && colored->Color() != ColorIndex::NO_COLOR).Start();
    co_await controller.OnCreateBooster(tile, *entity, previous, reason);
    // After a cancellation the wait above may be over, but no bonus is added to the score.
    if (!controller.CancellationToken().IsCancelled()) controller.AddScore(listener.GetBonusScore());
}

Task<StepResult> CheckBoosterStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (CanCreate(controller)) co_await BoosterCreator::Create(controller, *this, CreateBoosterReason::BOOSTER_STEP);
    co_return StepResult::FINISHED;
}

// A cloned board places none, so trials do not use up the queue.
bool CheckBoosterStep::CanCreate(IPlayGameController& controller) { return !controller.IsCloned() && !boosterEntities.empty(); }

Ref<Entity> CheckBoosterStep::GetCreateEntity(IPlayGameController& controller, Tile& tile)
{
    const Ref<Entity>& oldest = boosterEntities.front();
    // A booster of random colour takes the colour of the piece that it replaces.
    if (IColor* colored = oldest->As<IColor>(); colored && colored->Color() == ColorIndex::RANDOM)
    {
        if (!tile.Piece()) throw std::logic_error("Booster Create Only On NormalPiece");
        colored->SetColor(tile.Piece()->GetColor());
    }
    return oldest;
}

Task<> CheckBoosterStep::AfterCreateBooster(Cancellation::Token cancellationToken)
{
    // GetCreateEntity only looks at the front of the queue; this is where the placed booster
    // leaves it.
    boosterEntities.pop_front();
    return Task<>::Done();
}

}
