#pragma once

#include "match3/play/GameState.h"

namespace Gildrake
{

/// Waits for the player, at the bottom of the stack all through the level. It turns his input into a play state, and judges the
/// turn when the states above it have ended.
class ReadyGameState : public GameState
{
public:
    ReadyGameState() : GameState(GameStateIndex::READY) {}

    Ref<GameState> Clone() const override;

    /// An input is being turned into interactions; further ones are ignored.
    bool OnSwapOfMerge() const { return onSwapOfMerge; }

    void OnEnterState(IPlayGameController& controller, const StateEntry& entry) override { Initialize(controller); }
    void OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result) override;
    void OnLeaveState(IPlayGameController& controller) override {}
    void HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles) override;
    void UseAbility(IPlayGameController& controller, Ability& ability, const std::vector<Tile*>& tiles) override;

    static void SendStartNewTurn(IPlayGameController& controller);

protected:
    virtual void Initialize(IPlayGameController& controller);
    virtual void ShowCombo(IPlayGameController& controller, int combo);
    virtual Task<> Interact(IPlayGameController& controller, std::vector<Tile*> tiles);

    void SetOnSwapOfMerge(bool value) { onSwapOfMerge = value; }

private:
    bool useAbility = false, onSwapOfMerge = false;
    int lastCombo = 0;
};

}
