#pragma once

#include "engine/physics/Collider.h"
#include "engine/text/Text.h"
#include "match3/view/EntityView.h"
#include "match3/view/ITileDebugView.h"

namespace Gildrake::View
{

/// Draws a tile's ground, and holds the views of what stands there. It is a component on the root of the template "Tile".
///
/// A view hangs below the tile that it belongs to; that of an entity which covers several tiles is on the list of each of them.
/// Lists are in the order in which views came. A view is on the list of its new tile before it has moved there on the screen.
class TileView : public Engine::Component, public ITileView, public IColliderController
{
    DESCRIBE(TileView, Component, displayParent, background, coordinateText)

public:
    Ptr<Tile> GetTile() const final { return tile; }
    const EntityViewList& EntityViews() const final { return entityViews; }
    const EntityViewList& HiddenEntityViews() const { return hideEntityViews; }
    Ptr<ITileDebugView> DebugView() const { return debugView; }
    Engine::Node& DisplayParent() const { return *displayParent; }
    bool CanShow(DrawMode mode) const;

    // ---- its life

    virtual void OnCreate(IGameController& controller, Tile& tile, Engine::Vector3 position, DrawMode mode);
    virtual void OnUpdateTile(Tile& tile, DrawMode mode);
    virtual void DestroySelf(); // back to the pool, with the views of its entities
    void AddColliderIfNull(Engine::Vector2 size) override;
    void EnableCollider(bool enable) override;
    void ShowCoordinateText(bool isOn, int x, int y);
    bool IsCoordinateTextOn() const;

    // ---- the views of its entities

    /// The first for which this holds, among those that are seen and then the hidden ones; or nothing.
    Ptr<EntityView> GetEntityView(const Entity& entity) const;
    Ptr<EntityView> GetEntityView(Layer layer) const; // hidden ones are not looked at
    EntityViewList GetEntityViews(const std::vector<Ref<Entity>>& entities) const;

    /// Puts the view below this tile, where it is seen (worldPositionStays) or at the same distance as it was from the old one.
    void AddEntityView(EntityView& entityView, bool worldPositionStays);
    void AddEntityViews(const EntityViewList& addedEntities); // where they are seen
    void AddEntityViewWithoutChangeParent(EntityView& entityView) { entityViews.emplace_back(&entityView); }

    void RemoveEntityView(const EntityView& entityView); // hidden ones stay
    void RemoveEntityView(const Entity& entity);
    void RemoveEntityViews(const EntityViewList& removeEntityViews);
    bool RemoveFromList(const EntityView& entityView); // hidden ones too. False when it was not here
    bool RemoveFromList(const Entity& entity);

    void DestroyEntityView(EntityView& entityView); // if it is here
    void DestroyEntityView(const Entity& entity);
    void DestroyAllEntityViews(); // hidden ones stay
    /// Takes the view off the list, shows how it goes, and gives it back.
    Task<> DestroyEntityViewAsync(Entity& entity, IGameView& view, bool ignoreEffect);

    // The answers of these are one list, good until the next of them is asked of this tile.
    const EntityViewList& GetCanMoveEntityView();
    const EntityViewList& GetLeavingEntityViews(); // whose entity has gone to another tile by itself or with its piece
    const EntityViewList& GetCanMoveOnConveyorEntityView();
    const EntityViewList& DetachEntityViews(const std::vector<Ref<Entity>>& entities); // in the order of the entities

    /// Views for what the board has put here since, standing where they come from.
    virtual void CreateEntityViewsForNotExisting(DrawMode mode, TileView& startView, PlayGameView& view);

    // ---- what the board tells them

    void UpdateEntityView(Entity& entity, Layer visibleMaxLayer);
    virtual void OnUpdateEntity(Entity& entity, DrawMode mode, Layer visibleMaxLayer) { UpdateEntityView(entity, visibleMaxLayer); }
    void UpdateAllEntities(DrawMode mode, Layer visibleMaxLayer);
    void OnRecoverEntity(IPlayGameController& controller, Entity& entity);
    virtual void BeforeGameUpdate(IGameController& controller, PlayGameView& playGameView);
    virtual void AfterGameUpdate(IGameController& controller, PlayGameView& playGameView);

    Task<> OnHitEntity(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType);
    void OnMatch(PlayGameView& playGameView, Tile& start, Tile& end); // only to what can move
    void OnMatchFailed(PlayGameView& playGameView, Tile& tile);
    void OnMakeOtherEntity(Tile& tile, Entity& entity);
    void OnMoveFollower(IPlayGameController& controller, Tile& tile, Tile& nextTile);
    virtual Task<> OnMovePathfinder(IPlayGameController& controller, Tile& fromTile);
    Task<> OnBeforeMoveClimber(IPlayGameController& controller, Tile& tile, Tile& nextTile);
    void OnStartMoveCamera();
    void OnEndMoveCamera();

    // ---- all that can move, together. A Task ends when the last one has arrived

    Task<> MoveAsync(PlayGameView& view, Tile& start, Tile& end, MovingReason movingReason);
    Task<> MoveAsyncOnly(Entity& entity, PlayGameView& view, Tile& start, Tile& end, MovingReason movingReason);
    void Conveyor(PlayGameView& view, Tile& start, Tile& end, std::vector<Task<>>& tasks);
    Task<> Shrink(std::function<void(Tile&)> onTileComplete);
    Task<> Enlarge();
    Task<> HideEntityViews(HideReason reason); // what can be hidden
    Task<> RestoreHideEntityViews(HideReason reason);

protected:
    Engine::Image& Background() const { return *background; }
    virtual void CreateDebugView(DrawMode mode);
    virtual void DestroyDebugView();
    /// Where the start tile lies from the end tile; further away with a higher order.
    virtual Engine::Vector3 GetLocalPosition(PlayGameView& view, Tile& startTile, Tile& endTile, int order) const;

private:
    Weak<Engine::Node> displayParent;
    Weak<Engine::Image> background;
    Weak<Engine::Text> coordinateText;

    EntityViewList entityViews, hideEntityViews, forCallers, inUpdate;
    Weak<ITileDebugView> debugView;
    Weak<Tile> tile;
    Weak<Engine::Collider> boxCollider2D;
};

}
