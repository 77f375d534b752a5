/*
 * Stands in for the drawing side of a level and finishes at once. Notifications do nothing. Each
 * animation callback returns the task of Shown(), which is already done, so game code that awaits
 * it goes on without waiting for a frame. The two callbacks that are handed a TileCallback also
 * call it for their tiles, since that is how the game learns that a tile has been reached. A
 * derived view can override a single callback to record what is shown, or Shown() to change how
 * long all animations take.
 */
#pragma once

#include "match3/matching/ShuffleRule.h"
#include "match3/model/BoardArea.h"
#include "match3/play/IPlayGameView.h"

namespace Gildrake
{

/// Shows everything in no time, so that a level runs as in the game. Tests derive from it to see what they ask about.
class InstantView : public Object, public IPlayGameView
{
public:
    void OnLoadStarted() override {}
    void OnLoadCompleted() override {}
    void OnCreateTile(Tile&) override {}
    void OnUpdateTile(Tile&) override {}
    void OnCreateEntity(Tile&, Entity&) override {}
    void OnUpdateEntity(Tile&, Entity&) override {}
    // Goes through Shown() instead of naming Task<>::Done() itself, so that a view which overrides
    // Shown() delays this and the other animations alike. A new callback that returns a task
    // should do the same.
    Task<> OnDestroyEntity(Tile&, Entity&, bool) override { return Shown(); }
    void OnAddEntity(Tile&, Tile&, Entity&) override {}
    void OnUpdateCamera(Ptr<CameraGlobalSetting>) override {}

    Task<> OnSwap(Tile&, Tile&, SwapReason) override { return Shown(); }
    Task<> OnMove(Tile&, Tile&) override { return Shown(); }
    Task<> OnConveyor(std::vector<std::vector<Tile*>>) override { return Shown(); }
    Task<> OnConveyorEntity(Tile&, Entity&, std::vector<Tile*>) override { return Shown(); }
    void OnCreateMission(Mission&) override {}
    Task<> OnAchieveMission(Mission&, Ptr<Tile>, Ptr<Entity>) override { return Shown(); }
    void OnChangeMission(Mission&, Ptr<Tile>, Ptr<Entity>) override {}
    void OnMatch(Tile&, const std::vector<Tile*>&) override {}
    void OnMatchFailed(Tile&) override {}
    Task<> OnMakeEntity(Tile&, Entity&, MakeEntityReason) override { return Shown(); }
    Task<> OnHitEntity(Tile&, Entity&, HitType) override { return Shown(); }
    Task<> OnPrepareAbility(Ability&, std::vector<Tile*>, std::vector<Tile*> affectedTiles, TileCallback onTileComplete) override
    {
        // The tiles are reported in the order given, before the caller even holds the task.
        // Without these calls the ability would never hear that its affected tiles are done. An
        // empty list reports nothing.
        for (Tile* tile : affectedTiles) onTileComplete(*tile);
        return Shown();
    }
    Task<> OnConvert(Tile&, Entity&, Ptr<Entity>) override { return Shown(); }
    Task<> OnCreateBooster(Tile&, Entity&, Ptr<Entity>, CreateBoosterReason) override { return Shown(); }
    void OnChangeEntity(Tile&, Tile&, Entity&) override {}
    Task<> OnShuffle(std::vector<ShuffleHistory>, ShuffleReason) override { return Shown(); }
    Task<> OnChangeColor(Tile&, Entity&) override { return Shown(); }
    Task<> OnMerge(std::vector<Tile*>, Tile&, MergeCondition&) override { return Shown(); }
    Task<> OnFlyAway(Tile&, Tile&, ColorIndex, Ptr<Ability>, int) override { return Shown(); }
    Task<> OnSpreadPiece(Tile&, std::vector<Tile*> ends, Entity&, TileCallback onTileComplete) override
    {
        // As in OnPrepareAbility, each landing is reported inside the call. A derived view that
        // wants something to happen during the flight does it first and then calls this version.
        for (Tile* tile : ends) onTileComplete(*tile);
        return Shown();
    }
    Task<> OnMoveEntities(Tile&, Tile&, std::vector<Ref<Entity>>) override { return Shown(); }
    Task<> OnHideEntities(Tile&, HideReason) override { return Shown(); }
    Task<> OnRestoreHideEntities(Tile&, HideReason) override { return Shown(); }
    Task<> ChangeCameraAsync(BoardArea, bool) override { return Shown(); }
    void OnChangeScore(int, int, const std::vector<Tile*>&, Ptr<Entity>) override {}
    void OnGameEnd(bool, int, bool) override {}
    Task<> OnCollectEntity(Tile&, Entity&, Tile&, Entity&, int, int) override { return Shown(); }
    void OnCreateEntityInCreator(Tile&, Creator&) override {}
    void OnMoveFollower(Tile&, Tile&) override {}
    Task<> OnMovePathfinder(IPathfinderEntity&, Tile&, Tile&, bool) override { return Shown(); }
    Task<> OnBeforeMoveClimber(Tile&, Tile&) override { return Shown(); }
    void OnCombo(int) override {}
    Task<> OnShowCombo(int) override { return Shown(); }
    void OnChangeAllowedMove(int) override {}
    void BeforeGameUpdate() override {}
    void AfterGameUpdate() override {}
    Task<> OnMoveOnly(Entity&, Tile&, Tile&) override { return Shown(); }
    // This view has no controller and no tile views, so both getters give an empty pointer, and
    // whoever asks must be ready for null.
    Ptr<IPlayGameController> Controller() const override { return {}; }
    Ptr<ITileView> GetITileView(Tile&) override { return {}; }

protected:
    /// What every animation is for this view.
    virtual Task<> Shown() { return Task<>::Done(); }
};

}
