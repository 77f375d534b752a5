/*
 * Lays the lane for pathfinders: a pathfinder's root tile puts guides on its whole rectangle, a
 * blocker gets an ability that creates one, and a guide created in play removes an ordinary piece
 * from its tile.
 */
#include "match3/gimmicks/Pathfinder.h"

#include "match3/abilities/CreateEntityAbility.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

void RectPathfinder::InitializeAfterCreateEntity(IGameController& controller, Tile& tile)
{
    if (!IsRootTile(tile)) return;
    for (Tile* covered : controller.GetRectAreaTiles(*this))
        if (covered && !covered->HasEntity(EntityIndex::PATHFINDER_GUIDE)) covered->SetEntity(New<PathfinderGuide>(), true, true);
}

PathfinderBlocker::PathfinderBlocker(int durability) : Blocker(EntityIndex::PATHFINDER_BLOCKER, durability)
{
    SetAbility(New<CreateEntityAbility>(New<PathfinderGuide>()));
}

void PathfinderGuide::InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile)
{
    Entity::InitializeAfterCreateEntityInGame(controller, tile);
    Entity* piece = tile.Piece();
    // Pathfinders and their blockers belong on the lane, so they stay.
    if (!piece || piece->As<IPathfinderEntity>() || piece->Index() == EntityIndex::PATHFINDER_BLOCKER) return;
    tile.DestroyEntityForce(Layer::PIECE, true, true);
}

}
