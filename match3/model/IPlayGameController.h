#pragma once

#include "match3/model/BoardArea.h"
#include "match3/model/GameStates.h"
#include "match3/model/IGameController.h"
#include "match3/play/StateEntry.h"

namespace Gildrake
{

class DynamicDifficulty;
class GildrakeRandom;
class MatchCondition;
enum class MissionResult;
struct CameraDetailParameter;
struct CreateBoosterReason;

/// A level in play, as everything on its board sees it. A copy of it, made to try something out, has no view: the same code runs
/// and waits for nothing.
class IPlayGameController : public virtual IGameController
{
public:
    /// Counts the level's own frames. Game code asks it for the time, and waits by it.
    virtual Engine::Clock& GetClock() = 0;

    virtual Ptr<IPlayGameView> View() const = 0; // empty for a copy
    virtual GildrakeRandom& Random() = 0; // the only source of chance in play
    virtual int Seed() const = 0;
    virtual SubjectManager& GetSubjectManager() = 0;
    virtual Engine::Cancellation::Token CancellationToken() const = 0; // raised when the level is torn down
    virtual bool IsCloned() const = 0;
    virtual bool IsLoadCompleted() const = 0;

    virtual int AllowedMove() const = 0;
    virtual int Score() const = 0;
    virtual int64_t FrameCount() const = 0;

    // ---- the course of the level

    virtual void StartGame() = 0;
    virtual void ContinueGame(int moveToAddCount) = 0;
    virtual void Update() = 0;
    virtual bool CanPlay() const = 0;
    virtual void OnGameEnd(bool isWin, bool isForced) = 0;
    virtual void DestroySelf() = 0;

    virtual const GameStates& States() const = 0;
    virtual const std::vector<Ref<GameState>>& CurrentStates() const = 0; // the current one last
    virtual GameStateIndex GetCurrentStateIndex() const = 0;
    virtual void PushState(StateEntry next) = 0;
    virtual void PopState(StateResult result = {}) = 0;
    virtual void ClearAllState() = 0;

    virtual bool HandleUserInput(const std::vector<Tile*>& tiles) = 0;

    /// What the input comes to; nothing when it is refused, so that nothing follows.
    virtual Task<std::optional<Interactions>> Interact(std::vector<Tile*> tiles) = 0;
    virtual Ref<IInteraction> GetBestInteraction() = 0;
    virtual const std::vector<Ref<MatchCondition>>& MatchConditions() const = 0;
    virtual bool CanUseAbility(Ability& ability, const std::vector<Tile*>& tiles) = 0;
    virtual void UseAbility(Ability& ability, const std::vector<Tile*>& tiles) = 0;
    virtual void DecreaseAllowedMove(bool increaseUsedMove) = 0;
    virtual bool IsMissionCompleted() = 0;

    // ---- the camera's window on a larger board

    virtual const std::vector<Tile*>& PlayingTiles() const = 0;
    virtual CameraDetailParameter* CurrentCameraDetailParameter() const = 0; // null without a window
    virtual bool IsInsideCurrentCamera(const Tile& tile) const = 0;
    virtual std::optional<BoardArea> CreateCurrentCameraBoardArea() const = 0;
    virtual void ChangeCamera(CameraDetailParameter& nextCamera) = 0;
    virtual Task<> OnChangeCamera(BoardArea boardArea, bool withAnimation) = 0;

    // ---- falling pieces and difficulty

    virtual const std::vector<int>& DropEndTiles() const = 0; // where they come to rest
    virtual void UpdateDropEndTiles() = 0;
    virtual void LockCascade() = 0;
    virtual void UnlockCascade() = 0;
    virtual bool IsLockCascade() const = 0;
    virtual int GetCascadingRate() = 0;
    virtual DynamicDifficulty CurrentDynamicDifficulty() const = 0;
    virtual void SetCurrentDynamicDifficulty(DynamicDifficulty difficulty) = 0;
    virtual ColorIndex CalculateRandomColor(const std::vector<ColorIndex>& excludeColors = {}) = 0;
    virtual bool DidTimeBombExploded() const = 0;

    // ---- reports. What returns a Task shows something, and ends with it

    virtual void OnHit(Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility) = 0;
    virtual void OnSplashHit(Tile& tile, Tile& caller, HitType hitType, Entity* hitEntity, Entity& entity, Ability* hitAbility) = 0;
    virtual void SendHitEntity(Tile& tile, Entity& entity, HitType hitType) = 0;
    virtual Task<> OnHitEntity(Tile& tile, Entity& entity, HitType hitType) = 0;
    virtual void OnCreateEntityAtCreator(Tile& tile, const std::vector<Ref<Entity>>& createdEntities) = 0;
    virtual std::vector<Ref<Entity>> MoveEntities(Tile& toTile, const std::vector<Ref<Entity>>& moveEntities) = 0;
    virtual Task<> OnMoveEntitiesAsync(Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> moveEntities) = 0;
    virtual Task<> OnMove(Tile& dropFromTile, Tile& tile) = 0;
    virtual Task<> OnMoveOnly(Entity& entity, Tile& dropFromTile, Tile& tile) = 0;
    virtual Task<> OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity) = 0;
    virtual Task<> OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason reason) = 0;
    using IGameController::OnChangeEntity;
    virtual void OnChangeEntity(Tile& start, Tile& end, Entity& entity) = 0; // it went from one tile to the other
    virtual void OnShuffle() = 0;
    virtual void OnCascade(int count) = 0;
    virtual void HandleMissionResult(Ptr<Tile> tile, Ptr<Entity> entity, MissionResult missionResult, Mission& mission) = 0;
    virtual void AddScore(int score) = 0;
    virtual void AddMatchScore(int matchedCount, int combo, int destroyedScore, const std::vector<Tile*>& tiles, Ptr<Entity> entity) = 0;
    virtual void AddScoreOnSimulation(int score, const std::string& commentForLog) = 0;

    // ---- copies and interrupted levels

    virtual Ref<IPlayGameController> Clone() const = 0;
    virtual void CopyColorFrom(const IPlayGameController& from) = 0;
    virtual void CloneTilesFrom(const IPlayGameController& from) = 0;
    virtual void SavePlay() = 0;
    virtual void RecoverPlay() = 0;
};

}
