/*
 * Collects the clearable tiles on a straight line from the firing tile and hits each when the view
 * reports the shot there.
 */
#include "match3/abilities/DirectionClearAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/parameters/RectParameters.h"

using namespace Engine;

namespace Gildrake
{

Task<> DirectionClearAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Tile& from = FireOnFirst(targets);
    const Entity* piece = from.Piece();
    if (!piece || !dynamic_cast<const DirectionClearParameter*>(piece->GetParameter())) co_return;

    std::vector<Tile*> affected;
    const auto next = [&](const Tile& tile) { return tile.Neighbour(clearDirection); };
    // Starts at the neighbour, so the firing tile is left out. The line ends at the first missing
    // neighbour or at the camera's edge; a tile that cannot be cleared is passed over without
    // ending it.
    for (Tile* tile = next(from); tile && controller.IsInsideCurrentCamera(*tile); tile = next(*tile))
        if (CanClear(*tile)) affected.push_back(tile);

    const TileStep clear = [this, &controller, type = HitTypeOf(controller)](Tile& tile)
    { tile.HitInfinite(controller, type, this, HasSpread()).Start(); };
    co_await AffectTiles(controller, *this, targets, std::move(affected), KeepLocked, clear);
}

bool DirectionClearAbility::CanClear(const Tile& tile) const { return tile.Piece() && tile.Piece()->CanDestroy(); }

}
