#pragma once

#include "match3/play/StateEntry.h"

namespace Gildrake
{

class Ability;
class Entity;
class IPlayGameController;
class Tile;

/// A phase of a running level. The controller has one object for each index, and pushes and pops these same objects
/// all through the level, so a state sets itself up when it is entered. Only the top of the stack is updated and
/// takes input; what happens to entities is told to all.
class GameState : public Object
{
public:
    GameStateIndex Index() const { return index; }

    /// Called inside the push, with the state already on top.
    virtual void OnEnterState(IPlayGameController& controller, const StateEntry& entry) = 0;

    /// The state above was popped, and this is what it came to.
    virtual void OnRestoreState(IPlayGameController& controller, GameStateIndex previousStateIndex, const StateResult& result) = 0;
    virtual void OnLeaveState(IPlayGameController& controller) = 0;
    virtual void HandleUserInput(IPlayGameController& controller, const std::vector<Tile*>& tiles) = 0;

    /// The board is new to the state: loaded, copied, or its gravity has turned.
    virtual void InitializeAfterLoad(IPlayGameController& controller) {}
    virtual void Update(IPlayGameController& controller) {}
    virtual void UseAbility(IPlayGameController& controller, Ability& ability, const std::vector<Tile*>& tiles) {}
    virtual void OnDestroyEntity(Tile& tile, Entity& entity) {}
    virtual void OnHitEntity(Entity& entity) {}
    virtual void OnCreateEntity(Entity& entity) {}

    /// The state for a copy of the controller, which must share nothing with this one that changes in play.
    virtual Ref<GameState> Clone() const = 0;

    /// Ends what the state has running.
    virtual void Dispose() {}

protected:
    explicit GameState(GameStateIndex index) : index(index) {}

private:
    GameStateIndex index;
};

}
