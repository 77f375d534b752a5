#pragma once

#include "engine/scene/Node.h"
#include "game/data/CurrentGameData.h"
#include "game/play/GameEndResult.h"
#include "match3/abilities/Ability.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

class CustomPlayGameController;

// What a level asks of rooms that stand on top of it. Each of them derives from its class here and installs itself in PlayServices at
// start-up; as they stand, a level is played without it.

/// Lessons within a level. While one runs it says what the player may touch.
class LevelTutorial : public Object
{
public:
    virtual bool CanShow(int level) const { return false; }
    virtual bool IsShowing() const { return false; }
    virtual void ShowInPlay(CustomPlayGameController& controller) {}

    /// What there is to say of pieces that are new on this board.
    virtual Task<> ShowGuides(CustomPlayGameController& controller) { return Task<>::Done(); }

    virtual bool IsProcessing() const { return false; }
    virtual bool CanPlay() const { return false; } // the player is to move
    virtual bool CanClickTile(int x, int y) const { return true; }
    virtual bool CanSelectTile(const Tile& tile, Ptr<Ability> ability) const { return true; }
    virtual bool CanSwapTile(const Tile& from, const Tile& to) const { return true; }
    virtual void EndInputWait() {} // a move was made
};

/// Saves the level that is played, so that it can go on after an interruption. The page has it as CurrentGameData::GameSaveManager.
class LevelSaver : public Object
{
public:
    virtual void Serialize(IPlayGameController& controller) = 0;
    virtual void OnRecovered() = 0; // nothing waits to be restored any more
    virtual void OnEndGame() = 0;
};

struct PlayServices
{
    [[clang::no_destroy]] static inline Ref<LevelTutorial> Tutorial = New<LevelTutorial>();

    /// A solver, and some events, play with another number of moves than the level has.
    static inline void (*AdjustMoveCount)(CustomPlayGameController& controller) = [](CustomPlayGameController&) {};
};

}
