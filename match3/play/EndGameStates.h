/*
 * Declares the phases that follow a finished move or a finished level. They do their work on
 * entering and leave the other required hooks empty, so input that arrives while one of them is on
 * top has no effect. Winning and losing share one template, which differs only in its index and in
 * the result it reports.
 */
#pragma once

#include "match3/play/GameState.h"

namespace Gildrake
{

/// Shows the last move's combo, and goes on with the next turn. Entered with the combo.
class ShowComboGameState : public GameState
{
public:
    ShowComboGameState() : GameState(GameStateIndex::SHOW_COMBO) {}

    // A plain copy is enough, since the state has no fields of its own that change in play.
    Ref<GameState> Clone() const override { return New<ShowComboGameState>(*this); }
    void OnEnterState(IPlayGameController& controller, const StateEntry& entry) override;
    void OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result) override {}
    void OnLeaveState(IPlayGameController& controller) override {}
    void HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles) override {}

private:
    // Holds the controller by reference across the wait, so the controller must outlive the task.
    Task<> ShowCombo(IPlayGameController& controller, int combo);
};

/// The level is over. It stays on top.
template <GameStateIndex StateIndex, bool IsWin> class EndGameState : public GameState
{
public:
    EndGameState() : GameState(StateIndex) {}

    // Inside the template the bare name means this very combination, so a copied success state
    // stays a success state.
    Ref<GameState> Clone() const override { return New<EndGameState>(*this); }
    void OnEnterState(IPlayGameController& controller, const StateEntry& entry) override;
    void OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result) override {}
    void OnLeaveState(IPlayGameController& controller) override {}
    void HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles) override {}
};

using SuccessGameState = EndGameState<GameStateIndex::SUCCESS, true>;
using FailGameState = EndGameState<GameStateIndex::FAIL, false>;

}
