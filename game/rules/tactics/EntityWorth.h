#pragma once

#include "game/rules/board/FlyawayPriority.h"
#include "match3/model/EntityIndex.h"

namespace Custom
{

/// What an entity is worth to a flyer, by itself and where it stands.
struct EntityWorth
{
    FlyawayPriority priority;
    bool allowNextCalculate = false;                     // the entities below it count too

    /// Nothing for those that flyers do not care about.
    static std::optional<EntityWorth> Of(IPlayGameController& controller, Tile& tile, const Entity& entity);
    static bool IsValidTarget(EntityIndex index);        // whether it can be worth a hit at all

    /// A blocker that matches cannot reach is wanted more than others, though less than the rare ones.
    static FlyawayPriority ByNeighbours(const Tile& tile);

    /// All tiles through which a piece from there can fall.
    static std::vector<Tile*> TilesBelow(IPlayGameController& controller, const Tile& tile);
};

}
