#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Masks.h"
#include "match3/model/BoardArea.h"
#include "match3/model/EntityRoles.h"
#include "match3/model/ParameterEnums.h"
#include "match3/play/IPlayGameView.h"
#include "match3/view/GameView.h"
#include "match3/view/TileView.h"

namespace Gildrake
{
struct CameraDetailParameter;
}

namespace Gildrake::View
{

class MissionView;

/// Draws the board of a level that is played, and turns what its controller reports into animations for which the turn waits.
/// Its node has the children "CameraOffset", with "Tiles" and "GameSpriteMask" below it, and "Missions". Before each level:
///     view.Initialize(controller);                     // and then the controller loads the board
///
/// Each report first brings the views to the tiles on which the board has their entities already, then starts the animation.
/// A view that is destroyed or cleared ends its animations, and the turn goes on.
class PlayGameView : public GameView<IPlayGameView>, public IRecover
{
    DESCRIBE(PlayGameView, Component, missionParent)

public:
    PlayGameView();
    ~PlayGameView() override;

    virtual void Initialize(IPlayGameController& controller);
    virtual void ClearAll(); // all tiles, entities and missions go back to their pools
    virtual void DestroySelf() { ClearAll(); }

    Ptr<IPlayGameController> Controller() const final { return controller; }

    // ---- tiles

    const std::vector<Weak<TileView>>& TileViews() const { return tileViewList; } // by the tiles' index
    Ptr<TileView> GetTileView(int index) const; // null off the board
    Ptr<TileView> GetTileView(const Tile& tile) const { return GetTileView(tile.Index()); }
    Ptr<ITileView> GetITileView(Tile& tile) final { return GetTileView(tile).Get(); }
    void SetTileView(TileView& tileView); // the next one
    Engine::Vector2 TileSize() const;
    Engine::Vector3 GetTilePosition(const Tile& tile) const; // its centre, below the parent of all tiles
    std::vector<EntityView*> GetEntityViews(EntityIndex index) const;
    Ptr<MissionView> GetMissionView(const Mission& mission) const;

    // ---- the camera. It is the board that moves

    Engine::Node& GetCameraOffset() const { return *cameraOffset; }
    Engine::Vector3 GetCenterVector() const; // the middle of all tiles that can be seen
    void ChangeCamera(const CameraDetailParameter& option, bool withAnimation);

    /// A picture of the board's shape, with a border in texels, that cuts what moves over its edge.
    virtual Ref<Engine::Sprite> CreateMaskSprite(int border);

    // ---- what the controller reports: IGameView

    void OnLoadStarted() override {}
    void OnLoadCompleted() override;
    void OnCreateTile(Tile& tile) override;
    void OnUpdateTile(Tile& tile) override {}
    void OnCreateEntity(Tile& tile, Entity& entity) override;
    void OnUpdateEntity(Tile& tile, Entity& entity) override;
    Task<> OnDestroyEntity(Tile& tile, Entity& entity, bool ignoreEffect) override;
    void OnAddEntity(Tile& origin, Tile& extra, Entity& entity) override;
    void OnUpdateCamera(Ptr<CameraGlobalSetting> cameraSetting) override;

    // ---- moves

    Task<> OnSwap(Tile& tile1, Tile& tile2, SwapReason reason) override;
    Task<> OnMove(Tile& start, Tile& end) override;
    Task<> OnMoveOnly(Entity& movedEntity, Tile& start, Tile& end) override;
    Task<> OnMoveEntities(Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> moveEntities) override;
    Task<> OnConveyor(std::vector<std::vector<Tile*>> paths) final;
    Task<> OnConveyorEntity(Tile& parentTile, Entity& movingEntity, std::vector<Tile*> movingPath) final;
    void OnMoveFollower(Tile& tile, Tile& nextTile) final;
    Task<> OnMovePathfinder(IPathfinderEntity& pathfinder, Tile& fromTile, Tile& toTile, bool canGoGoal) override;
    Task<> OnBeforeMoveClimber(Tile& tile, Tile& nextTile) final;

    // ---- matches, hits, changes in place

    void OnMatch(Tile& selectedTile, const std::vector<Tile*>& matchedTiles) override;
    void OnMatchFailed(Tile& tile) final;
    Task<> OnMakeEntity(Tile& parentTile, Entity& makedEntity, MakeEntityReason reason) override;
    Task<> OnHitEntity(Tile& tile, Entity& entity, HitType hitType) final;
    Task<> OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity) override;
    Task<> OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason reason) override;
    void OnChangeEntity(Tile& start, Tile& end, Entity& entity) final;
    Task<> OnChangeColor(Tile& tile, Entity& changedEntity) override;
    Task<> OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition& mergeCondition) override;
    void OnCreateEntityInCreator(Tile& tile, Creator& creator) final;
    Task<> OnHideEntities(Tile& tile, HideReason reason) final;
    Task<> OnRestoreHideEntities(Tile& tile, HideReason reason) final;

    // ---- abilities and the shuffle

    /// Ends when every affected tile was reported: the ability then reaches those that it still waits for.
    Task<> OnPrepareAbility(Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                            TileCallback onTileComplete) override;
    Task<> OnFlyAway(Tile& start, Tile& end, ColorIndex color, Ptr<Ability> ability, int order) override;
    Task<> OnSpreadPiece(Tile& start, std::vector<Tile*> ends, Entity& createdEntity, TileCallback onTileComplete) override;
    Task<> OnShuffle(std::vector<ShuffleHistory> shuffleHistories, ShuffleReason shuffleReason) override;

    // ---- missions

    void OnCreateMission(Mission& mission) override;
    Task<> OnAchieveMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity) override;
    void OnChangeMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> entity) final;
    Task<> OnCollectEntity(Tile& startTile, Entity& entity, Tile& endTile, Entity& collectEntity, int displayDurability,
                           int order) override;

    // ---- the rest

    Task<> ChangeCameraAsync(BoardArea boardArea, bool withAnimation) final;
    void OnRecoverPlay(IPlayGameController& controller) override;
    void BeforeGameUpdate() override;
    void AfterGameUpdate() override;
    void OnChangeScore(int score, int addedScore, const std::vector<Tile*>& tiles, Ptr<Entity> entity) override {}
    void OnGameEnd(bool isWin, int score, bool isForced) override {}
    void OnCombo(int combo) override {}
    Task<> OnShowCombo(int combo) override { return Task<>::Done(); }
    void OnChangeAllowedMove(int newAllowedMove) override {}

protected:
    void OnDisabled() override;

    virtual Ptr<MissionView> CreateMissionView(Mission& mission);
    virtual void OnMissionCompleted(Mission& mission); // before the last flight starts
    virtual Task<> AnimateAchievedMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity);
    virtual Ptr<EntityView> CreateEntityViewForCollect(Entity& entity);
    virtual void DrawLinePieceEffect(LineDirection lineDirection, Engine::Vector3 effectPosition);

    virtual Task<> MoveCamera(BoardArea boardArea, bool withAnimation);
    virtual void SendStartMoveCamera();
    virtual void SendEndMoveCamera();
    Engine::Vector3 BoardCenter(std::optional<BoardArea> boardArea) const; // where the offset shows this area, or all, in the middle
    virtual void SetMaskSprite(Ref<Engine::Sprite> sprite);
    Engine::SpriteMask& Mask() const { return *mask; }
    Engine::Node& MissionParent() const { return *missionParent; }

    /// Takes the view of an entity that covers several tiles off its old tiles and on to the new ones.
    void RelocateRectEntityView(IRect& rectEntity, EntityView& entityView, Tile& start, Tile& end);

    /// 0.3 seconds to a place on the view's tile.
    static Engine::Tween& MoveEntityView(EntityView& entityView, Engine::Vector3 position);

    /// All at the same time.
    static void OnPlayTweens(const std::vector<Engine::Tween*>& tweens, std::function<void()> onComplete);

    /// For waits of the turn: the level's own time, and its end.
    Engine::Clock& LevelClock() const;
    Engine::Cancellation::Token LevelToken() const;
    Task<> Shown(Engine::Tween& tween) const { return tween.Ended(LevelToken(), Engine::WhenCancelled::Stop); }

private:
    void RelocateEntityView(Entity& entity, Tile& start, Tile& end);
    void RelocateEntityViews(Tile& start, Tile& end);
    BoardArea VisibleArea() const;

    Weak<IPlayGameController> controller;
    Weak<Engine::Node> cameraOffset, tileParent, missionParent;
    Weak<Engine::SpriteMask> mask;
    std::vector<Weak<TileView>> tileViewList;
    std::vector<std::pair<Weak<Mission>, Weak<MissionView>>> missionViews;
    std::optional<BoardArea> previousBoardArea;
};

}
