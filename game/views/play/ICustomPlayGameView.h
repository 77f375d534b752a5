#pragma once

#include "engine/drawing/Sprite.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/GameEndResult.h"

namespace Custom
{

/// The page of the level, as its view tells it what happens.
class IGameListener
{
public:
    virtual void OnInitialize(IPlayGameController& controller) {}
    virtual bool IsFromEdit() const = 0;

    /// The picture that cuts what moves over the board's edge; empty when the view is to make one from the board.
    virtual Ref<Sprite> GetMaskSprite() { return nullptr; }
    virtual void OnMove() {}
    virtual void OnEndMoveCamera() {}
    virtual void OnCombo(int comboCount) {}
    virtual void OnShuffle() {}
    virtual void OnContinueGame(int addMoveCount) = 0;
    virtual void OnGameEnd(GameEndResult result) = 0;

protected:
    ~IGameListener() = default;
};

/// What the play view of this game can do beyond that of the framework, as the level's page and controller ask it. A controller
/// without such a view plays without all of this.
class ICustomPlayGameView : public IInitializedView
{
public:
    /// Before the level is loaded, and after.
    virtual void Initialize(IPlayGameController& controller, IGameListener& gameListener) = 0;
    virtual void InitializeAfterLoad() = 0;
    virtual bool IsLoadCompleted() const = 0;

    // ---- the opening
    virtual Task<> ShowBeforeStart() = 0;
    virtual bool IsAnimBeforeStart() const = 0; // while it runs
    virtual void OnInitialPushedState(IPlayGameController& controller, const PlayPageParam& playPageParam) = 0;

    // ---- in play
    virtual Task<> AddMoveAsync(PlayGameController& controller, int additionalMove) = 0; // adds them when the badge arrives
    virtual Task<> OnContinueGame(int addMoveCount) = 0;
    virtual Task<> WaitForMissionsToFinishMoving() = 0;
    virtual void ShowCharacterSpecialAnimationIfCan() = 0;
    virtual void DrawGoals() = 0; // when the board has come to rest
    virtual Task<> TellNoMoreMatches() = 0; // and none can be mixed: the level is lost

    // ---- bonus time
    virtual void OnStartBonusTime(int coinCount) = 0;
    virtual Task<> OnDestroyBonusPiece(Tile& tile, int coinCount) = 0;
    virtual void OnEndBonusTime(int coinCount) = 0;
    virtual int BonusTimeAnimateCount() const = 0; // of coins that are on their way

    virtual void DebugLog() const = 0;

protected:
    ~ICustomPlayGameView() = default;
};

}
