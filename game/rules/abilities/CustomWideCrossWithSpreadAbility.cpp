/*
 * Clears along eight arms that lead away from a block of two by two tiles, two arms to each side.
 * GetTileGroups builds a group for each arm, and Run decides about spread from the first group
 * before it hits them all.
 */
#include "game/rules/abilities/CustomWideCrossWithSpreadAbility.h"

#include "match3/model/IPlayGameController.h"

namespace Custom
{

std::vector<TileGroup> CustomWideCrossWithSpreadAbility::GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // The anchor must not be null, but its neighbours may be.
    Tile *anchor = targets.at(0), *right = anchor->Right(), *up = anchor->Up(), *upRight = anchor->UpRight();
    const std::pair<Tile*, Direction> arms[] = {{anchor, Direction::LEFT},   {up, Direction::LEFT},   {right, Direction::RIGHT},
                                                {upRight, Direction::RIGHT}, {up, Direction::UP},     {upRight, Direction::UP},
                                                {anchor, Direction::DOWN},   {right, Direction::DOWN}};
    std::vector<TileGroup> groups;
    // An arm whose start lies off the board is left out, so there may be fewer than eight groups.
    for (const auto& [start, direction] : arms)
        if (start) groups.push_back(CreateTileGroup(controller, *start, direction));
    return groups;
}

Task<> CustomWideCrossWithSpreadAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    if (targets.empty()) co_return;
    FireOnFirst(targets);
    std::vector<TileGroup> groups = GetTileGroups(controller, targets);
    // There is a first group, because the first arm starts on the anchor itself.
    MergeSpread(std::ranges::any_of(groups.front().affectedTiles, &Tile::CanInfectSpread));
    HitGroups(controller, std::move(targets), std::move(groups));
}

}
