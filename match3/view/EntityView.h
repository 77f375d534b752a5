#pragma once

#include "engine/core/Describe.h"
#include "engine/drawing/Image.h"
#include "match3/model/Direction.h"
#include "match3/play/ChangeReasons.h"
#include "match3/view/IEntityMoveStrategy.h"

namespace Gildrake
{
class IGameView;
}

namespace Gildrake::View
{

/// Distances of animations are given in units of the world; the scene measures in points.
constexpr float PointsPerUnit = 100;

class PlayGameView;
class TileView;

/// Draws one entity: on the board, as it flies to a counter, or as an icon. It is a component on the root of a template named like
/// the entity's PrefabName, comes from the pool by ViewFactory, and serves many entities in turn: what a derived view changes in
/// itself, its OnCreate puts right again.
///
/// It watches its entity, which the board owns. Who shows one that stands on no board keeps that entity for as long.
///
/// What returns a Task is waited for by the turn, and ends with the view at the latest: wait for tweens of the view's own nodes, or
/// with WhileInUse().
class EntityView : public Engine::Component, public IEntityView
{
    DESCRIBE(EntityView, Component)

public:
    Engine::Node& Transform() const final { return GetNode(); }
    Ptr<Entity> GetEntity() const final { return entity; }
    bool Shows(const Entity& other) const { return entity.IfAlive() == &other; }
    Gildrake::DrawMode DrawMode() const { return drawMode; }
    Ptr<IEntityMoveStrategy> MoveStrategy() const { return moveStrategy; }
    const std::vector<Weak<Engine::Sorted>>& Renderers() const { return renderers; } // with those of effects
    const std::vector<Weak<Engine::Image>>& SpriteRenderers() const { return spriteRenderers; } // without those below "[Effect]"

    // ---- its life

    /// Each time the view is taken from the pool. There is no tile for what stands on no board.
    virtual void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                          Ref<IEntityMoveStrategy> entityMoveStrategy);

    /// Back to the pool, with all that still runs on it.
    virtual void DestroySelf();
    /// The same for all that hang here, whether a tile still counts them or not.
    static void DestroyAllBelow(const Engine::Node& parent);

    /// The entity changed, or the editor shows other layers.
    virtual void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer);

    /// For the tile's neighbours to be drawn again, on the entity's layer.
    virtual bool IsRequireAdjacentUpdateOnCreate() const { return false; }
    virtual bool IsRequireAdjacentUpdateOnDestroy() const { return false; }
    virtual bool IsRequireAdjacentUpdateOnHit() const { return false; }

    // ---- each frame of the level

    virtual void BeforeGameUpdate(IGameController& controller, PlayGameView& playGameView, TileView& tileView);
    virtual void BeforeGameUpdateLate(IGameController& controller, PlayGameView& playGameView, TileView& tileView) {}
    virtual void AfterGameUpdate(IGameController& controller, PlayGameView& playGameView, TileView& tileView);

    // ---- what happens to the entity

    virtual Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType);
    virtual Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect); // DestroySelf follows
    virtual Task<> OnMakeEntity(Tile& tile, Entity& entity, MakeEntityReason reason, Engine::Cancellation::Token cancellationToken);
    virtual Task<> OnHide(TileView& view, HideReason reason);
    virtual Task<> OnRestore(TileView& tileView, HideReason reason);
    virtual void OnMatch(PlayGameView& playGameView, Tile& start, Tile& end) {}
    virtual void OnMatchFailed(PlayGameView& playGameView, Tile& tile) {}
    virtual void OnCreateEntityInCreator() {}

    /// Flies to a mission's counter, or into a collecting entity.
    virtual Task<> OnAchieveMission(PlayGameView& view, Engine::Vector3 goalPosition, Ptr<Tile> tile, Ptr<Entity> removedEntity);
    virtual Task<> OnMissionCompleted();
    virtual Task<> OnCollectEntity(Tile& startTile, Entity& entity, Tile& endTile, int displayDurability);

    // ---- what happens beside it on its tile

    virtual void OnMakeOtherEntity(Tile& tile, Entity& entity) {}
    virtual void OnDestroyOtherEntity(Tile& tile, Entity& entity) {}

    // ---- moves

    virtual Task<> Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason);
    virtual Task<> MoveWithDirection(IPlayGameView& view, Engine::Vector2 direction, MovingReason reason);
    virtual Task<> Conveyor(IPlayGameView& view, Tile& start, Tile& end);
    void StopMove() final;

    virtual Task<> OnMoveEntity(Tile& fromTile, Tile& toTile);
    virtual void OnEndMoveEntity(Tile& fromTile, Tile& toTile) {}
    virtual void OnMoveFollower(IPlayGameController& controller, Tile& tile, Tile& nextTile) {}
    virtual Task<> OnMovePathfinder(IPlayGameController& controller, Tile& fromTile, Tile& currentTile);
    virtual Task<> OnBeforeMoveClimber(IPlayGameController& controller, Tile& tile, Tile& nextTile);
    virtual void OnStartMoveCamera() {}
    virtual void OnEndMoveCamera() {}

    // ---- looks

    void ResetRenderers(Engine::SortingLayer sortingLayer, std::string_view materialName) override;
    virtual void SetLayer(std::string_view layerName); // of nodes, for cameras and hit tests

    /// Appears at the centre of its tile, or vanishes. A cancelled one is at its end at once.
    Task<> Enlarge(Engine::Cancellation::Token cancellationToken = {});
    virtual Task<> Shrink(Engine::Cancellation::Token cancellationToken = {});

    /// What the level editor says about the entity, a line for each thing.
    virtual std::string GetDisplayText() const;

protected:
    virtual void OnCreateInGame();
    virtual void OnCreateInEditor(Entity& entity, Layer visibleMaxLayer);
    virtual void OnCreateInEditorForPlacement();
    virtual void OnCreateInMission();

    /// Which renderers ResetRenderers leaves alone: those below a node named "[Effect]".
    virtual bool CacheRenderersExceptEffect() const { return false; }
    virtual bool CacheSpriteRenderersExceptEffect() const { return true; }

    void ResetEntityView();
    void ResetTransform();
    void RedrawEditorMode(const Entity& entity, Layer visibleMaxLayer);

    // For pieces of a path: how the picture of a bend from LEFT to DOWN is turned for another one.
    struct Mirror
    {
        int x, y;
        float angle;
    };
    using MirrorDirections = std::map<std::pair<Direction, Direction>, Mirror>;
    virtual const MirrorDirections& GetMirrorDirections() const;
    void SetMirror(Engine::Node& curve, Direction input, Direction output, float scaleX, float scaleY) const;
    static void SetRotation(Engine::Node& node, Direction direction);
    static bool IsStraight(Direction input, Direction output) { return (int(input) - int(output)) % 4 == 0; }

private:
    void CacheRenderers();

    Weak<Entity> entity;
    Gildrake::DrawMode drawMode = Gildrake::DrawMode::GAME;
    std::vector<Weak<Engine::Sorted>> renderers;
    std::vector<Weak<Engine::Image>> spriteRenderers;
    bool isCached = false;
    Ref<IEntityMoveStrategy> moveStrategy;
};

}
