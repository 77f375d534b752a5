#pragma once

#include "game/rules/Common.h"

namespace Custom
{

struct GildrakeCustomExtension
{
    /// Whether a mission still needs such an entity.
    static bool HasRemainMission(const Entity& entity, const IGameController& controller);

    /// False on the further tiles of an entity that covers several.
    static bool IsOnRoot(const Entity& entity, const Tile& tile);

    /// Whether the player has to spread something over the board.
    static bool HasSpreadMission(const IGameController& controller);
    static const Mission* FindSpreadMission(const IGameController& controller);             // null when there is none
};

}
