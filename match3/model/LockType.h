#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// What work holds a tile.
enum class LockType : int {
    Default,
    Common,
    Ability,
    Move,
    Shuffle,
    Rainbow,
    Collect,
    Conveyor,
    Hit,
    Match,
    Interaction,
    SetEntity,
    HideOrRestore,
    Custom = 9999
};
DESCRIBE_ENUM(LockType, Default, Common, Ability, Move, Shuffle, Rainbow, Collect, Conveyor, Hit, Match, Interaction, SetEntity,
              HideOrRestore, Custom)
}
