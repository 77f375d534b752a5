/*
 * Passes what happens on the edited board to the editor's view. The notifications go through Tell,
 * which drops them once the view is gone, so the board can be changed without one. Destroying an
 * entity does work of its own: it first takes the entity off the board and only then waits for the
 * view to show it.
 */
#include "match3/play/EditGameController.h"

#include "match3/play/IGameView.h"

using namespace Engine;

namespace Gildrake
{

EditGameController::EditGameController(IGameInitializer& initializer, Ptr<IEditGameView> view) : GameController(initializer), view(view) {}

const std::vector<Ref<Entity>>& EditGameController::ForPlacementEntities() const { return Initializer().ForPlacementEntities(); }

template <class Call> void EditGameController::Tell(Call&& call)
{
    // The call is guarded, so a view that throws doesn't break off the change or the load that is
    // being reported.
    if (IEditGameView* shown = view.IfAlive()) Guard([&] { call(*shown); });
}

void EditGameController::OnLoadStarted()
{
    Tell([](IGameView& view) { view.OnLoadStarted(); });
}
void EditGameController::OnLoadCompleted()
{
    Tell([](IGameView& view) { view.OnLoadCompleted(); });
}
void EditGameController::OnCreateTile(Tile& tile)
{
    Tell([&](IGameView& view) { view.OnCreateTile(tile); });
}
void EditGameController::OnUpdateTile(Tile& tile)
{
    Tell([&](IGameView& view) { view.OnUpdateTile(tile); });
}
void EditGameController::OnChangeEntity(Tile& tile, Entity& entity)
{
    Tell([&](IGameView& view) { view.OnUpdateEntity(tile, entity); });
}
void EditGameController::OnAddEntity(Tile& root, Tile& tile, Entity& entity)
{
    Tell([&](IGameView& view) { view.OnAddEntity(root, tile, entity); });
}
// Both flags go unused: the view hears of an entity in the same way whether it was loaded or has
// just been placed.
void EditGameController::SendCreateEntity(Tile& tile, Entity& entity, bool, bool)
{
    Tell([&](IGameView& view) { view.OnCreateEntity(tile, entity); });
}

Task<> EditGameController::SendDestroyEntity(Tile& tile, Entity& removedEntity, bool ignoreMission, bool ignoreEffect, HitType hitType)
{
    // An entity may cover several tiles, so the whole board is walked. Only a tile that really
    // lost it validates its piece on that layer, while each tile hears of the destruction.
    for (Tile* other : Tiles())
    {
        if (other->DestroyEntity(removedEntity)) other->ValidatePiece(removedEntity.GetLayer());
        other->OnDestroyEntities(removedEntity);
    }
    // Tell gives back nothing to await, so the view is looked up here directly.
    if (IEditGameView* shown = view.IfAlive()) co_await shown->OnDestroyEntity(tile, removedEntity, false);
}

}
