/*
 * Moves a boss on the board and keeps the tiles held meanwhile. Run takes it off the old tiles,
 * holds the new ones, waits for the view's preparation and puts it down; Jump then goes on
 * unawaited with the flight, the landing ability and the hiding. The model is thus ahead of what
 * is shown. Holds last as long as their Kept entries, so the lifetime of those lists decides when
 * a tile is free.
 */
#include "match3/spare/JumpMoveAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/HideOrRestoreAbility.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

auto JumpMoveAbility::Keep(const std::vector<Tile*>& tiles) -> std::vector<Kept>
{
    std::vector<Kept> kept;
    for (Tile* tile : tiles) kept.push_back({tile, tile->Hold(LockType::Ability), tile->HoldDrop()});
    return kept;
}

Task<> JumpMoveAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    fromTiles = moveData.CalculateFromTiles(controller);
    toTiles = moveData.CalculateToTiles(controller);
    for (Tile* tile : fromTiles) tile->RemoveEntity(*moveData.targetEntity);
    // Held before the first wait, so the landing tiles are already taken while the preparation is
    // shown.
    std::vector<Kept> landing = Keep(toTiles);
    if (View() && controller.View()) co_await Prepare(controller, std::move(targets));
    for (Tile* tile : toTiles) tile->AddOrUpdateEntity(moveData.targetEntity);
    Jump(controller, std::move(landing)).Start();
}

Task<> JumpMoveAbility::Prepare(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const auto left = std::make_shared<std::vector<Kept>>(Keep(fromTiles));
    // The weak pointer lets the view free tiles one by one, yet a callback it keeps for longer
    // does nothing. Tiles it never reports are freed when Prepare ends.
    const auto onTileComplete = [watched = std::weak_ptr(left)](Tile& tile)
    {
        if (const auto kept = watched.lock()) std::erase_if(*kept, [&](const Kept& each) { return each.tile == &tile; });
    };
    co_await Show(controller,
                  [&](IPlayGameView& view) { return View()->OnPrepareAbility(view, *this, targets, fromTiles, onTileComplete); });
}

Task<> JumpMoveAbility::Jump(IPlayGameController& controller, std::vector<Kept> landing)
{
    if (!fromTiles.empty())
    {
        // Not awaited: the old tiles recover while the boss is still in flight.
        Restore(controller).Start();
        if (abilityOnJump) abilityOnJump->Run(controller, fromTiles).Start();
    }
    if (View()) co_await Show(controller, [&](IPlayGameView& view) { return View()->OnRun(view, *this, fromTiles, toTiles); });

    // Awaited before the hiding, so it meets the tiles as they were.
    if (abilityOnLand) co_await abilityOnLand->Run(controller, toTiles);
    if (moveData.targetEntity->GetMatchState() != MatchState::DESTROYED) // else nobody would bring them back
        co_await New<HideOrRestoreAbility>(toTiles, true, HideReason::BOSS_MOVE)->Run(controller, {});
    landing.clear();
}

Task<> JumpMoveAbility::Restore(IPlayGameController& controller)
{
    // Must live until the restoring is done, as it holds the old tiles.
    const std::vector<Kept> kept = Keep(fromTiles);
    co_await New<HideOrRestoreAbility>(fromTiles, false, HideReason::BOSS_MOVE)->Run(controller, {});
}

}
