#pragma once

#include "match3/play/AfterMatchStep.h"
#include "match3/play/PlayGameState.h"

namespace Gildrake
{

/// The play state of games in which groups are tapped: nothing matches by itself.
class SameMatchPlayGameState : public PlayGameState
{
public:
    SameMatchPlayGameState() : SameMatchPlayGameState(GameStateIndex::PLAY, true) {}

    Ref<GameState> Clone() const override { return New<SameMatchPlayGameState>(*this); }

    /// Finds the groups anew, and has the view show them.
    static void UpdateConnectedTiles(IPlayGameController& controller);

protected:
    SameMatchPlayGameState(GameStateIndex index, bool canHandleInput) : PlayGameState(index, canHandleInput) {}

    void FindMatch(IPlayGameController& controller) override;
    void ExecuteInteractionInfos(IPlayGameController& controller, const Interactions& interactions) override;
};

/// Finds the groups anew after a move.
class CheckColorConnectedStep final : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
};

}
