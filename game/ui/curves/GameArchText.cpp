/*
 * Turns the characters of an arched text, normally by leaving it to the base class. When the log
 * level lets verbose lines through, it does the turning itself, so that each corner can be logged
 * before and after.
 */
#include "game/ui/curves/GameArchText.h"

#include "game/Prelude.h"

#include <fmt/ranges.h>

REGISTER(GameArchText)

void GameArchText::Turn(TextCharacter& character, size_t index, Vector2 pivot, float angle) const
{
    if (Q7NLogger::CurrentLogLevel() > LogLevel::Verbose) return ArchText::Turn(character, index, pivot, angle);
    Q7NLogger::Log("[{0}] Angle: {1}", index, angle);
    for (Vector3& corner : character.corners)
    {
        const Vector2 turned = RotatePoint(corner, pivot, angle);
        Q7NLogger::Log("[{0}] Rotate: {1} ---({2})---> {3}", index, std::tuple(corner.x, corner.y, corner.z), std::pair(pivot.x, pivot.y),
                       std::pair(turned.x, turned.y));
        corner = turned;
    }
}
