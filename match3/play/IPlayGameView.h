/*
 * Declares what a playing level asks of whoever shows it: moves, hits, merges, mission progress,
 * score and the end of the level are each passed on as a call. Calls that return a Task can be
 * awaited, so the game can hold its next step until the picture has caught up; the void ones are
 * plain notices with nothing to wait for. PlayGameController holds its view through a pointer that
 * may be empty or dead, so a level can do without one. Two calls go the other way and let the
 * caller ask for the controller and for a tile's view.
 */
#pragma once

#include "match3/model/ColorIndex.h"
#include "match3/model/Entity.h"
#include "match3/play/ChangeReasons.h"
#include "match3/play/IGameView.h"

namespace Gildrake
{

// Names are enough here even for BoardArea, ShuffleReason and ShuffleHistory, which are passed by
// value: a function may be declared with incomplete parameter types. Code that implements or calls
// those functions needs the full definitions.
class Ability;
class BoardArea;
class Creator;
class IPathfinderEntity;
class IPlayGameController;
class ITileView;
class MergeCondition;
class Mission;
class ShuffleReason;
struct ShuffleHistory;

/// What happens in a level that is played. An operation that returns a Task ends when its animation has.
class IPlayGameView : public IGameView
{
public:
    using TileCallback = std::function<void(Tile&)>;

    virtual Task<> OnSwap(Tile& from, Tile& to, SwapReason reason) = 0;
    virtual Task<> OnMove(Tile& start, Tile& end) = 0;
    // Lists come by value because a coroutine keeps its by-value parameters in its own frame until
    // it ends. Tiles and entities come by reference and have to outlive the Task.
    virtual Task<> OnConveyor(std::vector<std::vector<Tile*>> paths) = 0;
    virtual Task<> OnConveyorEntity(Tile& parentTile, Entity& movingEntity, std::vector<Tile*> movingPath) = 0;
    virtual void OnCreateMission(Mission& mission) = 0;
    virtual Task<> OnAchieveMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> removedEntity) = 0;
    virtual void OnChangeMission(Mission& mission, Ptr<Tile> tile, Ptr<Entity> entity) = 0;
    virtual void OnMatch(Tile& selectedTile, const std::vector<Tile*>& matchedTiles) = 0;
    virtual void OnMatchFailed(Tile& tile) = 0;
    virtual Task<> OnMakeEntity(Tile& parentTile, Entity& makedEntity, MakeEntityReason reason) = 0;
    virtual Task<> OnHitEntity(Tile& tile, Entity& entity, HitType hitType) = 0;
    virtual Task<> OnPrepareAbility(Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                                    TileCallback onTileComplete) = 0;
    virtual Task<> OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity) = 0;
    virtual Task<> OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason reason) = 0;
    virtual void OnChangeEntity(Tile& start, Tile& end, Entity& entity) = 0;
    virtual Task<> OnShuffle(std::vector<ShuffleHistory> shuffleHistories, ShuffleReason shuffleReason) = 0;
    virtual Task<> OnChangeColor(Tile& tile, Entity& changedEntity) = 0;
    virtual Task<> OnMerge(std::vector<Tile*> origins, Tile& dest, MergeCondition& mergeCondition) = 0;
    virtual Task<> OnFlyAway(Tile& start, Tile& end, ColorIndex color, Ptr<Ability> ability, int order) = 0;
    virtual Task<> OnSpreadPiece(Tile& start, std::vector<Tile*> ends, Entity& createdEntity, TileCallback onTileComplete) = 0;
    virtual Task<> OnMoveEntities(Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> moveEntities) = 0;
    virtual Task<> OnHideEntities(Tile& tile, HideReason reason) = 0;
    virtual Task<> OnRestoreHideEntities(Tile& tile, HideReason reason) = 0;
    virtual Task<> ChangeCameraAsync(BoardArea boardArea, bool withAnimation) = 0;

    /// The new total, the points that were added, and what earned them, where that is known.
    virtual void OnChangeScore(int score, int addedScore, const std::vector<Tile*>& tiles, Ptr<Entity> entity) = 0;
    virtual void OnGameEnd(bool isWin, int score, bool isForced) = 0;
    virtual Task<> OnCollectEntity(Tile& startTile, Entity& entity, Tile& endTile, Entity& collectEntity, int displayDurability,
                                   int order) = 0;
    virtual void OnCreateEntityInCreator(Tile& tile, Creator& creator) = 0;
    virtual void OnMoveFollower(Tile& tile, Tile& nextTile) = 0;
    virtual Task<> OnMovePathfinder(IPathfinderEntity& pathfinder, Tile& fromTile, Tile& toTile, bool canGoGoal) = 0;
    virtual Task<> OnBeforeMoveClimber(Tile& tile, Tile& nextTile) = 0;
    virtual void OnCombo(int combo) = 0;
    virtual Task<> OnShowCombo(int combo) = 0;
    virtual void OnChangeAllowedMove(int newAllowedMove) = 0;
    // Called in each frame after the clock has stepped and before the top state updates;
    // AfterGameUpdate closes the same frame, even when no state is on the stack.
    virtual void BeforeGameUpdate() = 0;
    virtual void AfterGameUpdate() = 0;
    virtual Task<> OnMoveOnly(Entity& movedEntity, Tile& start, Tile& end) = 0;
    virtual Ptr<IPlayGameController> Controller() const = 0;
    virtual Ptr<ITileView> GetITileView(Tile& tile) = 0;
};

}
