#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// The eight directions, clockwise from below. Rows grow upwards.
NAMED_ENUM(Direction, NONE = std::numeric_limits<int>::min(), DOWN = 0, DOWN_LEFT, LEFT, UP_LEFT, UP, UP_RIGHT, RIGHT, DOWN_RIGHT, LENGTH)

constexpr bool IsReal(Direction direction) { return direction >= Direction::DOWN && direction < Direction::LENGTH; }
constexpr bool IsStraight(Direction direction) { return IsReal(direction) && int(direction) % 2 == 0; }

/// The turns take straight directions only. For what has no answer all three log a warning and give DOWN.
Direction Opposite(Direction direction);
Direction NextClockwise(Direction direction);
Direction NextCounterclockwise(Direction direction);

}
