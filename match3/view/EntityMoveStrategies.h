#pragma once

#include "engine/scene/Node.h"
#include "match3/model/Direction.h"
#include "match3/view/IEntityMoveStrategy.h"

namespace Gildrake::View
{

struct EntityMoveUtility
{
    /// Which way a move goes that leaves a tile by this side, or comes in by it. Diagonals have none.
    static Engine::Vector2 GetOutDirection(Direction direction);
    static Engine::Vector2 GetInDirection(Direction direction) { return -GetOutDirection(direction); }

    /// Whether the player can see such a move.
    static bool IsMovingVisible(IPlayGameView& view, Tile& start, Tile& end, DrawMode drawMode);
    static bool IsMovingVisible(IPlayGameView& view, Ptr<Tile> tile, DrawMode drawMode);
};

/// Keeps how an entity's view is moving. Those below say how it gets there.
class BaseEntityMoveStrategy : public IEntityMoveStrategy
{
public:
    void OnCreate(IEntityView& parent, Ptr<Tile> tile) override;
    void OnDestroy() override { SetMovingState(Gildrake::MovingState::DESTROYED); }
    void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override {}
    void BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override {}

    Gildrake::MovingState MovingState() const override { return movingState; }
    Gildrake::MovingReason MovingReason() const override { return movingReason; }
    float Speed() const override { return speed; }
    void SetSpeed(float value) override { speed = value; }
    Engine::Vector2 OutDirection() const override { return outDirection; }
    Ptr<IEntityView> ParentEntityView() const override { return parentEntityView; }
    bool IsMoving() const override;

protected:
    virtual void SetMovingState(Gildrake::MovingState value) { movingState = value; }
    virtual void SetMovingReason(Gildrake::MovingReason value) { movingReason = value; }
    virtual void SetOutDirection(Engine::Vector2 value) { outDirection = value; }
    Engine::Node& Moved() const { return parentEntityView->Transform(); }
    void PutOnTile(); // at its centre, in full size

private:
    Gildrake::MovingState movingState = Gildrake::MovingState::READY;
    Gildrake::MovingReason movingReason = Gildrake::MovingReason::NONE;
    float speed = 0;
    Engine::Vector2 outDirection;
    Weak<IEntityView> parentEntityView;
};

/// Falls ever faster, as long as it does not come to rest in between. Through a portal it shrinks and grows again; where a belt
/// jumps, a second view shows how the piece leaves.
class SpeedEntityMoveStrategy : public BaseEntityMoveStrategy
{
public:
    void OnDestroy() override;
    void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    void BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, Gildrake::MovingReason reason, DrawMode drawMode) override;
    Task<> MoveWithDirection(Engine::Vector2 direction, Gildrake::MovingReason reason) override;
    Task<> Conveyor(IPlayGameView& view, Tile& start, Tile& end) override;

    // in units a second, and a second more
    float EndDropSpeed() const { return endDropSpeed; }
    void SetEndDropSpeed(float value) { endDropSpeed = value; }
    float StartDropSpeed() const { return startDropSpeed; }
    void SetStartDropSpeed(float value) { startDropSpeed = value; }
    float DropAcceleration() const { return dropAcceleration; }
    void SetDropAcceleration(float value) { dropAcceleration = value; }
    float SwapSpeed() const { return swapSpeed; }
    void SetSwapSpeed(float value) { swapSpeed = value; }

protected:
    virtual void DropMove(Engine::Vector2 direction, Engine::Node& node, float seconds);
    virtual void PortalScaleAnimation(IGameController& controller, Engine::Vector3 remainMove, bool portalIn);
    virtual Engine::Vector3 CalculatePortalInEndPosition(IPlayGameView& view, Engine::Vector2 direction);
    virtual bool IsClimb(IPlayGameView& view, const Tile& tile);
    virtual bool IsLinkedTile(const Tile& start, const Tile& end);

    Engine::Vector2 inDirection; // into the end tile, after a jump
    Engine::Vector3 portalInEndPosition; // where a view has vanished in a portal
    Weak<EntityView> portalInView; // leaves the start tile of a belt's jump

private:
    void DestroyPortalInView();

    float endDropSpeed = 1000, startDropSpeed = 500, dropAcceleration = 2000, swapSpeed = 200;
};

/// Each move starts above the tile, at least as high as the views in the tiles below are above theirs.
class InstantEntityMoveStrategy : public SpeedEntityMoveStrategy
{
public:
    void OnDestroy() override;
    void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    void BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, Gildrake::MovingReason reason, DrawMode drawMode) override;

private:
    float GetMaxMagnitude(IPlayGameView& view, const Tile& end) const;
};

/// Its moves end when the view has arrived, begins another move or goes; those that nobody can see end at once.
class WaitEntityMoveStrategy : public SpeedEntityMoveStrategy
{
public:
    void OnDestroy() override;
    void BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, Gildrake::MovingReason reason, DrawMode drawMode) override;
    Task<> MoveWithDirection(Engine::Vector2 direction, Gildrake::MovingReason reason) override;
    Task<> Conveyor(IPlayGameView& view, Tile& start, Tile& end) override;

protected:
    virtual Task<> CreateMyTask() { return waitMoveTask.Wait(); }
    virtual void CompleteMyTask() { waitMoveTask.Set(); } // those who wait go on inside this call

private:
    Engine::Completion<> waitMoveTask{*this};
};

/// Is there at once.
class TeleportEntityMoveStrategy : public BaseEntityMoveStrategy
{
public:
    void OnDestroy() override;
    void BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, Gildrake::MovingReason reason, DrawMode drawMode) override;
    Task<> MoveWithDirection(Engine::Vector2 direction, Gildrake::MovingReason reason) override;
    Task<> Conveyor(IPlayGameView& view, Tile& start, Tile& end) override;

private:
    void Jump();
    Weak<Tile> teleportedTile;
};

class IEntityMoveComponent;

/// One strategy, with components that take part in its moves. They hear of everything before it does.
class CompositeEntityMoveStrategy : public IEntityMoveStrategy
{
public:
    using Components = std::vector<Ref<IEntityMoveComponent>>;
    CompositeEntityMoveStrategy(Ref<IEntityMoveStrategy> strategy, Components components);
    ~CompositeEntityMoveStrategy() override;

    void OnCreate(IEntityView& parent, Ptr<Tile> tile) override;
    void OnDestroy() override;
    void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    void BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, Gildrake::MovingReason reason, DrawMode drawMode) override;
    Task<> MoveWithDirection(Engine::Vector2 direction, Gildrake::MovingReason reason) override;
    Task<> Conveyor(IPlayGameView& view, Tile& start, Tile& end) override;

    Gildrake::MovingState MovingState() const override { return strategy->MovingState(); }
    Gildrake::MovingReason MovingReason() const override { return strategy->MovingReason(); }
    float Speed() const override { return strategy->Speed(); }
    void SetSpeed(float value) override { strategy->SetSpeed(value); }
    Engine::Vector2 OutDirection() const final { return strategy->OutDirection(); }
    Ptr<IEntityView> ParentEntityView() const final { return strategy->ParentEntityView(); }
    bool IsMoving() const final { return strategy->IsMoving(); }

private:
    Components components;
    Ref<IEntityMoveStrategy> strategy;
};

}
