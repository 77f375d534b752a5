/*
 * Shows a boss that jumps, leaves the board and comes back in, or appears for the first time.
 * OnPrepareAbility stores the board's view and the screen edges, and OnRun relies on both, so it
 * must come second. OnRun takes the boss's view off its old tiles, lets one of the three MoveBoss
 * methods play the way, and hangs it on the new tiles. The model has already changed by then, so
 * the boss is looked up in the tile views.
 */
#include "match3/spare/JumpMoveAbilityView.h"

#include "engine/drawing/Camera.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Gildrake::View
{

using Q7NModule::VQPool::Pool;

static Task<> Slide(Node& node, Vector3 destPos) { return MoveLocalTo(node, destPos, 0.5f).Ended(); }

void JumpMoveAbilityView::InitializeIfNotInitialized()
{
    // A zero corner means that the edges are not known yet; they are worked out once and kept.
    if (bottomLeftWorldPosition != Vector2()) return;
    const Ptr<Camera> camera = Camera::Main();
    topRightWorldPosition = camera->ViewportToWorld({1, 1});
    bottomLeftWorldPosition = camera->ViewportToWorld({0, 0});
}

// Moves one coordinate past the edge and keeps the other, so the way out or in is straight. With a
// right edge at 8 and a margin of 2, (1, 3) becomes (10, 3) for RIGHT. Any direction but the four
// leaves the point as it is.
Vector3 JumpMoveAbilityView::BeyondEdge(Vector3 point, Direction edge) const
{
    switch (edge)
    {
    case Direction::UP: point.y = topRightWorldPosition.y + Margin(); break;
    case Direction::RIGHT: point.x = topRightWorldPosition.x + Margin(); break;
    case Direction::DOWN: point.y = bottomLeftWorldPosition.y - 2 * Margin(); break;
    case Direction::LEFT: point.x = bottomLeftWorldPosition.x - Margin(); break;
    default: break;
    }
    return point;
}

Task<> JumpMoveAbilityView::OnPrepareAbility(IPlayGameView& boardView, Ability& ability, std::vector<Tile*>, std::vector<Tile*> affected,
                                             std::function<void(Tile&)> onTileComplete)
{
    // Both are set before the return for a new boss, since OnRun needs them in that case too.
    InitializeIfNotInitialized();
    view = &dynamic_cast<PlayGameView&>(boardView);
    const JumpMoveData data = dynamic_cast<IJumpMove&>(ability).MoveData();
    if (data.IsNewSpawn()) co_return;

    const Ptr<EntityView> boss = view->GetTileView(*data.fromTile)->GetEntityView(*data.targetEntity);
    if (data.IsOutAndIn()) co_await OnBeforeMoveOut(data, boss);
    else co_await OnBeforeJump(*view->Controller(), data, boss);
    // Reported only now, so the old tiles stay held while the preparation plays.
    for (Tile* tile : affected) onTileComplete(*tile);
}

Task<> JumpMoveAbilityView::OnRun(IPlayGameView&, Ability& ability, std::vector<Tile*>, std::vector<Tile*>)
{
    const JumpMoveData data = dynamic_cast<IJumpMove&>(ability).MoveData();
    const Ref<PlayGameView> board(view.IfAlive());
    const IPlayGameController& controller = *board->Controller();
    const std::vector<Tile*> toTiles = data.CalculateToTiles(controller);

    Ref<EntityView> boss;
    if (!data.IsNewSpawn())
    {
        const Ptr<TileView> fromTileView = board->GetTileView(*data.fromTile);
        // Fetched before the loop, which takes it off this tile as well.
        boss = fromTileView->GetEntityView(*data.targetEntity);
        for (Tile* tile : data.CalculateFromTiles(controller))
            if (const Ptr<TileView> tileView = board->GetTileView(*tile)) tileView->RemoveEntityView(*data.targetEntity);
        // The tweens work with local positions of tile nodes, so the boss needs the same parent as
        // those.
        boss->Transform().SetParent(fromTileView->GetNode().Parent());
    }

    if (data.IsNewSpawn()) boss = co_await MoveBossNewSpawn(data);
    else if (data.IsOutAndIn()) co_await MoveBossChangeDirection(boss, data);
    else co_await MoveBossNormal(boss, data);

    // The view may have gone back to its pool during the waits; then it must not be hung on tiles.
    if (!boss || !Pool::IsOccupied(boss->GetNode())) co_return;
    for (Tile* tile : toTiles | std::views::reverse) // so that it hangs below the first one
        if (const Ptr<TileView> tileView = board->GetTileView(*tile)) tileView->AddEntityView(*boss, true);
}

Task<> JumpMoveAbilityView::MoveBossNormal(Ptr<EntityView> entityView, JumpMoveData data)
{
    co_await CreateJumpTween(entityView->Transform(), view->GetTileView(*data.toTile)->GetNode().LocalPosition());
    co_await OnLand(data, entityView);
}

// Leaves over the edge of initialDirection and comes back along newMoveDirection, which may
// differ.
Task<> JumpMoveAbilityView::MoveBossChangeDirection(Ptr<EntityView> entityView, JumpMoveData data)
{
    co_await OnMoveOut(data, entityView, *view->GetTileView(*data.fromTile));
    co_await OnMoveIn(data, entityView, *view->GetTileView(*data.toTile));
    co_await OnLand(data, entityView);
}

Task<Ref<EntityView>> JumpMoveAbilityView::MoveBossNewSpawn(JumpMoveData data)
{
    const Ref<EntityView> spawned = ViewFactory::CreateEntityView(view->Controller(), data.toTile, *data.targetEntity);
    TileView& toTileView = *view->GetTileView(*data.toTile);
    spawned->Transform().SetParent(toTileView.GetNode().Parent(), false);
    // Far off the board, so that it is not seen at a wrong place before OnMoveIn puts it at the
    // edge.
    spawned->Transform().SetLocalPosition({10000, 10000, 10000});
    co_await OnMoveIn(data, spawned, toTileView);
    co_await OnLand(data, spawned);
    // Handed back because OnRun has no view of a new boss to hang on the tiles.
    co_return spawned;
}

Task<> JumpMoveAbilityView::OnMoveOut(JumpMoveData data, Ptr<EntityView> entityView, TileView& fromTileView)
{
    // The edge is known in world coordinates but the tween wants local ones, hence the conversion
    // by the parent that the boss shares with the tile.
    const Vector3 outside = BeyondEdge(fromTileView.GetNode().Position(), data.initialDirection);
    co_await CreateMoveOutTween(entityView->Transform(), Ptr(fromTileView.GetNode().Parent())->ToLocal(outside));
}

Task<> JumpMoveAbilityView::OnMoveIn(JumpMoveData data, Ptr<EntityView> entityView, TileView& toTileView)
{
    // A boss that moves RIGHT starts beyond the left edge, at the height of its target tile.
    const Direction edge = Opposite(data.newMoveDirection); // where it comes from
    entityView->Transform().SetPosition(BeyondEdge(toTileView.GetNode().Position(), edge));
    co_await CreateMoveInTween(entityView->Transform(), toTileView.GetNode().LocalPosition());
}

Task<> JumpMoveAbilityView::CreateJumpTween(Node& node, Vector3 destPos) { return Slide(node, destPos); }
Task<> JumpMoveAbilityView::CreateMoveOutTween(Node& node, Vector3 destPos) { return Slide(node, destPos); }
Task<> JumpMoveAbilityView::CreateMoveInTween(Node& node, Vector3 destPos) { return Slide(node, destPos); }

}
