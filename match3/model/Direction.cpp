/*
 * Turns directions by adding to their number modulo 8, where 2 is a quarter turn and 4 a half.
 */
#include "match3/model/Direction.h"

using namespace Engine;

namespace Gildrake
{

// The default argument is evaluated at the call, so the location names the turn that failed.
static Direction NoAnswer(Direction direction, std::source_location where = std::source_location::current())
{
    return Guard([&]() -> Direction { throw std::invalid_argument(NameOf(direction)); }, where);
}

Direction Opposite(Direction direction) { return IsReal(direction) ? Direction((int(direction) + 4) % 8) : NoAnswer(direction); }
Direction NextClockwise(Direction direction) { return IsStraight(direction) ? Direction((int(direction) + 2) % 8) : NoAnswer(direction); }
Direction NextCounterclockwise(Direction direction)
{
    // Adding 6 instead of taking 2 away keeps the sum from going negative: DOWN, 0, becomes 6,
    // RIGHT.
    return IsStraight(direction) ? Direction((int(direction) + 6) % 8) : NoAnswer(direction);
}
}
