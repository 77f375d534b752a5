#pragma once

#include "engine/core/Vector.h"
#include "engine/drawing/Renderer.h"
#include "match3/model/EntityEnums.h"

namespace Gildrake
{

class IPlayGameView;
namespace View
{
class EntityView;
}

enum class MovingState {
    READY, // at rest on its tile
    PORTAL_IN,
    PORTAL_OUT,
    CONVEYOR_PORTAL, // onto a tile to which the belt does not lead straight
    MOVING,
    FINISHED, // arrived in this frame
    DESTROYED
};

enum class MovingReason { NONE, MOVE, CONVEYOR, SWAP };

/// The view of an entity, as that which moves it sees it.
class IEntityView
{
public:
    virtual Engine::Node& Transform() const = 0;
    virtual Ptr<Entity> GetEntity() const = 0;
    virtual void ResetRenderers(Engine::SortingLayer sortingLayer, std::string_view materialName) = 0;
    virtual void StopMove() = 0;

protected:
    ~IEntityView() = default;
};

/// The view of a tile, as the controller and the move strategies see it.
class ITileView
{
public:
    using EntityViewList = std::vector<Weak<View::EntityView>>;

    virtual Ptr<Tile> GetTile() const = 0;
    virtual const EntityViewList& EntityViews() const = 0; // those that are seen, in the order in which they came

protected:
    ~ITileView() = default;
};

/// Moves one entity's view, frame by frame, from the place where it is seen to the centre of the tile that it belongs to already.
/// That centre is the local origin. The game chooses the strategy; see CreateEntityMoveStrategy.
class IEntityMoveStrategy : public Object
{
public:
    virtual void OnCreate(IEntityView& parent, Ptr<Tile> tile) = 0;
    virtual void OnDestroy() = 0;
    virtual void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) = 0;
    virtual void BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) = 0;
    virtual Task<> Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason, DrawMode drawMode) = 0;
    virtual Task<> MoveWithDirection(Engine::Vector2 direction, MovingReason reason) = 0;
    virtual Task<> Conveyor(IPlayGameView& view, Tile& start, Tile& end) = 0;

    virtual Gildrake::MovingState MovingState() const = 0;
    virtual Gildrake::MovingReason MovingReason() const = 0;
    virtual float Speed() const = 0; // units a second
    virtual void SetSpeed(float value) = 0;
    virtual Engine::Vector2 OutDirection() const = 0;
    virtual Ptr<IEntityView> ParentEntityView() const = 0;
    virtual bool IsMoving() const = 0;
};

}
