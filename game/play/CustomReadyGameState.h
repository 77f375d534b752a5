#pragma once

#include "game/levels/PlayPageParam.h"
#include "match3/play/ReadyGameState.h"

namespace Custom
{

/// Waits for the player's move, and every few seconds looks whether the board still has what it takes to go on.
class CustomReadyGameState : public ReadyGameState
{
public:
    static constexpr float CheckSeconds = 3;

    Ref<GameState> Clone() const override { return New<CustomReadyGameState>(*this); }

    void OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result) override;
    void Update(IPlayGameController& controller) override;

    /// Nothing is locked, on its way or waiting to be searched for matches.
    static bool IsBoardStable(IPlayGameController& controller);

protected:
    void ShowCombo(IPlayGameController& controller, int combo) override;

private:
    void CheckStatus(IPlayGameController& controller);
    static bool IsMissionCompleted(IPlayGameController& controller);
    static void AssertBoardStable(IPlayGameController& controller);

    int restores = 0; // returns to the top; one can come inside another
    int comboCount = 0; // of the last cascade; shown after the steps that follow it
    float elapsedTime = 0; // on top, since the last look
};

}
