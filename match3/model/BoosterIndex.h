#pragma once

#include "engine/core/Describe.h"

namespace Gildrake
{

/// What a level can begin with, or go on with.
NAMED_ENUM(BoosterIndex, START_WITH_LINE_PIECE = 1, START_WITH_BOMB_PIECE, START_WITH_RAINBOW_PIECE, START_WITH_LINE_AND_BOMB_PIECE,
           DOUBLE_FLYER)

}
