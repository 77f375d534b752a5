/*
 * Declares a playable board view that fulfils the custom view interface with as little as it can.
 * Steps without a show of their own are empty or return a finished task, so callers that wait for
 * them go straight on. The load flag and the opening flag tell others when the board is usable.
 */
#pragma once

#include "engine/text/Text.h"
#include "game/play/ICustomPlayGameView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// The framework's board with a counter of moves: all that a level needs to be played.
class PlainPlayView : public View::PlayGameView, public ICustomPlayGameView
{
    DESCRIBE(PlainPlayView, View::PlayGameView, frame, moveLeftText, coinText)

public:
    using PlayGameView::Initialize;
    void Initialize(IPlayGameController& controller, IGameListener& gameListener) override;
    void InitializeAfterLoad() override;
    bool IsInitialized() const override { return isLoadCompleted; }
    bool IsLoadCompleted() const override { return isLoadCompleted; }
    Task<> ShowBeforeStart() override;
    bool IsAnimBeforeStart() const override { return isAnimBeforeStart; }
    void OnInitialPushedState(IPlayGameController& controller, const PlayPageParam& playPageParam) override {}
    Task<> AddMoveAsync(PlayGameController& controller, int additionalMove) override;
    Task<> OnContinueGame(int addMoveCount) override;
    Task<> WaitForMissionsToFinishMoving() override;
    void ShowCharacterSpecialAnimationIfCan() override {}
    // Start and end of bonus time show the amount in the same way, as nothing is animated in
    // between.
    void OnStartBonusTime(int coinCount) override { OnEndBonusTime(coinCount); }
    Task<> OnDestroyBonusPiece(Tile& tile, int coinCount) override { return Task<>::Done(); }
    void OnEndBonusTime(int coinCount) override;
    int BonusTimeAnimateCount() const override { return 0; }
    void DebugLog() const override {}

    void OnLoadCompleted() override;
    void OnChangeAllowedMove(int newAllowedMove) override;
    void OnGameEnd(bool isWin, int score, bool isForced) override;

private:
    Weak<Node> frame;
    Weak<Text> moveLeftText, coinText;
    // Set by Initialize and used without a check from loading to the end of the level.
    Weak<IGameListener> listener;
    // The number last shown. It is compared to recognise a move, and reported as the moves left
    // when the game ends.
    int showingMove = 0;
    // The first turns true at the end of OnLoadCompleted and false on each Initialize; the second
    // is true only while the board slides in.
    bool isLoadCompleted = false, isAnimBeforeStart = false;
};

}
