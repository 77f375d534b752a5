#pragma once

#include "engine/scene/Node.h"
#include "game/data/CurrentGameData.h"
#include "game/play/GameEndResult.h"
#include "match3/abilities/Ability.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

class CustomPlayGameController;

/// What a level asks of rooms that stand on top of it. Each installs its answer at start-up; a level is played without them.
struct PlayServices
{
    /// A solver, and some events, play with another number of moves than the level has.
    static inline void (*AdjustMoveCount)(CustomPlayGameController& controller) = [](CustomPlayGameController&) {};
};

}
