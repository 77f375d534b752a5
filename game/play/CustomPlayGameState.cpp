/*
 * Runs the board while parts of it still move: it takes input on settled tiles, turns moves into
 * matches, and decides which tiles a falling piece may enter. Moves and abilities both end in
 * ExecuteInteractionInfos, but only a move then looks for a change of turn. Falling relies on drop
 * holds: OnMoveAsync takes them for the tiles ahead of a piece, and the match search and the side
 * drops read the drop lock to keep away from such tiles.
 */
#include "game/play/CustomPlayGameState.h"

#include "match3/abilities/Ability.h"
#include "match3/matching/AbilityInteraction.h"
#include "match3/matching/MatchConditions.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectExtension.h"
#include "match3/play/TurnChangeSteps.h"

#include <boost/container/small_vector.hpp>

namespace Custom
{

// ---- input

void CustomPlayGameState::HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles)
{
    // One unsettled tile among them is enough to drop the whole input; it is not kept for later.
    if (std::ranges::all_of(tiles, [&](const Tile* tile) { return tile->IsStable(controller); }))
        Match3PlayGameState::HandleUserInput(controller, tiles);
}

/// The time of a mini game in parts has run out, or its board is done. In the other one, a move that has begun may still win.
static bool IsMiniGameOver(IPlayGameController& controller)
{
    if (!controller.Initializer().PlaysPartByPart()) return false;
    const auto view = controller.View().As<IMiniGamePlayView>();
    return view && (view->IsMissionComplete() || view->RemainTime() <= 0);
}

Task<> CustomPlayGameState::Interact(IPlayGameController& controller, std::vector<Tile*> tiles)
{
    // Read before the wait, because the interaction may spend the move. Going from 12 to 11 starts
    // the turn change steps; staying at 12 does not.
    const int prevInteractMove = controller.AllowedMove();
    const std::optional<Interactions> interactions = co_await controller.Interact(tiles);
    // The mini game is asked after the wait, as its time can run out meanwhile; its matches are
    // then left unexecuted.
    if (!interactions || IsMiniGameOver(controller)) co_return;
    ExecuteInteractionInfos(controller, *interactions);
    if (controller.AllowedMove() < prevInteractMove) New<CheckTurnChangeStep>()->Activate(controller, false).Start();
}

void CustomPlayGameState::UseAbility(IPlayGameController& controller, Ability& ability, const std::vector<Tile*>& tiles)
{
    ExecuteInteractionInfos(controller, {AbilityInteraction::Get(Ref<Ability>(&ability), tiles)});
}

// ---- matches

bool CustomPlayGameState::CanCascadeNow(IPlayGameController& controller, MatchInteraction& matchInteraction)
{
    // Five in a straight line may cascade at once, whatever the base rule says.
    return CachedCast<FiveStraightMatchCondition>(matchInteraction.matchCondition.Get()) ||
           Match3PlayGameState::CanCascadeNow(controller, matchInteraction);
}

bool CustomPlayGameState::IsChecked(IPlayGameController& controller, Tile& tile)
{
    return !tile.IsLockedDrop() && Match3PlayGameState::IsChecked(controller, tile);
}

// ---- falling

Task<> CustomPlayGameState::OnMoveAsync(Tile& tile, IPlayGameController& controller, Tile& dropFromTile)
{
    // One hold is the usual case and needs no heap memory; a rectangle takes one for each tile it
    // covers and each on its way down.
    boost::container::small_vector<TileHold, 1> holds;
    if (const IRect* rect = tile.GetMovableRect())
    {
        for (Tile* covered : RectExtension::GetTiles(*rect, controller)) holds.push_back(covered->HoldDrop());
        for (Tile* below : GetDropCandidateTiles(controller, *rect)) holds.push_back(below->HoldDrop());
    }
    else holds.push_back(tile.HoldDrop());

    co_await controller.OnMove(dropFromTile, tile);
    // Released before the tile is marked, since IsChecked refuses a tile whose drop is locked.
    holds.clear();
    tile.SetChecked(true);
}

static Tile* First(TileRange tiles) { return tiles.begin() == tiles.end() ? nullptr : *tiles.begin(); }

/// Column by column, down to where another column's way joins.
std::vector<Tile*> CustomPlayGameState::GetDropCandidateTiles(IPlayGameController& controller, const IRect& rectEntity)
{
    std::vector<Tile*> candidates;
    for (int x = rectEntity.X(); x < rectEntity.X() + rectEntity.Width(); ++x)
    {
        const Tile* bottom = controller.GetTile(x, rectEntity.Y());
        if (!bottom) continue;
        // Stopping at a tile already listed keeps the list free of duplicates and also ends a way
        // that runs in a circle. With X 2 and Width 2, column 3 stops where it meets the way of
        // column 2.
        for (Tile* below = First(bottom->DropDirectionTiles()); below && std::ranges::find(candidates, below) == candidates.end();
             below = First(below->DropDirectionTiles()))
            candidates.push_back(below);
    }
    return candidates;
}

/// A piece is still on its way into this column, here or further up.
static bool IsColumnLocked(const Tile& tile)
{
    // The limit ends the walk should the rise directions form a loop.
    int steps = 0;
    for (const Tile* above = &tile; above && steps < 1000; above = First(above->GravityRiseDirectionTiles()), ++steps)
        if (above->IsLockedDrop()) return true;
    return false;
}

/// A wide rectangle hangs above the tile, and waits for a neighbour of it.
static bool IsUnderWaitingRect(IPlayGameController& controller, const Tile& tile)
{
    const Entity* piece = tile.Up() ? tile.Up()->Piece() : nullptr;
    const IRect* rect = piece ? piece->As<IRect>() : nullptr;
    if (!rect || rect->Width() < 2 || !piece->CanMove()) return false;
    for (int x = rect->X(); x < rect->X() + rect->Width(); ++x)
        if (const Tile* below = controller.GetTile(x, tile.Y()); below && (below->IsLocked() || below->IsLockedDrop())) return true;
    return false;
}

void CustomPlayGameState::FindDroppableTileFromSide(IPlayGameController& controller, Tile& dropToTile)
{
    // Cleared first, so that both early returns leave the tile without side sources from an
    // earlier search.
    dropToTile.ClearDropFromTiles();
    if (dropToTile.CanDropFromGravityRiseDirection(controller) || IsColumnLocked(dropToTile)) return;
    if (!IsUnderWaitingRect(controller, dropToTile)) AddDropFromSideTiles(controller, dropToTile);
}

}
