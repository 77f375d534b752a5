#include "match3/abilities/DirectionClearAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/Parameters.h"

namespace Gildrake
{

Task<> DirectionClearAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    Tile& from = FireOnFirst(targets);
    const Entity* piece = from.Piece();
    if (!piece || !dynamic_cast<const DirectionClearParameter*>(piece->GetParameter())) co_return;

    std::vector<Tile*> affected;
    for (Tile* tile = from.Neighbour(clearDirection); tile && controller.IsInsideCurrentCamera(*tile); tile = tile->Neighbour(clearDirection))
        if (CanClear(*tile)) affected.push_back(tile);

    co_await AffectTiles(controller, *this, targets, std::move(affected), KeepLocked, [this, &controller, type = HitTypeOf(controller)](Tile& tile)
    {
        tile.HitInfinite(controller, type, this, HasSpread()).Start();
    });
}

bool DirectionClearAbility::CanClear(const Tile& tile) const { return tile.Piece() && tile.Piece()->CanDestroy(); }

}
