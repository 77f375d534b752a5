#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// What the pathfinder step moves towards a goal.
class IPathfinderEntity
{
public:
    /// While it is being moved.
    virtual bool CanMovePathfinder() const = 0;
    virtual void SetCanMovePathfinder(bool value) = 0;
    virtual Entity& GetEntity() = 0;
    virtual void OnArrivedGoal(IPlayGameController& controller, Tile& goalTile) = 0;

protected:
    ~IPathfinderEntity() = default;
};

/// Walks from guide to guide, and leaves the board at a goal.
class RectPathfinder : public EntityWithRect<RectParameter>, public IPathfinderEntity
{
    ENTITY(RectPathfinder)

public:
    explicit RectPathfinder(int width = 1, int height = 1) : EntityWithRect(EntityIndex::PATHFINDER, Layer::PIECE)
    {
        parameter.width = width;
        parameter.height = height;
    }

    bool CanMovePathfinder() const override { return canMovePathfinder; }
    void SetCanMovePathfinder(bool value) override { canMovePathfinder = value; }
    Entity& GetEntity() override { return *this; }
    void OnArrivedGoal(IPlayGameController& controller, Tile& goalTile) override { goalTile.DestroyEntity(*this, HitType::ARRIVED); }

    bool CanMove() const override { return canMovePathfinder; }
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool CanPlacePiece() const override { return false; }

    /// The tiles on which it starts are part of the lane.
    void InitializeAfterCreateEntity(IGameController& controller, Tile& tile) override;

private:
    bool canMovePathfinder = false;
};

/// Bars the lane, and leaves a guide when it breaks.
class PathfinderBlocker : public Blocker<DurabilityParameter>
{
    ENTITY(PathfinderBlocker)

public:
    explicit PathfinderBlocker(int durability = 1);
};

/// A piece of lane. Pieces pass over it without coming to rest.
class PathfinderGuide : public EntityWithParameter<ZeroParameter>
{
    ENTITY(PathfinderGuide)

public:
    PathfinderGuide() : EntityWithParameter(EntityIndex::PATHFINDER_GUIDE, Layer::GUIDE) {}

    bool CanMove() const override { return false; }
    bool PreventSendSplashHit() const override { return false; }
    bool CanPlacePiece() const override { return false; }
    bool CanPassThrough() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool CanDestroy() const override { return false; }

    /// A piece that stands in the way goes.
    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override;
};

class PathfinderGoal : public EntityWithParameter<ZeroParameter>
{
    ENTITY(PathfinderGoal)

public:
    PathfinderGoal() : EntityWithParameter(EntityIndex::PATHFINDER_GOAL) {}

    bool CanMove() const override { return false; }
    bool CanDestroy() const override { return false; }
};

}
