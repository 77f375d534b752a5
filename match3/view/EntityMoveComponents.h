#pragma once

#include "match3/model/Tile.h"
#include "match3/view/IEntityMoveStrategy.h"

#include <unordered_map>

namespace Gildrake::View
{

/// Takes part in the moves of one view beside its strategy; see CompositeEntityMoveStrategy.
class IEntityMoveComponent : public Object
{
public:
    virtual void OnCreate(IEntityView& parent, Ptr<Tile> tile) = 0;
    virtual void OnDestroy() = 0;
    virtual void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) = 0;
    virtual void OnWillBeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) = 0;
    virtual void OnDidBeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) = 0;
    virtual void Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason, DrawMode drawMode) = 0;
    virtual void MoveWithDirection(Engine::Vector2 direction, MovingReason reason) = 0;
    virtual void Conveyor(IPlayGameView& view, Tile& start, Tile& end) = 0;
};

/// Knows which components of one kind are on which tile, so that the views of a column can share something.
template <class T> class EntityMoveComponentManager
{
public:
    void AddStrategy(const Tile* tile, T& strategy)
    {
        if (!tile) return;
        components[tile].push_back(&strategy);
        ++count;
    }
    void RemoveStrategy(const Tile* tile, T& strategy)
    {
        const auto listed = components.find(tile);
        if (listed == components.end()) return;
        const auto found = std::ranges::find(listed->second, &strategy);
        if (found == listed->second.end()) return;
        listed->second.erase(found);
        if (--count == 0) components.clear(); // the level is over, and its tiles go too
    }

protected:
    using List = std::vector<T*>;

    /// Goes up from a tile to those from which pieces fall onto it, as far as there ever were components. Visit says whether to go on.
    template <class Visit> void GoUp(const Tile& tile, Visit&& visit)
    {
        visited.clear();
        GoOn(tile, visit);
    }

private:
    template <class Visit> void GoOn(const Tile& tile, Visit&& visit)
    {
        const auto listed = components.find(&tile);
        if (listed == components.end() || std::ranges::find(visited, &tile) != visited.end()) return;
        visited.push_back(&tile); // portals can lead in a circle
        if (!visit(listed->second, tile)) return;
        for (const Tile* above : tile.RiseDirectionTiles()) GoOn(*above, visit);
    }

    std::unordered_map<const Tile*, List> components;
    size_t count = 0;
    std::vector<const Tile*> visited;
};

/// A component that its manager finds under the tile of its view. Derived ones leave the list when they end.
template <class Self, class Manager> class ListedMoveComponent : public IEntityMoveComponent
{
public:
    ListedMoveComponent(IEntityMoveStrategy& strategy, Manager& manager) : strategy(&strategy), manager(manager) {}

protected:
    void GoTo(const Tile* end)
    {
        manager.RemoveStrategy(tile, static_cast<Self&>(*this));
        manager.AddStrategy(end, static_cast<Self&>(*this));
        tile = end;
    }

    const Ref<IEntityMoveStrategy> strategy;
    Manager& manager;

private:
    const Tile* tile = nullptr;
};

class BounceTweenEntityMoveComponent;

class BounceTweenEntityMoveComponentManager : public EntityMoveComponentManager<BounceTweenEntityMoveComponent>
{
public:
    /// Whatever stands on this tile and above it bounces at least as after a fall of this many tiles.
    void SendMoveDistance(int moveDistance, const Tile& tile);
};

/// Lets a view bounce when it has landed: the further it fell, the more. The game says how.
class BounceTweenEntityMoveComponent : public ListedMoveComponent<BounceTweenEntityMoveComponent, BounceTweenEntityMoveComponentManager>
{
public:
    using ListedMoveComponent::ListedMoveComponent;
    ~BounceTweenEntityMoveComponent() override { GoTo(nullptr); }

    void OnCreate(IEntityView& parent, Ptr<Tile> tile) final;
    void OnDestroy() final;
    void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) final;
    void OnWillBeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) final {}
    void OnDidBeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) final;
    void Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason, DrawMode drawMode) final;
    void MoveWithDirection(Engine::Vector2 direction, MovingReason reason) final {}
    void Conveyor(IPlayGameView& view, Tile& start, Tile& end) final;

    void SendMoveDistance(int otherMoveDistance) { moveDistance = std::max(moveDistance, otherMoveDistance); }

protected:
    virtual void CreateBounceTween(IPlayGameView& playGameView, Engine::Vector2 currentOutDirection) = 0;
    virtual void StopBounce() = 0; // if there is one

    int MoveDistance() const { return moveDistance; } // in tiles

private:
    int moveDistance = 0;
};

class SameSpeedEntityMoveComponent;

class SameSpeedEntityMoveComponentManager : public EntityMoveComponentManager<SameSpeedEntityMoveComponent>
{
public:
    /// The first that moves on this tile, or above it, gives its speed to all on its tile and above.
    void UpdateSpeed(const Tile& tile);

private:
    void SendSpeed(float speed, const Tile& tile);
};

/// Lets a column fall at one speed.
class SameSpeedEntityMoveComponent : public ListedMoveComponent<SameSpeedEntityMoveComponent, SameSpeedEntityMoveComponentManager>
{
public:
    using ListedMoveComponent::ListedMoveComponent;
    ~SameSpeedEntityMoveComponent() override { GoTo(nullptr); }

    void OnCreate(IEntityView& parent, Ptr<Tile> tile) final { GoTo(tile.Get()); }
    void OnDestroy() final { GoTo(nullptr); }
    void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) final {}
    void OnWillBeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) final {}
    void OnDidBeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) final {}
    void Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason, DrawMode drawMode) final { GoTo(&end); }
    void MoveWithDirection(Engine::Vector2 direction, MovingReason reason) final {}
    void Conveyor(IPlayGameView& view, Tile& start, Tile& end) final { GoTo(&end); }

    std::optional<float> GetSpeed() const { return strategy->IsMoving() ? std::optional(strategy->Speed()) : std::nullopt; }
    void SendSpeed(float otherSpeed) { strategy->SetSpeed(otherSpeed); }
};

}
