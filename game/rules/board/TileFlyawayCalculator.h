#pragma once

#include "game/rules/board/FlyawayPriority.h"

namespace Custom
{

/// Rates tiles as targets of flyers.
struct TileFlyawayCalculator
{
    /// The target is the entity that a flyer should hit there, null when there is none worth it.
    static FlyawayPriority GetTilePriority(IPlayGameController& controller, Tile& tile, Entity*& targetEntity);

    /// Under a treasure the tiles are wanted more, so that flyers clear its way.
    static void AfterCalculateTilePriorities(IPlayGameController& controller, Tile& currentTile);

    static bool CanFlyAway(const Tile& tile);
};

}
