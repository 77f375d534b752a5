#pragma once

#include "game/data/EventStanding.h"
#include "game/levels/CurrentGameData.h"

namespace Custom
{

/// While the player has a cup, the yellow pieces of the map's levels are trophies. Whatever shows that colour there goes by this.
inline bool YellowIsTrophies() { return EventStanding::HasTrophies && CurrentGameData::PlayParam() && CurrentGameData::Kind().isOfTheMap; }

}
