/*
 * Swaps the movable entities of two tiles, and runs several abilities as one. The swap changes the
 * model first and then starts both movements; the group passes the same targets to its members and
 * ends when all of them have.
 */
#include "match3/abilities/SwitchAbility.h"

#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

/// What covers several tiles would leave just one of them.
static bool CanSwitch(const Tile& tile)
{
    const IRect* rect = tile.GetMovableRect();
    return tile.CanMove() && (!rect || rect->IsOneCell());
}

bool SwitchAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // The count is tested first; Run tests it again before it takes both tiles.
    return targets.size() == 2 &&
           std::ranges::all_of(targets, [&](const Tile* tile) { return CanSwitch(*tile) && controller.IsInsideCurrentCamera(*tile); });
}

Task<> SwitchAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    if (targets.size() != 2) co_return;
    Tile &first = *targets[0], &second = *targets[1];
    SetTileOnActivated(&first);

    // The first tile must be emptied before anything moves in. MoveEntities then hands back what
    // stood on the second, which goes to the first.
    const std::vector<Ref<Entity>> fromFirst = first.DetachCanMoveEntities();
    const std::vector<Ref<Entity>> fromSecond = controller.MoveEntities(second, fromFirst);
    controller.MoveEntities(first, fromSecond);
    MoveBySwitchAsync(controller, first, second, fromFirst).Start();
    MoveBySwitchAsync(controller, second, first, fromSecond).Start();
}

Task<> SwitchAbility::MoveBySwitchAsync(IPlayGameController& controller, Tile& fromTile, Tile& toTile, std::vector<Ref<Entity>> entities)
{
    co_await controller.OnMoveEntitiesAsync(fromTile, toTile, std::move(entities));
    // Only after the wait, so that the tile is not marked while its entities are still moving.
    toTile.SetChecked(true);
}

MultiAbility::MultiAbility(const MultiAbility& other) : Ability()
{
    // Cloned, so that the two groups share no member.
    for (const Ref<Ability>& ability : other.abilities) abilities.push_back(ability->Clone());
}

bool MultiAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    // An empty group counts as usable.
    return std::ranges::all_of(abilities, [&](const Ref<Ability>& ability) { return ability->CanUseAbility(controller, targets); });
}

Task<> MultiAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    std::vector<Task<>> runs;
    for (const Ref<Ability>& ability : abilities) runs.push_back(ability->Run(controller, targets));
    co_await All(std::move(runs));
}

}
