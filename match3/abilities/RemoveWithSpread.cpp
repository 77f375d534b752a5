/*
 * Hits groups of tiles and carries spread along them. Run gets the groups from GetTileGroups, and
 * HitGroups flattens them into one list without repeats. AffectTiles then calls back with a tile,
 * which is hit with the spread state of the first group that holds it.
 */
#include "match3/abilities/RemoveWithSpread.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/TileSearchUtility.h"

using namespace Engine;

namespace Gildrake
{

TileGroup RemoveWithSpread::CreateTileGroup(IPlayGameController& controller, const Tile& target, Direction direction, int limit)
{
    TileGroup group{.isLine = true};
    TileSearchUtility::FindAdjacentTile(controller, target, direction, group.affectedTiles, limit);
    return group;
}

Task<> RemoveWithSpread::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    if (targets.empty()) co_return;
    FireOnFirst(targets);
    HitGroups(controller, targets, GetTileGroups(controller, targets));
}

void RemoveWithSpread::HitGroups(IPlayGameController& controller, std::vector<Tile*> targets, std::vector<TileGroup> tileGroups)
{
    std::vector<Tile*> affected;
    for (TileGroup& group : tileGroups)
    {
        group.hasSpread = HasSpread();
        for (Tile* tile : group.affectedTiles)
            if (std::ranges::find(affected, tile) == affected.end()) affected.push_back(tile);
    }

    const auto hit = [this, &controller, groups = std::move(tileGroups)](Tile& tile) mutable
    {
        const auto holds = [&](const TileGroup& each) { return std::ranges::count(each.affectedTiles, &tile) > 0; };
        TileGroup& group = *std::ranges::find_if(groups, holds);
        // The state sticks to the group, so the order of the hits counts: in an arm of four whose
        // second tile can infect, the first is hit without spread and the other three with it. The
        // tile is asked before its own hit.
        if (group.isLine && !group.hasSpread) group.hasSpread = tile.CanInfectSpread();
        tile.Hit(controller, HitType(), HittingAbility(), group.hasSpread).Start();
    };
    AffectTiles(controller, *this, std::move(targets), std::move(affected), KeepFromDropping, hit).Start();
}

}
