#pragma once

#include "engine/core/OrderedList.h"
#include "game/Prelude.h"
#include "match3/play/AfterMatchStep.h"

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
inline OrderedList<Ref<AfterMatchStep>(), AfterMove> AfterMoveSteps;

}
