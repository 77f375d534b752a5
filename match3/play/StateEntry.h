#pragma once

#include "engine/core/Describe.h"
#include "match3/play/IInteraction.h"

#include <variant>

namespace Gildrake
{

NAMED_ENUM(GameStateIndex, NONE, READY, PLAY, AFTER_PLAY, FAIL, SUCCESS, BONUS, SHOW_COMBO, DROP)

// What a state may be entered with. Each has a type of its own, which names the state, so that none is given another's.

/// The play state begins with these moves; with none of them, in the next frame. Without this it looks at the board at once.
struct PlayParam
{
    static constexpr GameStateIndex State = GameStateIndex::PLAY;
    Interactions interactions;
};

/// When the pass is no turn: at the start of a level, after a continue, after a booster.
struct AfterPlayParam
{
    static constexpr GameStateIndex State = GameStateIndex::AFTER_PLAY;
    bool timePaused;
};

struct ShowComboParam
{
    static constexpr GameStateIndex State = GameStateIndex::SHOW_COMBO;
    int combo;
};

struct FailParam
{
    static constexpr GameStateIndex State = GameStateIndex::FAIL;
    bool isForced; // not by play
};

/// The state that comes next, and with what:
///     controller.PushState(GameStateIndex::READY);
///     controller.PushState(AfterPlayParam{.timePaused = true});
class StateEntry
{
public:
    using Param = std::variant<std::monostate, PlayParam, AfterPlayParam, ShowComboParam, FailParam>;

    StateEntry(GameStateIndex state) : state(state) {}
    template <class P> requires std::same_as<const GameStateIndex, decltype(P::State)>
    StateEntry(P given) : state(P::State), param(std::move(given))
    {}

    GameStateIndex State() const { return state; }
    /// Null for a state that was entered without.
    template <class P> const P* Given() const { return std::get_if<P>(&param); }

private:
    GameStateIndex state;
    Param param;
};

/// What a play state came to, for the state below it.
struct PlayGameStateResult
{
    bool stateChanged; // an interaction was executed or a piece fell
    int combo; // the frames in which interactions were executed
};
using StateResult = std::optional<PlayGameStateResult>; // other states have none

}
