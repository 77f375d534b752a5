/*
 * Abilities that put a new entity on the first target or grant moves. The entity is a clone,
 * either of the ability's own prototype or of one drawn from the level's mystery setting, so the
 * prototype can serve again. They take the first target with at(0), which throws on an empty list.
 */
#include "match3/abilities/CreateEntityAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

Task<> CreateEntityAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    SetTileOnActivated(targets.at(0));
    targets[0]->SetEntity(createdEntity->Clone());
    co_return;
}

Task<> CreateEntityAbilityWithDelay::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Tile& tile = *Ptr<Tile>(targets.at(0));
    SetTileOnActivated(&tile);
    const Ref<Entity> copy = createdEntity->Clone();
    tile.SetEntity(copy);
    // Without a view there is nothing to wait for, and the tile is not locked at all.
    if (!controller.View()) co_return;

    // Lives until the coroutine ends, which keeps the tile locked while the view shows the new
    // entity.
    const TileHold hold = tile.Hold(LockType::SetEntity);
    co_await Show(controller, [&](IPlayGameView& view) { return view.OnMakeEntity(tile, *copy, MakeEntityReason::CREATE); });
}

bool MysteryAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    return controller.GetGlobalSetting(GlobalSettingIndex::MYSTERY) != nullptr;
}

Task<> MysteryAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const auto* setting = controller.GetGlobalSetting<MysteryGlobalSetting>(GlobalSettingIndex::MYSTERY);
    if (!setting) co_return;
    SetTileOnActivated(targets.at(0));

    int accumulated = 0;
    std::vector<int> accumulatedCounts;
    // Turns weights into running totals: 20, 30 and 50 become 20, 50 and 100.
    for (const MysteryProbability& choice : setting->parameter.generatableEntities)
        accumulatedCounts.push_back(accumulated += choice.probability);
    // With no choices or a total of zero there is nothing to draw from, and the tile keeps what it
    // has.
    if (!CanSpawnMystery(accumulated, accumulatedCounts)) co_return;

    const int index = GetRandomIndex(controller, accumulated, accumulatedCounts);
    const Ref<Entity> copy = setting->parameter.generatableEntities[size_t(index)].entity->Clone();
    copy->OnCreateInGame(controller);
    targets[0]->SetEntity(copy);
}

// Picks the first total greater than the drawn number. With totals 20, 50 and 100, a draw of 19
// gives index 0 and a draw of 20 gives index 1. A choice of weight zero repeats the total before
// it and is never picked.
int MysteryAbility::GetRandomIndex(IPlayGameController& controller, int accumulated, const std::vector<int>& accumulatedCounts)
{
    const int drawn = controller.Random().Next(0, accumulated);
    const auto found = std::ranges::find_if(accumulatedCounts, [&](int count) { return count > drawn; });
    if (found == accumulatedCounts.end())
        throw std::invalid_argument(
            fmt::format("GetRandomIndex: INVALID VALUE: accumulated: {}, ({})", accumulated, fmt::join(accumulatedCounts, ",")));
    return int(found - accumulatedCounts.begin());
}

Task<> AddMoveAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    controller.AddAllowedMove(move);
    SetTileOnActivated(targets.at(0));
    co_return;
}

}
