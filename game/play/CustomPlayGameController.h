#pragma once

#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/data/BoosterType.h"
#include "game/levels/LevelRecords.h"
#include "game/play/InGameEvents.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

class ICustomPlayGameView;
class ShuffleCounter;

/// A level of this game in play: the framework's, with its opening, the hooks of the running events, the hint at the hammer, and the
/// bonus time after a clear.
class CustomPlayGameController : public PlayGameController, public IHintsAtHammer, public ICountsShuffles
{
public:
    static constexpr int StartBonusCoin = 20, HardStartBonusCoin = 100, SuperHardStartBonusCoin = 200, MaxBonusCoin = 999;

    explicit CustomPlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, int seed = -1);
    CustomPlayGameController(const CustomPlayGameController& other);
    ~CustomPlayGameController() override;

    Ptr<ICustomPlayGameView> CustomView() const; // empty for another game's view, too
    const Ref<PlayPageParam>& Param() const { return param; }
    bool IsStarted() const { return isStarted; } // the opening is over
    int ShuffleCount() const override;
    std::string GetCurrentInfoString() const;

    // ---- the course of the level

    /// Begins with the opening; the first states follow it.
    void StartGame() override;
    void ContinueGame(int moveToAddCount) override;
    void PushState(GameStateIndex nextStateIndex, std::any stateParam = {}) override;
    void PopState(std::any result = {}) override;
    void OnGameEnd(bool isWin, bool isForced) override;
    void DestroySelf() override;
    void RecoverPlay() override;

    /// The page is left: the hooks end too.
    virtual void Dispose();

    // ---- in play

    void OnChangeAllowedMove(int newAllowedMove) override;
    Task<> SendDestroyEntity(Tile& tile, Entity& destroyedEntity, bool ignoreMission, bool ignoreEffect, HitType hitType) override;
    int GetCascadingRate() override;

    /// Looks at coloured pieces anew: the board drops and matches.
    void CheckDropAndMatchForce();
    void CheckDropAndMatchForceByTiles(const std::vector<Tile*>& tiles);

    bool CanShowHammerHint() override;
    void OnUseBooster(BoosterType type);
    int TimesUsed(BoosterType type) const; // on this board, free ones too
    void UpdateBoosterHint();

    // ---- bonus time

    int BonusCoin() const { return bonusCoin; }
    void SetBonusCoin(int value) { bonusCoin = std::clamp(value, 0, MaxBonusCoin); }
    void StartBonusTime();
    void StopBonusTime(); // pays out what is left, and ends the board
    void SkipBonusTime(); // the same, also before it has begun; nothing when it is over
    Task<> WaitBonusTimeView();
    void OnEndBonusTime();

    /// What the player gets for a piece, drawn anew each time; 0 for all but special pieces.
    static int GetBonusCoinCount(const Entity* entity);

    // ---- the hooks of the running events; empty without a level

    template <class T> static Ptr<T> GetInGameEvent()
    {
        return inGameEventController.Get() ? inGameEventController->GetInGameEvent<T>() : nullptr;
    }
    static InGameCounts SaveInGameEvents() { return inGameEventController.Get() ? inGameEventController->Save() : InGameCounts(); }

    void LogDebugInfo();

protected:
    Ref<PlayGameController> Copy() const override { return New<CustomPlayGameController>(*this); }
    void OnLoadCompleted() override;
    void InitializeAfterLoadGlobalSettings() override;
    int CalculateMatchScore(int matchedCount, int combo) const override { return 5 * matchedCount * combo * (matchedCount - 3); }

private:
    void CheckInGameEvent();
    Task<> StartGameAsync();
    void QueueLesson();
    void CheckAndShowFreeUnlockBooster();
    Task<> TryShowBoosterTutorial();
    Task<> WaitForDestroyed(Tile& tile, Entity& destroyedEntity, Task<> shown);
    void OnDestroyed(Tile& tile, Entity& destroyedEntity);
    void OnDestroyBonusPiece(Tile& tile, Entity& entity);

    [[clang::no_destroy]] static inline Ref<InGameEventController> inGameEventController;
    Ref<PlayPageParam> param;
    Ref<ShuffleCounter> shuffleCounter;
    std::vector<BoosterType> usedBoosters;
    int customLogCallCount = 0, bonusCoin = 0;
    bool isStarted = false, usedHammer = false;
};

}
