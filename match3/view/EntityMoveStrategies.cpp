/*
 * Brings the views of entities to their tiles, frame by frame. Move, MoveWithDirection and
 * Conveyor set the state, the directions and the speed; BeforeGameUpdate takes the steps and sets
 * FINISHED once the view has passed its goal, the local origin; AfterGameUpdate then makes it
 * READY and puts it exactly there. A move that begins between these two updates keeps the speed
 * reached, so that a fall over several tiles is one movement. Further strategies start from above,
 * let callers wait or skip the way, and the composite passes the calls on to its components and
 * the strategy it wraps.
 */
#include "match3/view/EntityMoveStrategies.h"

#include "match3/model/EditorLogger.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GameState.h"
#include "match3/play/IPlayGameView.h"
#include "match3/view/EntityMoveComponents.h"
#include "match3/view/ViewFactory.h"

using namespace Engine;

namespace Gildrake::View
{

using State = Gildrake::MovingState;
using Reason = Gildrake::MovingReason;

// ---- directions and visibility

Vector2 EntityMoveUtility::GetOutDirection(Direction direction)
{
    switch (direction)
    {
    case Direction::DOWN: return {0, -1};
    case Direction::LEFT: return {-1, 0};
    case Direction::UP: return {0, 1};
    case Direction::RIGHT: return {1, 0};
    default: return {};
    }
}

bool EntityMoveUtility::IsMovingVisible(IPlayGameView& view, Ptr<Tile> tile, DrawMode drawMode)
{
    return tile && view.Controller()->IsInsideCurrentCamera(*tile) && tile->CanShow(drawMode);
}

bool EntityMoveUtility::IsMovingVisible(IPlayGameView& view, Tile& start, Tile& end, DrawMode drawMode)
{
    return IsMovingVisible(view, start, drawMode) || IsMovingVisible(view, end, drawMode) || IsMovingVisible(view, end.Down(), drawMode);
}

namespace
{

/// Whether a view has come past this place on its way. Without a way it is there already.
bool HasPassed(Vector2 place, Vector2 direction)
{
    // The goal is the origin, so a positive product means that it lies behind. On the way down,
    // direction (0, -1), y = 12 gives -12 and is still short of it; y = -3 gives 3 and is past.
    // Exactly on it does not count yet. On a diagonal the first axis to get past decides.
    return direction == Vector2() || place.x * direction.x > 0 || place.y * direction.y > 0;
}

Vector2 TileSize(IGameController& controller) { return {controller.Initializer().TileWidth(), controller.Initializer().TileHeight()}; }

template <class Directions> Vector2 WayOut(const Directions& directions)
{
    // The first direction decides. An empty list gives the zero vector, which makes Move take the
    // ordinary way.
    return directions.empty() ? Vector2() : EntityMoveUtility::GetOutDirection(directions[0]);
}

}

// ---- what all have in common

void BaseEntityMoveStrategy::OnCreate(IEntityView& parent, Ptr<Tile>)
{
    parentEntityView = &parent;
    SetMovingState(State::READY);
}

bool BaseEntityMoveStrategy::IsMoving() const
{
    // FINISHED does not count, so a view that has arrived takes no further step before
    // AfterGameUpdate.
    switch (MovingState())
    {
    case State::PORTAL_IN:
    case State::PORTAL_OUT:
    case State::CONVEYOR_PORTAL:
    case State::MOVING: return true;
    default: return false;
    }
}

void BaseEntityMoveStrategy::PutOnTile()
{
    Moved().SetLocalPosition({});
    Moved().SetScale(1);
}

// ---- ever faster

Task<> SpeedEntityMoveStrategy::Move(IPlayGameView& view, Tile& start, Tile& end, Reason reason, DrawMode)
{
    DestroyPortalInView();
    SetMovingReason(reason);
    // A view that has just arrived is FINISHED, not READY, and falls on at the speed it has
    // reached.
    if (MovingState() == State::READY) SetSpeed(startDropSpeed);
    if (reason == Reason::SWAP) SetSpeed(swapSpeed);

    // A climber goes against the fall: it enters by the exit portal, and its directions come from
    // the rise lists.
    const bool climbs = IsClimb(view, end);
    if (climbs ? start.ExitPortal() : start.EntrancePortal())
    {
        const Vector2 out = climbs ? WayOut(start.RiseDirections()) : WayOut(start.DropDirections());
        const Vector2 in = climbs ? WayOut(end.RiseDirections()) : WayOut(end.DropDirections());
        if (out != Vector2() && in != Vector2())
        {
            SetMovingState(State::PORTAL_IN);
            SetOutDirection(out);
            inDirection = in;
            // One tile on from where the view is now, so it must stand at its start before Move is
            // called.
            portalInEndPosition = CalculatePortalInEndPosition(view, climbs ? in : out);
            return Task<>::Done();
        }
    }

    SetMovingState(State::MOVING);
    SetOutDirection(Vector2(float(end.X() - start.X()), float(end.Y() - start.Y())).Normalized());
    // Diagonal moves have a material of their own; BeforeGameUpdate sets MaskSprite3 again on
    // arrival.
    if (start.X() != end.X() && start.Y() != end.Y()) ParentEntityView()->ResetRenderers(SortingLayer::Game, "MaskSprite2");
    return Task<>::Done();
}

Task<> SpeedEntityMoveStrategy::MoveWithDirection(Vector2 direction, Reason reason)
{
    DestroyPortalInView();
    if (MovingState() == State::READY) SetSpeed(startDropSpeed);
    if (reason == Reason::SWAP) SetSpeed(swapSpeed);
    SetMovingState(State::MOVING);
    // The way still ends at the local origin, so the view has to stand short of it, seen in this
    // direction. One that is already there finishes with its first step.
    SetOutDirection(direction);
    SetMovingReason(reason);
    return Task<>::Done();
}

Task<> SpeedEntityMoveStrategy::Conveyor(IPlayGameView& view, Tile& start, Tile& end)
{
    DestroyPortalInView();
    SetMovingReason(Reason::CONVEYOR);
    SetSpeed(0);
    SetOutDirection(EntityMoveUtility::GetOutDirection(Ptr(start.Conveyor())->Output()));
    inDirection = EntityMoveUtility::GetInDirection(Ptr(end.Conveyor())->Input());
    if (IsLinkedTile(start, end))
    {
        SetMovingState(State::MOVING);
        return Task<>::Done();
    }

    SetMovingState(State::CONVEYOR_PORTAL);
    // The piece is seen twice while it jumps: this second view leaves the start tile as the real
    // one comes in at the end tile. It has to take over the position before the real view is moved
    // away below.
    portalInView = ViewFactory::CreateEntityView(view.Controller(), nullptr, *ParentEntityView()->GetEntity());
    if (portalInView)
    {
        portalInView->Transform().SetParent(Moved().Parent(), false);
        portalInView->Transform().SetLocalPosition(Moved().LocalPosition());
    }
    // One tile outside the input side. With input LEFT, inDirection is (1, 0), and a tile 70 wide
    // gives x = -70, from where the view goes right to the origin.
    const Vector2 entry = -(inDirection * TileSize(*view.Controller()));
    Moved().SetLocalPosition({entry.x, entry.y, Moved().LocalPosition().z});
    return Task<>::Done();
}

void SpeedEntityMoveStrategy::BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView&)
{
    if (!IsMoving()) return;
    const float seconds = playGameView.Controller()->GetClock().Delta;
    // A swap keeps its speed, other moves gain speed up to the limit. With the defaults and frames
    // of 0.05 seconds, 500 becomes 600, then 700, and stays at 1000 from the fifth frame on.
    if (MovingReason() != Reason::SWAP) SetSpeed(std::min(endDropSpeed, Speed() + seconds * dropAcceleration));

    Node& node = Moved();
    switch (MovingState())
    {
    case State::MOVING:
        DropMove(OutDirection(), node, seconds);
        if (!HasPassed(node.LocalPosition(), OutDirection())) break;
        ParentEntityView()->ResetRenderers(SortingLayer::Game, "MaskSprite3");
        SetMovingState(State::FINISHED);
        break;
    case State::PORTAL_IN:
    {
        DropMove(OutDirection(), node, seconds);
        const Vector3 remain = node.LocalPosition() - portalInEndPosition;
        PortalScaleAnimation(controller, remain, true);
        if (!HasPassed(remain, OutDirection())) break;
        SetMovingState(State::PORTAL_OUT);
        // The second half starts half a tile before the centre, on the side it comes in by. Size 0
        // lasts until the next step; from there PortalScaleAnimation goes from about 0.5 up to 1.
        const Vector2 exit = -(inDirection * TileSize(controller) * 0.5f);
        node.SetLocalPosition({exit.x, exit.y, node.LocalPosition().z});
        node.SetScale(0);
        break;
    }
    case State::PORTAL_OUT:
        DropMove(inDirection, node, seconds);
        PortalScaleAnimation(controller, node.LocalPosition(), false);
        if (!HasPassed(node.LocalPosition(), inDirection)) break;
        node.SetScale(1);
        SetMovingState(State::FINISHED);
        break;
    case State::CONVEYOR_PORTAL:
        DropMove(inDirection, node, seconds);
        // Both views go at the same speed. The leaving one has no goal and is removed when the
        // other arrives.
        if (portalInView) DropMove(OutDirection(), portalInView->Transform(), seconds);
        if (!HasPassed(node.LocalPosition(), inDirection)) break;
        DestroyPortalInView();
        SetMovingState(State::FINISHED);
        break;
    default: break;
    }
}

void SpeedEntityMoveStrategy::AfterGameUpdate(IGameController&, IPlayGameView&, ITileView&)
{
    // A move begun since BeforeGameUpdate has changed the state already, and must not be reset
    // here.
    if (MovingState() != State::FINISHED) return;
    SetMovingState(State::READY);
    SetSpeed(startDropSpeed);
    SetOutDirection({});
    inDirection = {};
    PutOnTile();
    SetMovingReason(Reason::NONE);
}

void SpeedEntityMoveStrategy::OnDestroy()
{
    BaseEntityMoveStrategy::OnDestroy();
    DestroyPortalInView();
}

void SpeedEntityMoveStrategy::DestroyPortalInView()
{
    // Emptied before DestroySelf runs, so that a call which leads back here finds nothing to
    // destroy again.
    const Ptr<EntityView> leaving = std::exchange(portalInView, nullptr);
    if (!leaving) return;
    if (EditorLogger::EnableLog()) EditorLogger::Log("portalInView.DestroySelf");
    leaving->DestroySelf();
}

void SpeedEntityMoveStrategy::DropMove(Vector2 direction, Node& node, float seconds)
{
    node.SetLocalPosition(node.LocalPosition() + Vector3(direction * (Speed() * seconds)));
}

void SpeedEntityMoveStrategy::PortalScaleAnimation(IGameController& controller, Vector3 remainMove, bool portalIn)
{
    const Vector2 size = TileSize(controller);
    // Measured in tiles, so width and height may differ. With a quarter of a tile left, the scale
    // is 0.25 on the way into the portal and 0.75 on the way out.
    const float tilesLeft = Vector2(remainMove.x / size.x, remainMove.y / size.y).Length();
    Moved().SetScale(std::min(portalIn ? tilesLeft : 1 - tilesLeft, 1.f));
}

Vector3 SpeedEntityMoveStrategy::CalculatePortalInEndPosition(IPlayGameView& view, Vector2 direction)
{
    return Vector2(Moved().LocalPosition()) + direction * TileSize(*view.Controller());
}

bool SpeedEntityMoveStrategy::IsClimb(IPlayGameView& view, const Tile& tile)
{
    // Move asks about the end tile, so the climber must be entered there before its view sets off.
    return view.Controller()->GetCurrentStateIndex() == GameStateIndex::AFTER_PLAY && tile.HasEntity(EntityIndex::CLIMBER_PIECE);
}

bool SpeedEntityMoveStrategy::IsLinkedTile(const Tile& start, const Tile& end)
{
    // Both sides hold whole numbers, so an exact comparison works. From (3, 4) to (4, 4) with
    // output RIGHT is linked; a diagonal or a tile further on is not.
    return Vector2(float(end.X() - start.X()), float(end.Y() - start.Y())) == OutDirection();
}

// ---- from above

Task<> InstantEntityMoveStrategy::Move(IPlayGameView& view, Tile& start, Tile& end, Reason reason, DrawMode drawMode)
{
    Moved().SetLocalPosition({0, GetMaxMagnitude(view, end), 0});
    ParentEntityView()->GetEntity()->SetIsMoving(true);
    return SpeedEntityMoveStrategy::Move(view, start, end, reason, drawMode);
}

float InstantEntityMoveStrategy::GetMaxMagnitude(IPlayGameView& view, const Tile& end) const
{
    // Its own distance is the least it starts from. If this view is 0 from its centre and those
    // below are 60 and 130 from theirs, it starts at 130 and keeps clear of them.
    float highest = Moved().LocalPosition().Length();
    for (Tile* below : end.DropDirectionTiles())
        if (const Ptr<ITileView> tileView = view.GetITileView(*below))
            for (const Weak<EntityView>& other : tileView->EntityViews())
                if (other) highest = std::max(highest, other->Transform().LocalPosition().Length());
    return highest;
}

void InstantEntityMoveStrategy::BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView)
{
    SpeedEntityMoveStrategy::BeforeGameUpdate(controller, playGameView, tileView);
    if (IsMoving()) tileView.GetTile()->SetChecked(true);
}

void InstantEntityMoveStrategy::AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView)
{
    // Has to come before the base call, which turns FINISHED into READY.
    if (MovingState() == State::FINISHED) ParentEntityView()->GetEntity()->SetIsMoving(false);
    SpeedEntityMoveStrategy::AfterGameUpdate(controller, playGameView, tileView);
}

/// The board must not take a piece for moving whose view has gone.
void InstantEntityMoveStrategy::OnDestroy()
{
    const Ptr<IEntityView> parent = ParentEntityView();
    // IsMoving has to be asked before the base call, which sets DESTROYED and so makes it false.
    if (const Ptr<Entity> entity = parent ? parent->GetEntity() : nullptr; entity && IsMoving()) entity->SetIsMoving(false);
    SpeedEntityMoveStrategy::OnDestroy();
}

// ---- awaited

Task<> WaitEntityMoveStrategy::Move(IPlayGameView& view, Tile& start, Tile& end, Reason reason, DrawMode drawMode)
{
    CompleteMyTask();
    if (!EntityMoveUtility::IsMovingVisible(view, start, end, drawMode))
    {
        SetMovingState(State::FINISHED);
        PutOnTile();
        return Task<>::Done();
    }
    // The base has set everything up when it returns, and its own task is done already; the caller
    // waits for the arrival through CreateMyTask instead.
    SpeedEntityMoveStrategy::Move(view, start, end, reason, drawMode).Start();
    return CreateMyTask();
}

Task<> WaitEntityMoveStrategy::MoveWithDirection(Vector2 direction, Reason reason)
{
    CompleteMyTask();
    SpeedEntityMoveStrategy::MoveWithDirection(direction, reason).Start();
    return CreateMyTask();
}

Task<> WaitEntityMoveStrategy::Conveyor(IPlayGameView& view, Tile& start, Tile& end)
{
    CompleteMyTask();
    SpeedEntityMoveStrategy::Conveyor(view, start, end).Start();
    return CreateMyTask();
}

void WaitEntityMoveStrategy::BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView)
{
    SpeedEntityMoveStrategy::BeforeGameUpdate(controller, playGameView, tileView);
    // Comes last, since those who wait may begin the next move or destroy the view inside it.
    if (MovingState() == State::FINISHED) CompleteMyTask();
}

void WaitEntityMoveStrategy::OnDestroy()
{
    SpeedEntityMoveStrategy::OnDestroy();
    // After the base call, so that those who go on find the state DESTROYED and the second view
    // gone.
    CompleteMyTask();
}

// ---- at once

void TeleportEntityMoveStrategy::Jump()
{
    SetOutDirection({});
    PutOnTile();
    SetMovingReason(Reason::NONE);
}

Task<> TeleportEntityMoveStrategy::Move(IPlayGameView&, Tile&, Tile& end, Reason, DrawMode)
{
    Jump();
    // Kept for the next BeforeGameUpdate, which marks it once. If two moves come before that
    // update, the later tile is marked.
    teleportedTile = &end;
    return Task<>::Done();
}

Task<> TeleportEntityMoveStrategy::MoveWithDirection(Vector2, Reason)
{
    Jump();
    return Task<>::Done();
}

Task<> TeleportEntityMoveStrategy::Conveyor(IPlayGameView& view, Tile& start, Tile& end)
{
    return Move(view, start, end, Reason::CONVEYOR, DrawMode::GAME);
}

void TeleportEntityMoveStrategy::BeforeGameUpdate(IGameController&, IPlayGameView&, ITileView&)
{
    if (const Ptr<Tile> tile = std::exchange(teleportedTile, nullptr)) tile->SetChecked(true);
}

void TeleportEntityMoveStrategy::OnDestroy()
{
    BaseEntityMoveStrategy::OnDestroy();
    teleportedTile = nullptr;
}

// ---- with components

CompositeEntityMoveStrategy::CompositeEntityMoveStrategy(Ref<IEntityMoveStrategy> strategy, Components components)
    : components(std::move(components)), strategy(std::move(strategy))
{}
// Defaulted here and not in the header, where IEntityMoveComponent is just declared and its Refs
// could not be released.
CompositeEntityMoveStrategy::~CompositeEntityMoveStrategy() = default;

void CompositeEntityMoveStrategy::OnCreate(IEntityView& parent, Ptr<Tile> tile)
{
    for (const Ref<IEntityMoveComponent>& component : components) component->OnCreate(parent, tile);
    strategy->OnCreate(parent, tile);
}

void CompositeEntityMoveStrategy::OnDestroy()
{
    for (const Ref<IEntityMoveComponent>& component : components) component->OnDestroy();
    strategy->OnDestroy();
}

void CompositeEntityMoveStrategy::AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView)
{
    // Components come first: a SpeedEntityMoveStrategy makes FINISHED into READY in its own call,
    // after which they could not see that a move has ended.
    for (const Ref<IEntityMoveComponent>& component : components) component->AfterGameUpdate(controller, playGameView, tileView);
    strategy->AfterGameUpdate(controller, playGameView, tileView);
}

void CompositeEntityMoveStrategy::BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView)
{
    for (const Ref<IEntityMoveComponent>& component : components) component->OnWillBeforeGameUpdate(controller, playGameView, tileView);
    strategy->BeforeGameUpdate(controller, playGameView, tileView);
    // If a WaitEntityMoveStrategy has arrived in the call above, its waiters have gone on, so
    // components may have heard of the next Move or of OnDestroy by now.
    for (const Ref<IEntityMoveComponent>& component : components) component->OnDidBeforeGameUpdate(controller, playGameView, tileView);
}

Task<> CompositeEntityMoveStrategy::Move(IPlayGameView& view, Tile& start, Tile& end, Reason reason, DrawMode drawMode)
{
    for (const Ref<IEntityMoveComponent>& component : components) component->Move(view, start, end, reason, drawMode);
    return strategy->Move(view, start, end, reason, drawMode);
}

Task<> CompositeEntityMoveStrategy::MoveWithDirection(Vector2 direction, Reason reason)
{
    for (const Ref<IEntityMoveComponent>& component : components) component->MoveWithDirection(direction, reason);
    return strategy->MoveWithDirection(direction, reason);
}

Task<> CompositeEntityMoveStrategy::Conveyor(IPlayGameView& view, Tile& start, Tile& end)
{
    for (const Ref<IEntityMoveComponent>& component : components) component->Conveyor(view, start, end);
    return strategy->Conveyor(view, start, end);
}

}
