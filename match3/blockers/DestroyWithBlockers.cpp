/*
 * Builds the abilities that these blockers set off as they go: one lays shade over an area, the
 * other spreads treasures.
 */
#include "match3/blockers/DestroyWithBlockers.h"

#include "match3/abilities/AddEntityAbility.h"
#include "match3/abilities/SpreadEntityAbility.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

std::vector<Tile*> DestroyWithShadeBlockerPiece::GetAffectedTiles(IPlayGameController& controller) const
{
    std::vector<Tile*> tiles;
    // The area reaches one cell past each side: a 2 by 1 blocker at (3, 4) asks for 4 by 3 cells
    // from (2, 3). Null entries are dropped, so users of the list need no test.
    for (Tile* tile : controller.GetRectAreaTiles(X() - 1, Y() - 1, Width() + 2, Height() + 2))
        if (tile) tiles.push_back(tile);
    return tiles;
}

Ref<Ability> DestroyWithShadeBlockerPiece::CreateAbility(IPlayGameController& controller)
{
    constexpr int maxDurability = 2, addDurability = 2;
    return New<AddShadeAbility>(maxDurability, addDurability, GetAffectedTiles(controller));
}

Ref<Ability> DestroyWithSpreadTreasurePiece::CreateAbility(IPlayGameController& controller)
{
    constexpr float timeOut = 30;
    // One treasure is created and prepared here, then handed over to the ability together with the
    // count.
    Ref<Entity> treasure = controller.CreateEntity(EntityIndex::TREASURE_PIECE);
    treasure->OnCreateInGame(controller);
    return New<SpreadTreasurePieceAbility>(SpreadCount(), std::move(treasure), std::vector<Tile*>(), timeOut);
}

}
