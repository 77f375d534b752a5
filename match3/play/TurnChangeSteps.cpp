/*
 * Finds the entities of a kind on the playing tiles and lets each change, with IsKind and Change
 * supplied by the derived steps. ChangeAll collects first and changes afterwards, then tells the
 * tile and the view of each entity that changed and still has a tile.
 */
#include "match3/play/TurnChangeSteps.h"

#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

bool EntityChangeStep::IsValidForStep(Tile& tile) const
{
    return std::ranges::any_of(tile.Entities(), [&](Entity* entity)
    {
        if (!IsKind(*entity)) return false;
        const IRect* rect = entity->As<IRect>();
        // A rectangle answers for its root tile alone; an entity without one counts wherever it
        // stands.
        return !rect || rect->IsRootTile(tile);
    });
}

bool EntityChangeStep::ChangeAll(IPlayGameController& controller)
{
    // A change may alter the tiles' entity lists, so they are not walked while changes run.
    std::vector<Ref<Entity>> entities;
    for (Tile* tile : controller.PlayingTiles())
        if (IsValidForStep(*tile))
            for (Entity* entity : tile->Entities())
                if (IsKind(*entity)) entities.emplace_back(entity);

    bool changed = false;
    for (const Ref<Entity>& entity : entities)
    {
        if (!Change(*entity, controller)) continue;
        changed = true;
        Tile* const tile = entity->GetTile(controller);
        if (!tile) continue; // it went away with its change
        tile->OnEntityChanged();
        if (const Ptr<IPlayGameView> view = controller.View()) Guard([&] { view->OnUpdateEntity(*tile, *entity); });
    }
    return changed;
}

}
