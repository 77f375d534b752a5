/*
 * Runs the phases that close a move or a level. The combo phase waits for the view and then pops
 * itself, while the end phases report the result once and stay.
 */
#include "match3/play/EndGameStates.h"

#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

void ShowComboGameState::OnEnterState(IPlayGameController& controller, const StateEntry& entry)
{
    // Entered without a parameter, the state shows a combo of 0.
    const auto* shown = entry.Given<ShowComboParam>();
    // Started and not awaited, so entering returns while the view may still be showing.
    ShowCombo(controller, shown ? shown->combo : 0).Start();
}

Task<> ShowComboGameState::ShowCombo(IPlayGameController& controller, int combo)
{
    if (const Ptr<IPlayGameView> view = controller.View()) co_await view->OnShowCombo(combo);
    // Without a view this comes at once. Nothing else in this state pops it, so skipping it would
    // leave the level stuck here.
    controller.PopState();
}

template <GameStateIndex StateIndex, bool IsWin>
void EndGameState<StateIndex, IsWin>::OnEnterState(IPlayGameController& controller, const StateEntry& entry)
{
    const auto* fail = entry.Given<FailParam>();
    controller.OnGameEnd(IsWin, fail && fail->isForced);
}

// The template's body is visible only in this file, so each combination in use needs its line
// here.
template class EndGameState<GameStateIndex::SUCCESS, true>;
template class EndGameState<GameStateIndex::FAIL, false>;

}
