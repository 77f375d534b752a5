#pragma once

#include "match3/model/Configuration.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/GameController.h"
#include "match3/play/GameState.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/INarrownessCalculator.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/PlayEvents.h"

namespace Gildrake
{

/// Plays a level: its stack of states makes the turns, its clock counts their frames, and everything that happens to an
/// entity comes through it and goes on to the score, the missions, the states, the view and those who subscribed, in this order.
///
/// A copy plays the same game without a view, for simulations. It shares nothing with its original that changes in play.
class PlayGameController : public GameController, public IPlayGameController
{
public:
    /// The random colour calculators try this often.
    static constexpr int RANDOM_RETRY_COUNT = 100;

    // ---- what it knows

    Engine::Clock& GetClock() override { return clock; }
    Ptr<IPlayGameView> View() const override { return view.IfAlive(); }
    GildrakeRandom& Random() override { return random; }
    int Seed() const override { return seed; }
    SubjectManager& GetSubjectManager() override { return subjectManager; }
    Engine::Cancellation::Token CancellationToken() const override { return cancellation.GetToken(); }
    bool IsCloned() const override { return isCloned; }
    bool IsLoadCompleted() const override { return isLoadCompleted; }
    int AllowedMove() const override { return allowedMove; }
    int UsedMove() const { return usedMove; }
    int Score() const override { return score; }
    int64_t FrameCount() const override { return frameCount; }
    int ContinueCount() const { return continueCount; }

    // ---- the course of the level

    void StartGame() override;

    /// Goes on after a lost level. Moves are added when they had run out, and to time bombs when one went off.
    void ContinueGame(int moveToAddCount) override;

    /// One frame. The page calls it while the level CanPlay.
    void Update() override;
    bool CanPlay() const override { return !currentStates.empty(); }
    void OnGameEnd(bool isWin, bool isForced) override;

    /// Ends the level, with all that still runs in it.
    void DestroySelf() override;

    const GameStates& States() const override { return states; }
    const std::vector<Ref<GameState>>& CurrentStates() const override { return currentStates; }
    GameStateIndex GetCurrentStateIndex() const override;
    void PushState(StateEntry next) override;
    void PopState(StateResult result = {}) override;
    void ClearAllState() override;
    void ShowCurrentStates() const;
    bool IsBoardStateSwap() const; // the player's swap or merge is being shown

    bool HandleUserInput(const std::vector<Tile*>& tiles) override;
    Task<std::optional<Interactions>> Interact(std::vector<Tile*> tiles) override;
    Ref<IInteraction> GetBestInteraction() override;
    const std::vector<Ref<MatchCondition>>& MatchConditions() const override;
    bool CanUseAbility(Ability& ability, const std::vector<Tile*>& tiles) override;
    void UseAbility(Ability& ability, const std::vector<Tile*>& tiles) override;
    void DecreaseAllowedMove(bool increaseUsedMove) override;
    void OnChangeAllowedMove(int newAllowedMove) override;
    bool IsMissionCompleted() override;
    int GetTotalRemainMissionCount() const;
    int GetTotalInitialMissionCount() const;

    /// Whether touches are taken while pieces still fall.
    void EnableInputOnDrop();
    void DisableInputOnDrop();

    // ---- the camera's window

    const std::vector<Tile*>& PlayingTiles() const override;
    CameraDetailParameter* CurrentCameraDetailParameter() const override { return currentCamera; }
    bool IsInsideCurrentCamera(const Tile& tile) const override;
    std::optional<BoardArea> CreateCurrentCameraBoardArea() const override;
    void ChangeCamera(CameraDetailParameter& nextCamera) override { currentCamera = &nextCamera; }
    Task<> OnChangeCamera(BoardArea boardArea, bool withAnimation) override;

    // ---- falling pieces and difficulty

    const std::vector<int>& DropEndTiles() const override { return *dropEndTiles; }
    void UpdateDropEndTiles() override;
    void LockCascade() override { ++lockCascade; }
    void UnlockCascade() override;
    bool IsLockCascade() const override { return lockCascade > 0; }
    int GetCascadingRate() override;
    DynamicDifficulty CurrentDynamicDifficulty() const override { return currentDynamicDifficulty; }
    void SetCurrentDynamicDifficulty(DynamicDifficulty difficulty) override { currentDynamicDifficulty = difficulty; }

    /// Before the level is loaded: how often the player failed at it, and won before it.
    void CalculateDynamicDifficulty(int failCount, int winStreakCount);
    float GetExpectedFailCount() const; // as who made the level thinks
    float ComputeNarrowness(bool isWin, int remainMove);
    ColorIndex CalculateRandomColor(const std::vector<ColorIndex>& excludeColors = {}) override;
    bool DidTimeBombExploded() const override;

    // ---- reports

    using GameController::CreateEntity;
    Ref<Entity> CreateEntity(EntityIndex index) override;
    void SendCreateEntity(Tile& tile, Entity& createdEntity, bool isLoading, bool ignoreMission) override;
    void SendHitEntity(Tile& tile, Entity& entity, HitType hitType) override;
    Task<> SendDestroyEntity(Tile& tile, Entity& destroyedEntity, bool ignoreMission, bool ignoreEffect, HitType hitType) override;
    void HandleMissionResult(Ptr<Tile> tile, Ptr<Entity> entity, MissionResult missionResult, Mission& mission) override;
    void OnHit(Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility) override;
    void OnSplashHit(Tile& tile, Tile& caller, HitType hitType, Entity* hitEntity, Entity& entity, Ability* hitAbility) override;
    void OnShuffle() override;
    void OnCascade(int count) override;
    void OnCreateEntityAtCreator(Tile& tile, const std::vector<Ref<Entity>>& createdEntities) override;
    void OnAddEntity(Tile& root, Tile& tile, Entity& entity) override;
    void OnUpdateTile(Tile& tile) override;
    void OnChangeEntity(Tile& tile, Entity& entity) override;
    void OnChangeEntity(Tile& start, Tile& end, Entity& entity) override;
    std::vector<Ref<Entity>> MoveEntities(Tile& toTile, const std::vector<Ref<Entity>>& moveEntities) override;
    virtual Task<> OnMoveEntities(Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> moveEntities);
    Task<> OnMoveEntitiesAsync(Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> moveEntities) override;
    Task<> OnHitEntity(Tile& tile, Entity& entity, HitType hitType) override;
    Task<> OnMove(Tile& dropFromTile, Tile& tile) override;
    Task<> OnMoveOnly(Entity& entity, Tile& dropFromTile, Tile& tile) override;
    Task<> OnConvert(Tile& tile, Entity& entity, Ptr<Entity> previousEntity) override;
    Task<> OnCreateBooster(Tile& tile, Entity& entity, Ptr<Entity> previousEntity, CreateBoosterReason reason) override;

    void AddScore(int addedScore) override;
    void AddMatchScore(int matchedCount, int combo, int destroyedScore, const std::vector<Tile*>& tiles, Ptr<Entity> entity) override;
    void AddScoreWithList(int addedScore, const std::vector<Tile*>& tiles, Ptr<Entity> entity);
    void AddScoreOnSimulation(int score, const std::string& commentForLog) override;

    // ---- copies and interrupted levels

    /// A copy to try things out on. Its board is set up already, so copying tells nobody anything, and nobody hears the copy's events yet.
    Ref<IPlayGameController> Clone() const override;
    void CopyColorFrom(const IPlayGameController& from) override;
    void CloneTilesFrom(const IPlayGameController& from) override;
    void SavePlay() override;
    void RecoverPlay() override;

protected:
    /// With a seed of -1 the level is another one each time.
    PlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, int seed);
    PlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, Ref<const Configuration> config, int seed);
    PlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, Ref<ISolverListener> solverListener, int seed);
    PlayGameController(const PlayGameController& other);

    /// A new controller of the same class, by its copy constructor: `return New<MyController>(*this);`
    virtual Ref<PlayGameController> Copy() const = 0;

    void OnLoadStarted() override;
    void InitializeAfterCreateEntity() override;
    void OnLoadCompleted() override;
    void OnCreateTile(Tile& tile) override;
    void OnCreateMission(Mission& mission) override;

    virtual void CalculateDynamicDifficultyInternal();

    /// What a match is worth beyond its pieces.
    virtual int CalculateMatchScore(int matchedCount, int combo) const { return 0; }

    const Ref<const Configuration>& CurrentConfiguration() const { return currentConfiguration; }

private:
    /// Calls the view, if there is one. What fails there is the view's own trouble.
    template <class Call> void Tell(Call&& call, std::source_location where = std::source_location::current())
    {
        if (IPlayGameView* shown = view.IfAlive()) Engine::Guard([&] { call(*shown); }, where);
    }

    /// An operation of the view.
    template <class Call> Task<> Show(Call&& call)
    {
        IPlayGameView* shown = view.IfAlive();
        return shown ? call(*shown) : Task<>::Done();
    }

    template <class Report> void TellMissions(Tile& tile, Entity& entity, Report&& report);
    Task<> ShowDestroyedEntity(Tile& tile, Entity& destroyedEntity, bool ignoreEffect);
    void InitializeCurrentCameraDetailParameter();
    void AddTimeBombMove(int moveToAddCount);

    Engine::Clock clock;
    Weak<IPlayGameView> view;
    GildrakeRandom random;
    int seed;
    SubjectManager subjectManager;
    Engine::Cancellation cancellation;
    Ref<const Configuration> currentConfiguration;
    Ref<ISolverListener> solverListener;
    Ref<INarrownessCalculator> narrownessCalculator;

    GameStates states; // copies of the game's: what changes in them is this level's
    std::vector<Ref<GameState>> currentStates; // some of these, the current one last

    int usedMove = 0, score = 0, continueCount = 0, lockCascade = 0, failCount = 0, winStreakCount = 0;
    int undecidedMoves = 0; // swaps and merges that are still shown: each may spend a move. A copy has none.
    int64_t frameCount = 1;
    bool isCloned = false, isLoadCompleted = false, needCalculateDynamicDifficulty = false;
    DynamicDifficulty currentDynamicDifficulty = DynamicDifficulty::NORMAL;

    CameraDetailParameter* currentCamera = nullptr; // a stage of the level's camera setting
    mutable std::optional<std::vector<Tile*>> playingTiles; // those in the window, until it moves
    std::shared_ptr<const std::vector<int>> dropEndTiles;
};

}
