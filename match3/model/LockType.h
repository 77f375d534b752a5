#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// What work holds a tile.
NAMED_ENUM(LockType, Default, Common, Ability, Move, Shuffle, Rainbow, Collect, Conveyor, Hit, Match, Interaction, SetEntity, HideOrRestore,
           Custom = 9999)
}
