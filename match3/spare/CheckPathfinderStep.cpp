/*
 * Moves pathfinders along routes to the goal tiles. Activate gathers goals and starting tiles
 * before anything moves, then awaits Walk for one start at a time, so a later pathfinder plans on
 * the board that the earlier ones left. Walk takes a route from ChooseRoute and hands its tiles
 * one by one to MovePathfinderAsync, which shifts the entity in the model first and then lets the
 * view show it. Strategy tells both the path and whether a tile may be entered now.
 */
#include "match3/spare/CheckPathfinderStep.h"

#include "match3/model/RectExtension.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Task<StepResult> CheckPathfinderStep::Activate(IPlayGameController& controller, bool timePaused)
{
    std::vector<Tile*> endTiles, starts;
    for (Tile* tile : controller.PlayingTiles())
        if (tile->HasEntity(EntityIndex::PATHFINDER_GOAL)) endTiles.push_back(tile);
    if (endTiles.empty() || !Strategy) co_return StepResult::FINISHED;

    for (Tile* tile : controller.PlayingTiles())
    {
        auto* pathfinder = tile->GetEntity<IPathfinderEntity>();
        const IRect* rect = pathfinder ? pathfinder->GetEntity().As<IRect>() : nullptr;
        // A rectangle lies on every tile that it covers, so only its root tile becomes a start: a
        // 2x2 pathfinder gives one start, not four.
        if (pathfinder && (!rect || rect->IsRootTile(*tile))) starts.push_back(tile);
    }
    for (Tile* start : starts) co_await Walk(controller, *start, endTiles);
    co_return StepResult::FINISHED;
}

/// A later one is taken only when it is cheaper, and not when it is barred and the other open.
std::optional<PathfindingResult> CheckPathfinderStep::ChooseRoute(IPlayGameController& controller, IPathfinderEntity& pathfinder,
                                                                  Tile& from, const std::vector<Tile*>& endTiles) const
{
    // With costs 5 open, 3 barred and 4 open in that order, 5 is taken first, 3 is passed over and
    // 4 replaces 5. On equal cost the earlier goal stays.
    std::optional<PathfindingResult> best;
    for (Tile* goal : endTiles)
    {
        std::optional<PathfindingResult> route = Strategy->FindPath(controller, pathfinder, from, *goal);
        if (!route || route->Path.empty()) continue;
        if (!best || (route->Cost < best->Cost && (route->CanGoGoalNow || !best->CanGoGoalNow))) best = std::move(route);
    }
    return best;
}

Task<> CheckPathfinderStep::Walk(IPlayGameController& controller, Tile& start, std::vector<Tile*> endTiles)
{
    auto* pathfinder = start.GetEntity<IPathfinderEntity>();
    if (!pathfinder) co_return; // one before it has walked over it
    // Holds the entity while MovePathfinderAsync takes it off its tiles; pathfinder points into it
    // and is needed up to the last line.
    const Ref<Entity> entity(&pathfinder->GetEntity());
    const std::optional<PathfindingResult> route = ChooseRoute(controller, *pathfinder, start, endTiles);
    if (!route || !route->CurrentDest) co_return;

    // The route is open for the root; the rest of a rectangle may still be stopped, and then it has not arrived.
    const auto isOpen = [&](const Tile* tile) { return Strategy->CanMovePathfinderNow(controller, *tile, *pathfinder); };
    const bool canGoGoal = route->CanGoGoalNow && std::ranges::all_of(route->Path, isOpen);
    Tile* from = &start;
    for (Tile* next : route->Path)
    {
        // Asked again before each step, since the board can change while the previous step is
        // awaited.
        if (!isOpen(next)) co_return;
        co_await MovePathfinderAsync(controller, *entity, *from, *next, canGoGoal);
        from = next;
    }
    if (route->CanGoGoalNow) pathfinder->OnArrivedGoal(controller, *from);
}

Task<> CheckPathfinderStep::MovePathfinderAsync(IPlayGameController& controller, Entity& entity, Tile& fromTile, Tile& toTile,
                                                bool canGoGoal)
{
    if (&fromTile == &toTile || !fromTile.HasEntity(entity)) co_return;
    IRect* rect = entity.As<IRect>();
    // The old footprint must be read before SetPivot moves the rectangle. Tiles that are entered
    // join the list once each, so a 2x2 entity going one tile sideways holds 4 + 2 = 6 tiles.
    std::vector<Tile*> lockTiles = rect ? RectExtension::GetTiles(*rect, controller) : std::vector{&fromTile};
    for (Tile* tile : lockTiles) tile->RemoveEntity(entity);
    for (Tile* tile : rect ? toTile.GetTilesInRect(rect->Width(), rect->Height()) : std::vector{&toTile})
    {
        ChangeEntityToPathfinder(*tile, controller, entity);
        if (!std::ranges::count(lockTiles, tile)) lockTiles.push_back(tile);
    }
    if (rect) rect->SetPivot(toTile);

    std::vector<TileHold> holds;
    for (Tile* tile : lockTiles) holds.push_back(tile->HoldDrop());
    if (!controller.View()) co_return;
    IPathfinderEntity& pathfinder = *entity.As<IPathfinderEntity>();
    pathfinder.SetCanMovePathfinder(true);
    co_await controller.View()->OnMovePathfinder(pathfinder, fromTile, toTile, canGoGoal);
    pathfinder.SetCanMovePathfinder(false);
}

void CheckPathfinderStep::ChangeEntityToPathfinder(Tile& tile, IPlayGameController& controller, Entity& pathfinder)
{
    if (const Ref<Entity> existing(tile.GetEntity(pathfinder.GetLayer())); existing && existing.Get() != &pathfinder)
    {
        // Comes before GetAbility because an entity may set its ability only here, as
        // FillColorPiece does.
        existing->OnBeforeDestroy(controller);
        existing->SetMatchState(MatchState::USE_ABILITY); // its own blast must not set it off again
        if (const Ref<Ability> ability{existing->GetAbility()}) ability->Run(controller, {&tile}).Start();
        tile.DestroyEntityForce(pathfinder.GetLayer());
    }
    tile.AddOrUpdateEntity(Ref<Entity>(&pathfinder));
}

}
