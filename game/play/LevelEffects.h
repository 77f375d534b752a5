#pragma once

#include "match3/play/PlayGameController.h"

namespace Custom
{

/// What a board means to its player: coins, a saved game, hints, a companion who collects. The level tells it what happens there. A copy
/// of the level, on which a solver tries moves out, has none, and so it earns, saves and shows nothing.
class LevelEffects : public Object
{
public:
    explicit LevelEffects(PlayGameController& level) : level(level) {}

    void OnPushState(GameStateIndex next);
    void OnPopState(StateResult& result);
    void OnTurn(); // it is the player's again
    void OnChangeAllowedMove(int newAllowedMove);
    void OnDestroyEntity(Tile& tile, Entity& destroyedEntity);
    void OnContinue() { Save(); }
    void OnGameEnd(bool isWin, bool isForced);
    void OnBonusCoin(int earned); // until now
    void OnEndBonusTime(int earned);
    void UpdateBoosterHint();

private:
    void Save();
    std::string Info() const;

    PlayGameController& level; // which owns it
    int stateChanges = 0; // numbers them in the log
};

}
