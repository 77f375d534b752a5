/*
 * Finds out whether a treasure has reached its destination and, if so, has its tile hit so that it
 * can be collected.
 */
#include "match3/gimmicks/Treasure.h"

#include "match3/abilities/DirectionClearAbility.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

bool Treasure::IsTreasureArrived(Tile& tile, IPlayGameController& controller) const
{
    if (!tile.Piece() || !tile.CanMove()) return false;
    // A subclass picks one kind of destination or the other; where end tiles count, a goal on the
    // tile is not looked at.
    if (CanAchievedWhenArrivedEndTiles()) return std::ranges::count(controller.DropEndTiles(), tile.Index()) > 0;
    return tile.HasEntity(EntityIndex::TREASURE_GOAL);
}

HitResult Treasure::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    if (GetMatchState() != MatchState::READY || parentTile.IsLocked() || dynamic_cast<DirectionClearAbility*>(hitAbility))
        return HitResult::NONE;
    // Arrival is checked again here, so a hit of another type before arrival does nothing.
    return IsTreasureArrived(parentTile, controller) ? HitResult{true, true} : HitResult::NONE;
}

void Treasure::Validate(Tile& tile, IPlayGameController& controller)
{
    if (IsTreasureArrived(tile, controller)) tile.Hit(controller, HitType::ARRIVED, nullptr).Start();
}

}
