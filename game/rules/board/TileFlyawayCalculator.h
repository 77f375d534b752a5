#pragma once

#include "game/rules/board/FlyawayPriority.h"
#include "match3/model/EntityIndex.h"

namespace Custom
{

/// Rates tiles as targets of flyers.
struct TileFlyawayCalculator
{
    /// The target is the entity that a flyer should hit there, null when there is none worth it.
    static FlyawayPriority GetTilePriority(IPlayGameController& controller, Tile& tile, Entity*& targetEntity);

    /// Under a treasure the tiles are wanted more, so that flyers clear its way.
    static void AfterCalculateTilePriorities(IPlayGameController& controller, Tile& currentTile);

    /// Has all playing tiles rate themselves, as after each turn.
    static void RateAll(IPlayGameController& controller);

    static bool CanFlyAway(const Tile& tile);

    struct EntityRating
    {
        FlyawayPriority priority{FlyawayPriorityGroup::None};
        bool allowNextCalculate = false; // the entities below it count too
    };

    /// What an entity is worth by itself. Nothing for those that flyers do not care about.
    static std::optional<EntityRating> RateEntity(IPlayGameController& controller, Tile& tile, Entity& entity);
    static bool IsValidTarget(EntityIndex index);

    /// A blocker that no movable piece can reach is wanted more.
    static FlyawayPriority RateByNeighbours(const Tile& tile);

    /// All tiles through which a piece from there can fall.
    static std::vector<Tile*> TilesBelow(IPlayGameController& controller, const Tile& tile);
};

}
