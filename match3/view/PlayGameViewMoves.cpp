// How entities go from tile to tile: PlayGameView's moves.

#include "match3/gimmicks/Pathfinder.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectExtension.h"
#include "match3/view/PlayGameView.h"

using namespace Engine;

namespace Gildrake::View
{

// The model must have exchanged the entities already: GetLeavingEntityViews picks the movable
// views whose entity is no longer on their own tile.
Task<> PlayGameView::OnSwap(Tile& tile1, Tile& tile2, SwapReason)
{
    const Ptr<TileView> first = GetTileView(tile1), second = GetTileView(tile2);
    if (!first || !second) co_return;
    // Both are references to lists that the two tile views reuse. They stay valid through the four
    // calls below because removing and adding views does not refill them.
    const auto& fromFirst = first->GetLeavingEntityViews();
    const auto& fromSecond = second->GetLeavingEntityViews();
    first->RemoveEntityViews(fromFirst);
    first->AddEntityViews(fromSecond);
    second->RemoveEntityViews(fromSecond);
    second->AddEntityViews(fromFirst);
    // The second tile's move is begun before the first one's is awaited, so that both run side by
    // side; the swap ends when both have.
    const Task<> there = second->MoveAsync(*this, tile1, tile2, MovingReason::SWAP);
    co_await first->MoveAsync(*this, tile2, tile1, MovingReason::SWAP);
    co_await there;
}

Task<> PlayGameView::OnMove(Tile& start, Tile& end)
{
    const Ptr<TileView> startView = GetTileView(start), endView = GetTileView(end);
    // Existing views are moved over first. The next step creates a view for each entity that it
    // does not find on the end tile, and would otherwise make a second one for those still listed
    // at the start.
    RelocateEntityViews(start, end);
    endView->CreateEntityViewsForNotExisting(DrawMode::GAME, *startView, *this);
    co_await endView->MoveAsync(*this, start, end, MovingReason::MOVE);
}

Task<> PlayGameView::OnMoveOnly(Entity& movedEntity, Tile& start, Tile& end)
{
    RelocateEntityView(movedEntity, start, end);
    co_await GetTileView(end)->MoveAsyncOnly(movedEntity, *this, start, end, MovingReason::MOVE);
}

// Moves the view from one tile's list to the other's without animating it. The start tile must
// hold a view of the entity, since it is dereferenced at once.
void PlayGameView::RelocateEntityView(Entity& entity, Tile& start, Tile& end)
{
    const Ptr<TileView> startView = GetTileView(start);
    EntityView& view = *startView->GetEntityView(entity);
    if (IRect* rect = entity.As<IRect>())
    {
        RelocateRectEntityView(*rect, view, start, end);
        return;
    }
    startView->RemoveEntityView(view);
    // The world position is kept, so the view stays where it is seen and the animation that
    // follows begins there.
    GetTileView(end)->AddEntityView(view, true);
}

void PlayGameView::RelocateEntityViews(Tile& start, Tile& end)
{
    // The loop walks the start tile's reused list. RelocateEntityView must therefore not ask that
    // tile for another such list, which would refill this one underway.
    for (const Weak<EntityView>& view : GetTileView(start)->GetCanMoveEntityView()) RelocateEntityView(*view->GetEntity(), start, end);
}

// A view that covers several tiles is listed on each of them. All the old tiles drop it before the
// new ones take it, so a tile in both sets, as 4 in a step from {3,4} to {4,5}, ends with one
// entry.
void PlayGameView::RelocateRectEntityView(IRect& rectEntity, EntityView& entityView, Tile& start, Tile& end)
{
    for (Tile* left : RectExtension::GetRectInfoFromPosition(rectEntity, *controller, start.X(), start.Y()).tiles)
        GetTileView(*left)->RemoveEntityView(entityView);
    // A node has one parent, so only the end tile takes the view below itself; the other tiles
    // merely list it.
    for (Tile* covered : RectExtension::GetRectInfoFromPosition(rectEntity, *controller, end.X(), end.Y()).tiles)
        if (covered == &end) GetTileView(*covered)->AddEntityView(entityView, true);
        else GetTileView(*covered)->AddEntityViewWithoutChangeParent(entityView);
}

Task<> PlayGameView::OnMoveEntities(Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> moveEntities)
{
    // This is a copy on purpose: DetachEntityViews returns a list that the tile view reuses, and
    // it could be refilled during the wait below.
    const auto moved = GetTileView(fromTile)->DetachEntityViews(moveEntities);
    GetTileView(toTile)->AddEntityViews(moved);
    std::vector<Task<>> moves;
    for (const Weak<EntityView>& view : moved) moves.push_back(view->OnMoveEntity(fromTile, toTile));
    co_await All(std::move(moves));
    // A view may be destroyed while the others still move, so each is tested again before it is
    // told of the end.
    for (const Weak<EntityView>& view : moved)
        if (view) view->OnEndMoveEntity(fromTile, toTile);
}

/// Each belt is a ring of tiles: what is on one goes to the one before it, and from the first to the last.
Task<> PlayGameView::OnConveyor(std::vector<std::vector<Tile*>> paths)
{
    std::vector<Task<>> moves;
    for (const std::vector<Tile*>& ring : paths)
    {
        // The first tile's views are copied before the loop, which takes them off that tile in its
        // first round. With tiles A, B, C, A gets B's views, B gets C's, and C gets those saved
        // from A. A ring needs at least one tile, as at(0) throws on an empty one.
        const auto fromFirst = GetTileView(*ring.at(0))->GetCanMoveOnConveyorEntityView();
        for (size_t i = 0; i < ring.size(); ++i)
        {
            const bool isLast = i + 1 == ring.size();
            Tile& from = isLast ? *ring[0] : *ring[i + 1];
            const Ptr<TileView> tileView = GetTileView(*ring[i]);
            // The tile's own views leave before the new ones come, so that Conveyor below moves
            // only the arrivals.
            tileView->RemoveEntityViews(tileView->GetCanMoveOnConveyorEntityView());
            tileView->AddEntityViews(isLast ? fromFirst : GetTileView(from)->GetCanMoveOnConveyorEntityView());
            tileView->Conveyor(*this, from, *ring[i], moves);
        }
    }
    // The moves of all rings are gathered first and awaited once, so the belts run together.
    co_await All(std::move(moves));
}

Task<> PlayGameView::OnConveyorEntity(Tile& parentTile, Entity& movingEntity, std::vector<Tile*> movingPath)
{
    const Ref<EntityView> view = GetTileView(parentTile)->GetEntityView(movingEntity);
    const Cancellation::Token inUse = view->WhileInUse();
    // Starts at 1 because each step needs the tile before it: a path A, B, C gives A to B, then B
    // to C, one after the other. It stops early when the view goes out of use.
    for (size_t i = 1; i < movingPath.size() && !inUse.IsCancelled(); ++i)
        co_await view->Conveyor(*this, *movingPath[i - 1], *movingPath[i]);
}

void PlayGameView::OnMoveFollower(Tile& tile, Tile& nextTile)
{
    if (const Ptr<TileView> tileView = GetTileView(tile)) tileView->OnMoveFollower(*controller, tile, nextTile);
}

Task<> PlayGameView::OnMovePathfinder(IPathfinderEntity& pathfinder, Tile& fromTile, Tile& toTile, bool)
{
    // The view changes tiles first, so that it is among those which the destination tile then
    // tells of the move.
    RelocateEntityView(pathfinder.GetEntity(), fromTile, toTile);
    const Ptr<TileView> tileView = GetTileView(toTile);
    if (tileView) co_await tileView->OnMovePathfinder(*controller, fromTile);
}

Task<> PlayGameView::OnBeforeMoveClimber(Tile& tile, Tile& nextTile)
{
    const Ptr<TileView> tileView = GetTileView(tile);
    if (tileView) co_await tileView->OnBeforeMoveClimber(*controller, tile, nextTile);
}

void PlayGameView::OnPlayTweens(const std::vector<Tween*>& tweens, std::function<void()> onComplete)
{
    Sequence& together = Sequence::Make();
    // Inserting each tween at 0 makes them start together instead of in a row.
    for (Tween* tween : tweens) together.Insert(0, *tween);
    // An empty callback is not attached, since calling an empty std::function throws.
    if (onComplete) together.OnComplete(std::move(onComplete));
}

Tween& PlayGameView::MoveEntityView(EntityView& entityView, Vector3 position)
{
    // The target is relative to the view's parent, and its z is dropped.
    return MoveLocalTo(entityView.Transform(), Vector2(position), 0.3f);
}

}
