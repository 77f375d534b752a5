/*
 * Gives the volcano its clearing ability on loading, notes the abilities that splash it, and
 * leaves the answer to a blast to ResistanceUtility.
 */
#include "game/rules/blockers/CustomFixedResistancePiece.h"

#include "game/rules/abilities/CustomWideCrossWithSpreadAbility.h"
#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

void CustomFixedResistancePiece::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    // The piece covers two by two tiles but needs one ability, so only the root tile sets it.
    if (IsRootTile(tile)) SetAbility(New<CustomWideCrossWithSpreadAbility>());
}

HitResult CustomFixedResistancePiece::SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity,
                                                Tile& parentTile, Ability* hitAbility)
{
    // The ability is noted only for hit types that can splash the piece, and before the base class
    // handles the hit.
    if (CanSplashHitByHitType(hitType)) CheckMultiHitByAbility(controller, hitAbility);
    return FixedResistancePiece::SplashHit(controller, caller, hitType, hitEntity, parentTile, hitAbility);
}

Ref<Ability> CustomFixedResistancePiece::GetResistanceAbility(Ability& hitAbility, Tile& tile) const
{
    return ResistanceUtility::GetResistanceAbility(&hitAbility, tile);
}

static const ListEntry volcano(BlockerKind::All, EntityIndex::FIXED_RESISTANCE_PIECE, []
{
    return BlockerKind{
        .words = {{"volcano"}}, .prototype = New<CustomFixedResistancePiece>(), .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

}
