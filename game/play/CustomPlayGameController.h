#pragma once

#include "engine/core/Event.h"
#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/data/BoosterType.h"
#include "game/levels/LevelRecords.h"
#include "game/play/BonusCoins.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

class ICustomPlayGameView;
class LevelEffects;
class ShuffleCounter;

/// A level of this game in play: the framework's, with its opening, the hooks of the running events, the hint at the hammer, and the
/// bonus time after a clear.
class CustomPlayGameController : public PlayGameController, public IHintsAtHammer, public ICountsShuffles
{
public:
    explicit CustomPlayGameController(IGameInitializer& initializer, Ptr<IPlayGameView> view, int seed = -1);
    CustomPlayGameController(const CustomPlayGameController& other);
    ~CustomPlayGameController() override;

    Ptr<ICustomPlayGameView> CustomView() const; // empty for another game's view, too
    const Ref<PlayPageParam>& Param() const { return param; }
    bool IsStarted() const { return isStarted; } // the opening is over
    Event<> OnStarted;
    int ShuffleCount() const override;

    // ---- the course of the level

    /// Begins with the opening; the first states follow it.
    void StartGame() override;
    void ContinueGame(int moveToAddCount) override;
    void PushState(StateEntry next) override;
    void PopState(StateResult result = {}) override;
    void OnTurn(); // it is the player's again
    void OnGameEnd(bool isWin, bool isForced) override;
    void DestroySelf() override;
    void RecoverPlay() override;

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
    void SetBonusCoin(int value) { bonusCoin = std::clamp(value, 0, BonusCoins::Most); }
    void StartBonusTime();
    void StopBonusTime(); // pays out what is left, and ends the board
    void SkipBonusTime(); // the same, also before it has begun; nothing when it is over
    Task<> WaitBonusTimeView();
    void OnEndBonusTime();

    void LogDebugInfo();

protected:
    Ref<PlayGameController> Copy() const override { return New<CustomPlayGameController>(*this); }
    void OnLoadCompleted() override;
    void InitializeAfterLoadGlobalSettings() override;
    int CalculateMatchScore(int matchedCount, int combo) const override { return 5 * matchedCount * combo * (matchedCount - 3); }

private:
    Task<> StartGameAsync();
    void QueueLesson();
    void CheckAndShowFreeUnlockBooster();
    Task<> WaitForDestroyed(Tile& tile, Entity& destroyedEntity, Task<> shown);
    void OnDestroyed(Tile& tile, Entity& destroyedEntity);
    void OnDestroyBonusPiece(Tile& tile, Entity& entity);

    /// Says it to who acts on it for the player. A copy has nobody.
    template <class... Args> void Tell(void (LevelEffects::*event)(Args...), std::type_identity_t<Args>... args);

    Ref<LevelEffects> effects;
    Ref<PlayPageParam> param;
    Ref<ShuffleCounter> shuffleCounter;
    std::vector<BoosterType> usedBoosters;
    int bonusCoin = 0;
    bool isStarted = false, usedHammer = false;
};

}
