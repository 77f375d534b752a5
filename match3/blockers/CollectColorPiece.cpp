/*
 * Supplies what the collecting blockers do on going and on a direct hit.
 */
#include "match3/blockers/CollectColorPiece.h"

#include "match3/abilities/HitAbility.h"
#include "match3/play/GildrakeRandom.h"

using namespace Engine;

namespace Gildrake
{

void CollectColorPiece::OnBeforeDestroy(IPlayGameController& controller) { SetAbility(New<HitAllAbility>()); }

HitResult MultiColorBlockerPiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    // No colours left means nothing to draw from. Otherwise the draw is a position in the list,
    // and the colour found there is removed.
    if (Durability() == 0) return HitResult::NONE;
    return RemoveColor(controller, hitAbility, (*parameter.colorIndices)[size_t(controller.Random().Next(0, Durability()))]);
}

}
