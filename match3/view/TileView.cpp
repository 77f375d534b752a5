/*
 * Keeps the views of the entities on one tile and passes the board's events on to them. Shown
 * views and hidden ones stand in two lists of weak references, so a view may die without being
 * unlisted and is skipped from then on. To move an entity, its view is taken off one tile's list
 * and put on another's, and the receiving tile then animates it. OnCreate must come first, as it
 * sets the tile that most of the rest reads; DestroySelf gives the views and the node back to the
 * pool.
 */
#include "match3/view/TileView.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layers.h"
#include "foundation/logging/Debugger.h"
#include "match3/gimmicks/Conveyors.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/view/PlayGameView.h"
#include "match3/view/TileDebugView.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Gildrake::View
{

using Q7NModule::VQPool::Pool;

REGISTER(TileView)

namespace
{

using EntityViewList = TileView::EntityViewList;

Ptr<EntityView> Find(const EntityViewList& views, const Entity& entity)
{
    for (const Weak<EntityView>& view : views)
        if (view && view->Shows(entity)) return view;
    return nullptr;
}

// Removes the first entry for this very view and tells whether there was one. Callers use the
// answer to decide whether the view is still theirs to destroy.
bool Erase(EntityViewList& views, const EntityView& view)
{
    const auto found = std::ranges::find_if(views, [&](const Weak<EntityView>& one) { return one.IfAlive() == &view; });
    if (found == views.end()) return false;
    views.erase(found);
    return true;
}

// Walks the list itself, so the call must not add to it or remove from it; callers whose call does
// so pass a copy.
template <class Call> void ForEach(const EntityViewList& views, Call&& call)
{
    for (const Weak<EntityView>& view : views)
        if (view) call(*view);
}

/// Begins an operation on each view, and ends with the last of them.
template <class Call> Task<> AwaitEach(const EntityViewList& views, Call&& call)
{
    std::vector<Task<>> tasks;
    // The call is used only before this function returns, so callers may pass a lambda and a list
    // that are local to them, even though the tasks run on afterwards.
    ForEach(views, [&](EntityView& view) { Guard([&] { tasks.push_back(call(view)); }); });
    return All(std::move(tasks));
}

bool Answers(const EntityView& view, bool (Entity::*question)() const)
{
    const Ptr<Entity> entity = view.GetEntity();
    // A view without an entity answers no to every question, so it is never picked to move or
    // hide.
    return entity && ((*entity).*question)();
}
bool CanMove(const EntityView& view) { return Answers(view, &Entity::CanMove); }
bool CanMoveOnConveyor(const EntityView& view) { return Answers(view, &Entity::CanMoveOnConveyor); }
bool CanBeHidden(const EntityView& view) { return Answers(view, &Entity::CanBeHidden); }

template <class Wanted> const EntityViewList& Select(const EntityViewList& views, EntityViewList& selected, Wanted&& isWanted)
{
    // The target is emptied before the source is read, so the two must be different lists.
    selected.clear();
    for (const Weak<EntityView>& view : views)
        if (view && isWanted(*view)) selected.push_back(view);
    return selected;
}

void WarnNotFound(std::string_view operation, const Entity& entity)
{
    if (EditorLogger::EnableLogWarning()) EditorLogger::LogWarning(fmt::format("{}: NOT FOUND: {}", operation, entity));
}

}

bool TileView::CanShow(DrawMode mode) const { return tile->CanShow(mode); }

// ---- its life

void TileView::OnCreate(IGameController& controller, Tile& shown, Vector3 position, DrawMode mode)
{
    tile = &shown;
    GetNode().SetLocalPosition(position);
    if (!debugView) CreateDebugView(mode);
    // This leads back to EnableCollider, possibly before the collider below has been added;
    // EnableCollider does nothing while there is none.
    if (debugView) debugView->Initialize(shown, *this, mode);

    if (mode == DrawMode::GAME) background->SetMaterial("MaskSprite3");
    if (mode == DrawMode::EDITOR)
    {
        GetNode().SetLayer(Layers::Number("TileView"));
        AddColliderIfNull({controller.Initializer().TileWidth(), controller.Initializer().TileHeight()});
        background->SetMaterial("MaskSprite1");
    }
    // Comes after the overlay is set up, because it also refreshes the overlay's arrows.
    OnUpdateTile(shown, mode);
}

void TileView::OnUpdateTile(Tile& shown, DrawMode mode)
{
    // Outside the game the background stays on even for tiles that cannot be shown, so that its
    // colour can tell them apart.
    background->GetNode().SetActive(mode != DrawMode::GAME || shown.CanShow(mode));
    // A visible tile is grey if it holds the default creator and black otherwise. An invisible one
    // is green if pieces pass through it and red if they do not.
    if (shown.Visible()) background->SetColor(shown.HasEntity(EntityIndex::DEFAULT_CREATOR) ? Color(0.5f, 0.5f, 0.5f) : Color(0, 0, 0));
    else background->SetColor(shown.CanPassThroughPiece() ? Color(0, 1, 0) : Color(1, 0, 0));
    if (debugView) debugView->ActivateDropDirectionArrows(shown.GravityDirections(), mode == DrawMode::EDITOR);
    tile = &shown;
}

void TileView::DestroySelf()
{
    EntityViewList listed = std::exchange(entityViews, {}); // first: whoever waits for one of the views finds the tile empty
    std::ranges::move(std::exchange(hideEntityViews, {}), std::back_inserter(listed));
    ForEach(listed, [](EntityView& view) // also those that hang below an animation. One that covers several tiles may have gone already
    {
        // A view over several tiles is listed on each, so another tile may have returned it to the
        // pool before this one gets there.
        if (Pool::IsOccupied(view.GetNode())) Guard([&] { view.DestroySelf(); });
    });
    // Catches views that still hang below this tile but stand in neither list.
    EntityView::DestroyAllBelow(*displayParent);
    DestroyDebugView();
    // Tweens are stopped before the node goes to the pool; one left running would go on moving it
    // in its next use.
    Tweens::KillBelow(GetNode());
    Pool::AbandonImmediate(GetNode());
}

void TileView::CreateDebugView(DrawMode mode)
{
    if (mode != DrawMode::EDITOR) return;
    const Ptr<TileDebugView> overlay = Pool::GetItem<TileDebugView>("TileDebugView", displayParent);
    // An item from the pool may still carry the scale and position of its last use.
    overlay->GetNode().SetScale(1);
    overlay->GetNode().SetLocalPosition({});
    debugView = overlay;
}

void TileView::DestroyDebugView()
{
    if (debugView) Pool::AbandonImmediate(debugView->GetSceneObject());
    debugView = nullptr;
}

void TileView::AddColliderIfNull(Vector2 size)
{
    // The collider is made once and then kept, so a size passed on a later call has no effect.
    if (boxCollider2D) return;
    boxCollider2D = &GetNode().Add<Collider>();
    boxCollider2D->SetBox({}, size);
}

void TileView::EnableCollider(bool enable)
{
    if (boxCollider2D) boxCollider2D->SetEnabled(enable);
}

void TileView::ShowCoordinateText(bool isOn, int x, int y)
{
    if (!coordinateText) return;
    coordinateText->GetNode().SetActive(isOn);
    if (isOn) coordinateText->SetText(fmt::format("({},{})", x, y));
}

bool TileView::IsCoordinateTextOn() const { return coordinateText && coordinateText->GetNode().IsActiveSelf(); }

// ---- the views of its entities

Ptr<EntityView> TileView::GetEntityView(const Entity& entity) const
{
    const Ptr<EntityView> seen = Find(entityViews, entity);
    // Hidden views are found too, so an entity can be updated or destroyed while it is out of
    // sight.
    return seen ? seen : Find(hideEntityViews, entity);
}

Ptr<EntityView> TileView::GetEntityView(Layer layer) const
{
    // Looks at shown views only and gives the first on that layer, so the order of the list
    // decides between several.
    for (const Weak<EntityView>& view : entityViews)
        if (const Ptr<Entity> entity = view ? view->GetEntity() : nullptr; entity && entity->GetLayer() == layer) return view;
    return nullptr;
}

EntityViewList TileView::GetEntityViews(const std::vector<Ref<Entity>>& entities) const
{
    EntityViewList found;
    // The result follows the order of the tile's list, not that of the entities asked for.
    Select(entityViews, found, [&](const EntityView& view)
    { return std::ranges::any_of(entities, [&](const Ref<Entity>& entity) { return view.Shows(*entity); }); });
    return found;
}

void TileView::AddEntityView(EntityView& entityView, bool worldPositionStays)
{
    entityView.Transform().SetParent(displayParent, worldPositionStays);
    // There is no look for an earlier entry: a view added twice is listed twice.
    entityViews.emplace_back(&entityView);
}

void TileView::AddEntityViews(const EntityViewList& addedEntities)
{
    ForEach(addedEntities, [&](EntityView& view) { AddEntityView(view, true); });
}

// Touches only the shown list and leaves the view alive, which is what a move to another tile
// needs. RemoveFromList searches the hidden list as well.
void TileView::RemoveEntityView(const EntityView& entityView) { Erase(entityViews, entityView); }
void TileView::RemoveEntityView(const Entity& entity)
{
    if (const Ptr<EntityView> view = GetEntityView(entity)) RemoveEntityView(*view);
}
void TileView::RemoveEntityViews(const EntityViewList& removed)
{
    // The argument must not be entityViews itself, as entries are erased from that during the
    // walk.
    ForEach(removed, [&](EntityView& view) { RemoveEntityView(view); });
}
bool TileView::RemoveFromList(const EntityView& entityView) { return Erase(entityViews, entityView) || Erase(hideEntityViews, entityView); }

bool TileView::RemoveFromList(const Entity& entity)
{
    const Ptr<EntityView> view = GetEntityView(entity);
    return view && RemoveFromList(*view);
}

void TileView::DestroyEntityView(EntityView& entityView)
{
    // Only a view that was still listed is destroyed, so a second call for the same one does
    // nothing.
    if (RemoveFromList(entityView)) entityView.DestroySelf();
}

void TileView::DestroyEntityView(const Entity& entity)
{
    if (const Ptr<EntityView> view = GetEntityView(entity)) DestroyEntityView(*view);
    else WarnNotFound("DestroyEntityView", entity);
}

void TileView::DestroyAllEntityViews()
{
    // Works on a copy because each call erases from entityViews. Hidden views are left alone.
    ForEach(EntityViewList(entityViews), [&](EntityView& view) { DestroyEntityView(view); });
}

Task<> TileView::DestroyEntityViewAsync(Entity& entity, IGameView& view, bool ignoreEffect)
{
    const Ptr<EntityView> found = GetEntityView(entity);
    if (!found)
    {
        WarnNotFound("DestroyEntityView", entity);
        co_return;
    }
    // The neighbours are told while the leaving view is still listed; it is not told of its own
    // end.
    ForEach(entityViews, [&](EntityView& other)
    {
        if (&other != found.Get()) other.OnDestroyOtherEntity(*tile, entity);
    });
    // One of the neighbours may have removed the view in its reaction, and then there is nothing
    // left to play.
    if (!RemoveFromList(*found)) co_return;
    // The view is off the tile's lists from here on, so the tile no longer finds it while its end
    // is still being animated.
    const PassingView leaving(found);
    co_await leaving->OnDestroyEntity(view, ignoreEffect);
}

// The result is a reference to forCallers, which the two getters below and DetachEntityViews fill
// as well. The next call of any of them on this tile overwrites it, so copy it to keep it.
const EntityViewList& TileView::GetCanMoveEntityView() { return Select(entityViews, forCallers, CanMove); }
const EntityViewList& TileView::GetLeavingEntityViews()
{
    // CanMove is asked first since it is false for a view without an entity, which the second test
    // dereferences.
    return Select(entityViews, forCallers, [this](const EntityView& view) { return CanMove(view) && !tile->HasEntity(*view.GetEntity()); });
}
const EntityViewList& TileView::GetCanMoveOnConveyorEntityView() { return Select(entityViews, forCallers, CanMoveOnConveyor); }

const EntityViewList& TileView::DetachEntityViews(const std::vector<Ref<Entity>>& entities)
{
    forCallers.clear();
    // The result follows the order of the entities given, and those without a view are left out.
    for (const Ref<Entity>& entity : entities)
        if (const Ptr<EntityView> view = GetEntityView(*entity))
        {
            forCallers.emplace_back(view);
            RemoveEntityView(*view);
        }
    return forCallers;
}

// Gives a view to each entity that the model has put on this tile but that has none in the shown
// list, and places it where the start tile is, so that the following move brings it in.
void TileView::CreateEntityViewsForNotExisting(DrawMode mode, TileView& startView, PlayGameView& view)
{
    for (const Ref<Entity>& entity : tile->Entities().Snapshot())
    {
        if (Find(entityViews, *entity)) continue;
        Q7NPlatform::Diagnostics::Debugger::Verbose("CreateEntityViewsForNotExisting: CreateEntityView: {0} for {1}", *entity, *tile);
        const Ptr<EntityView> created = ViewFactory::CreateEntityView(view.Controller(), tile, *entity, mode);
        AddEntityView(*created, false);
        // Set after the view has been given its parent, because the position is relative to that
        // parent.
        created->Transform().SetLocalPosition(GetLocalPosition(view, *startView.GetTile(), *tile, 0));
    }
}

Vector3 TileView::GetLocalPosition(PlayGameView& view, Tile& startTile, Tile& endTile, int order) const
{
    // The offset from the end tile back to the start, lengthened by the order. With positions
    // (2,3) and (2,2) the offset is (0,1): order 0 places the view one step away, order 2 three
    // steps, so that later ones queue behind.
    return (view.GetTilePosition(startTile) - view.GetTilePosition(endTile)) * float(order + 1);
}

// ---- what the board tells them

void TileView::UpdateEntityView(Entity& entity, Layer visibleMaxLayer)
{
    if (const Ptr<EntityView> view = GetEntityView(entity)) view->OnUpdateEntity(*tile, entity, visibleMaxLayer);
}

void TileView::UpdateAllEntities(DrawMode, Layer visibleMaxLayer)
{
    for (const Ref<Entity>& entity : tile->Entities().Snapshot()) GetEntityView(*entity)->OnUpdateEntity(*tile, *entity, visibleMaxLayer);
}

void TileView::OnRecoverEntity(IPlayGameController& controller, Entity& entity)
{
    // A dynamic_cast of null gives null, so an entity without a view is passed over just like a
    // view that does not recover.
    if (auto* recovering = dynamic_cast<IRecover*>(GetEntityView(entity).Get())) recovering->OnRecoverPlay(controller);
}

void TileView::BeforeGameUpdate(IGameController& controller, PlayGameView& playGameView)
{
    inUpdate = entityViews; // views come and go while others are moved
    ForEach(inUpdate, [&](EntityView& view)
    {
        const Ptr<Entity> entity = view.GetEntity();
        const IRect* rect = entity ? entity->As<IRect>() : nullptr;
        // A view over several tiles is listed on each but updated only from its root tile: one of
        // 2 by 2 gets this call once, not four times.
        if (!rect || rect->IsRootTile(*tile)) view.BeforeGameUpdate(controller, playGameView, *this);
    });
    // A second pass, begun only when the first has reached all views here. It has no test for the
    // root tile, so a large view gets it from each tile that lists it.
    ForEach(inUpdate, [&](EntityView& view) { view.BeforeGameUpdateLate(controller, playGameView, *this); });
}

void TileView::AfterGameUpdate(IGameController& controller, PlayGameView& playGameView)
{
    ForEach(entityViews, [&](EntityView& view) { view.AfterGameUpdate(controller, playGameView, *this); });
}

Task<> TileView::OnHitEntity(PlayGameView& view, Tile& hitTile, Entity& entity, HitType hitType)
{
    if (const Ptr<EntityView> entityView = GetEntityView(entity))
    {
        // A later hit may take the view away in the middle of this one's animation, which then never ends.
        const Cancellation::Token inUse = entityView->WhileInUse();
        // A hit that is finished at once is returned as it is. Only one still running is tied to
        // the token, so that the caller's wait also ends if the view goes out of use.
        const Task<> shown = entityView->OnHit(view, hitTile, entity, hitType);
        return shown.IsDone() ? shown : OrCancelled(shown, inUse);
    }
    if (EditorLogger::EnableLogWarning()) EditorLogger::LogWarning(fmt::format("OnHitEntity: Entity Not Found: {}, {}", entity, hitTile));
    return Task<>::Done();
}

void TileView::OnMatch(PlayGameView& playGameView, Tile& start, Tile& end)
{
    ForEach(entityViews, [&](EntityView& view)
    {
        // A match concerns only the views that can move, whereas a failed one is told to all.
        if (CanMove(view)) view.OnMatch(playGameView, start, end);
    });
}

void TileView::OnMatchFailed(PlayGameView& playGameView, Tile& failed)
{
    ForEach(entityViews, [&](EntityView& view) { view.OnMatchFailed(playGameView, failed); });
}

void TileView::OnMakeOtherEntity(Tile& made, Entity& entity)
{
    ForEach(entityViews, [&](EntityView& view) { view.OnMakeOtherEntity(made, entity); });
}

void TileView::OnMoveFollower(IPlayGameController& controller, Tile& from, Tile& nextTile)
{
    ForEach(entityViews, [&](EntityView& view) { view.OnMoveFollower(controller, from, nextTile); });
}

Task<> TileView::OnMovePathfinder(IPlayGameController& controller, Tile& fromTile)
{
    // The views are started together, and the task ends with the slowest.
    return AwaitEach(entityViews, [&](EntityView& view) { return view.OnMovePathfinder(controller, fromTile, *tile); });
}

Task<> TileView::OnBeforeMoveClimber(IPlayGameController& controller, Tile& from, Tile& nextTile)
{
    return AwaitEach(entityViews, [&](EntityView& view) { return view.OnBeforeMoveClimber(controller, from, nextTile); });
}

void TileView::OnStartMoveCamera()
{
    ForEach(entityViews, [](EntityView& view) { view.OnStartMoveCamera(); });
}
void TileView::OnEndMoveCamera()
{
    ForEach(entityViews, [](EntityView& view) { view.OnEndMoveCamera(); });
}

// ---- all that can move, together

Task<> TileView::MoveAsync(PlayGameView& view, Tile& start, Tile& end, MovingReason movingReason)
{
    // A list of its own instead of forCallers, which a view's move could cause to be refilled
    // during the walk.
    EntityViewList moved;
    Select(entityViews, moved, CanMove);
    return AwaitEach(moved, [&](EntityView& one) { return one.Move(view, start, end, movingReason); });
}

Task<> TileView::MoveAsyncOnly(Entity& entity, PlayGameView& view, Tile& start, Tile& end, MovingReason movingReason)
{
    const Ptr<EntityView> moved = Find(entityViews, entity);
    // An entity without a shown view counts as moved already, so the caller does not wait.
    return moved ? moved->Move(view, start, end, movingReason) : Task<>::Done();
}

void TileView::Conveyor(PlayGameView& view, Tile& start, Tile& end, std::vector<Task<>>& tasks)
{
    // Walks a copy, so the tile's list may change while the views respond.
    ForEach(EntityViewList(entityViews), [&](EntityView& one)
    {
        // The tasks go into the caller's list rather than being awaited here, so that all tiles of
        // all belts can be awaited as one.
        if (CanMoveOnConveyor(one)) tasks.push_back(one.Conveyor(view, start, end));
        else if (const Ptr<Entity> belt = one.GetEntity(); belt && belt->As<NormalConveyor>()) one.OnUpdateEntity(*tile, *belt, Layer::END);
    });
}

Task<> TileView::Shrink(std::function<void(Tile&)> onTileComplete)
{
    EntityViewList shrunk;
    Select(entityViews, shrunk, CanMove);
    co_await AwaitEach(shrunk, [](EntityView& view) { return view.Shrink(); });
    // The callback has to follow the last view's shrinking, and the tile is tested only then
    // because the wait lies in between.
    if (onTileComplete && tile) onTileComplete(*tile);
}

Task<> TileView::Enlarge()
{
    EntityViewList enlarged;
    Select(entityViews, enlarged, CanMove);
    return AwaitEach(enlarged, [](EntityView& view) { return view.Enlarge(); });
}

Task<> TileView::HideEntityViews(HideReason reason)
{
    EntityViewList hidden;
    // Gathered first, since taking views off the tile changes the list being searched.
    Select(entityViews, hidden, CanBeHidden);
    RemoveEntityViews(hidden);
    // The views stand in the hidden list before OnHide is called, so whatever it looks up on this
    // tile finds them there.
    hideEntityViews.insert(hideEntityViews.end(), hidden.begin(), hidden.end());
    return AwaitEach(hidden, [&](EntityView& view) { return view.OnHide(*this, reason); });
}

Task<> TileView::RestoreHideEntityViews(HideReason reason)
{
    const EntityViewList restored = std::exchange(hideEntityViews, {});
    // Restored views go to the end: from a, b, c with b hidden, the list is a, c and then a, c, b.
    // This can change which view GetEntityView finds first on a layer.
    entityViews.insert(entityViews.end(), restored.begin(), restored.end());
    return AwaitEach(restored, [&](EntityView& view) { return view.OnRestore(*this, reason); });
}

}
