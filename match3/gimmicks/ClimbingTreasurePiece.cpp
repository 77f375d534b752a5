/*
 * Moves treasures upward in two ways. A climbing treasure decides in OnChangeTurn, by comparing
 * its row with LastY, and then climbs in a task of its own, with IsSwapping keeping a second climb
 * from starting meanwhile. TreasureMoveUpAbility gathers treasure tiles from the whole board, lets
 * the view show them, and then swaps them with tiles above.
 */
#include "match3/gimmicks/ClimbingTreasurePiece.h"

#include "engine/core/Clock.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/RiseRectEntityAbility.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/model/RectChecker.h"
#include "match3/model/WallChecker.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

bool ClimbingTreasurePiece::OnChangeTurn(IPlayGameController& controller)
{
    const Tile* tile = GetTile(controller);
    if (!tile) return false;
    // A lower row than last time means that it fell. With LastY 5 and the piece now in row 3, this
    // turn just stores 3; the next turn finds 3 < 3 false and climbs.
    if (tile->Y() < LastY)
    {
        LastY = tile->Y();
        return false;
    }
    // Started without waiting. True means that an attempt began, even if ClimbAsync then finds no
    // way up.
    ClimbAndRemember(controller).Start();
    return true;
}

Task<> ClimbingTreasurePiece::ClimbAndRemember(IPlayGameController& controller)
{
    co_await ClimbAsync(controller);
    // The tile is looked up again because the piece may have moved or gone during the climb. If
    // LastY stayed at 3 after a climb to 4, a fall back to 3 would go unnoticed.
    if (const Tile* tile = GetTile(controller)) LastY = tile->Y();
}

Task<> ClimbingTreasurePiece::ClimbAsync(IPlayGameController& controller)
{
    Tile* current = GetTile(controller);
    if (IsSwapping || !current || !IsRootTile(*current)) co_return;
    // The row just above the piece: with height 2 and its root in row 3 it fills rows 3 and 4, so
    // the target is in row 5.
    Tile* target = controller.GetTile(current->X(), current->Y() + Height());
    if (!target || !target->Visible() || !CanClimb(*current, *target)) co_return;
    if (WallChecker::HasWall(*current, *target) || !RectChecker::HasSpace(controller, *target, *current)) co_return;

    // Set before the first wait, so a turn that comes while the tiles are still locked finds it
    // and leaves.
    IsSwapping = true;
    while (target->IsLocked() || current->IsLocked()) co_await controller.GetClock().Next(controller.CancellationToken());
    if (GetTile(controller)) co_await CreateRiseAbility()->Run(controller, {}); // unless it arrived meanwhile
    IsSwapping = false;
}

Ref<Ability> ClimbingTreasurePiece::CreateRiseAbility() { return New<RiseRectEntityAbility>(*this); }

bool TreasureMoveUpAbility::CanTarget(const Tile& tile) const
{
    return !tile.IsLocked() && tile.Piece() && !tile.GravityRiseDirectionTiles().empty() && tile.HasEntity(EntityIndex::TREASURE_PIECE) &&
           tile.CanMove();
}

Task<> TreasureMoveUpAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    std::vector<Tile*> targetTiles;
    // The targets argument does not limit the choice; it is just handed on to the view.
    for (Tile* tile : controller.Tiles() | std::views::reverse)
        if (CanTarget(*tile)) targetTiles.push_back(tile);

    if (View() && controller.View())
        co_await AffectTiles(controller, *this, targetTiles, KeepLocked, [](Tile&) {}, [&](IPlayGameView& view, TileStep report)
        { return View()->OnPrepareAbility(view, *this, targets, targetTiles, std::move(report)); });

    std::vector<Task<>> swaps;
    for (Tile* tile : targetTiles)
    {
        // Asked again, since a treasure may have left its tile while the view was showing the
        // ability.
        if (!tile->GetEntity<TreasurePiece>()) continue;
        const NeighbourTiles above = tile->GravityRiseDirectionTilesExceptPortal();
        // Takes the first neighbour that exists and can be swapped. A treasure without one stays
        // where it is.
        const auto partner = std::ranges::find_if(above, [this](const Tile* other) { return other && CanSwap(*other); });
        if (partner != above.end()) swaps.push_back(InteractionHelper::SwapAsync(controller, *tile, **partner, SwapReason::NONE));
    }
    co_await All(std::move(swaps));

    if (View()) co_await Show(controller, [&](IPlayGameView& view) { return View()->OnAfterRun(view, *this, targets, targetTiles); });
}

}
