#pragma once

#include "game/rules/Common.h"

namespace Custom
{

struct GildrakeCustomExtension
{
    /// Whether a mission still needs such an entity.
    static bool HasRemainMission(const Entity& entity, const IGameController& controller);

    /// Whether the player has to spread something over the board.
    static bool HasSpreadMission(const IGameController& controller);
};

}
