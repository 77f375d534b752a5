#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/AfterPlayGameState.h"

namespace Custom
{

/// What the board does by itself after each move, in this order.
enum class AfterMove {
    CloseSpecialHitSpreaders,
    CloseNormalPieceSpreaders,
    TurnChange,
    EveryAfterPlay,
    Shuffle,
    Boosters,
    WinStreakBoosters,
    SaveGame,
    CharacterBooster,
    EveryAfterCharacterBooster,
    ResetAfterCharacterBooster
};

/// Each game definition gets steps of its own, so an entry makes one:
///     static const ListEntry shuffles(AfterMoveSteps, AfterMove::Shuffle, New<CustomCheckShuffleStep>);
inline Handlers<Ref<AfterMatchStep>(), AfterMove> AfterMoveSteps;

/// A level's own step of this class; null when it has none.
template <class Step> Step* FindAfterMoveStep(const IPlayGameController& controller)
{
    const auto state = controller.States().find(GameStateIndex::AFTER_PLAY);
    const auto* afterPlay = state == controller.States().end() ? nullptr : dynamic_cast<const AfterPlayGameState*>(state->second.Get());
    if (!afterPlay) return nullptr;
    for (const Ref<AfterMatchStep>& step : afterPlay->Steps())
        if (Step* found = dynamic_cast<Step*>(step.Get())) return found;
    return nullptr;
}

}
