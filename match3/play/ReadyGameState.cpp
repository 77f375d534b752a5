/*
 * Turns input and abilities into play states, and decides what comes next when a state above has
 * ended. Interact waits for the controller's interactions and pushes them as a PlayParam. When the
 * play state ends, OnRestoreState goes on to the after-play state, and on return from other states
 * it looks at success, failure and the next turn.
 */
#include "match3/play/ReadyGameState.h"

#include "match3/abilities/Ability.h"
#include "match3/matching/AbilityInteraction.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/AfterPlayGameState.h"
#include "match3/play/PlayEvents.h"

using namespace Engine;

namespace Gildrake
{

Ref<GameState> ReadyGameState::Clone() const { return New<ReadyGameState>(*this); }

void ReadyGameState::Initialize(IPlayGameController& controller)
{
    for (Tile* tile : controller.PlayingTiles()) tile->ClearAbilityResistance();
    useAbility = false;
    lastCombo = 0;
}

// Success is tested before failure, so a mission completed with the very last move still wins. A
// play state that changed nothing leads to no further state, unless an ability was used.
void ReadyGameState::OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result)
{
    if (previousStateIndex == GameStateIndex::PLAY)
    {
        if (!result) throw std::invalid_argument("DropAndMatchResult Not Found");
        if (useAbility) controller.PushState(AfterPlayParam{.timePaused = true});
        else if (result->stateChanged)
        {
            lastCombo = result->combo;
            controller.PushState(GameStateIndex::AFTER_PLAY);
        }
    }
    else if (controller.IsMissionCompleted()) controller.PushState(GameStateIndex::SUCCESS);
    else if (controller.AllowedMove() < 1) controller.PushState(GameStateIndex::FAIL);
    else if (lastCombo >= controller.Initializer().ShowComboCount()) ShowCombo(controller, lastCombo);
    else SendStartNewTurn(controller);
    Initialize(controller);
}

void ReadyGameState::HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles)
{
    Interact(controller, tiles).Start();
}

Task<> ReadyGameState::Interact(IPlayGameController& controller, std::vector<Tile*> tiles)
{
    if (onSwapOfMerge) co_return;
    // Raised before the wait, so that input arriving in the meantime finds it set and is dropped.
    onSwapOfMerge = true;
    const std::optional<Interactions> interactions = co_await controller.Interact(tiles);
    if (interactions) controller.PushState(PlayParam{*interactions});
    onSwapOfMerge = false;
}

void ReadyGameState::UseAbility(IPlayGameController& controller, Ability& ability, const std::vector<Tile*>& tiles)
{
    // OnRestoreState reads this when the play state ends, and Initialize then clears it.
    useAbility = true;
    controller.PushState(PlayParam{{AbilityInteraction::Get(Ref<Ability>(&ability), tiles)}});
}

void ReadyGameState::ShowCombo(IPlayGameController& controller, int combo)
{
    lastCombo = 0;
    controller.PushState(ShowComboParam{combo});
}

void ReadyGameState::SendStartNewTurn(IPlayGameController& controller)
{
    controller.GetSubjectManager().Send(&IPlayGameStartNewTurnEvent::OnStartNewTurn, controller);
}

}
