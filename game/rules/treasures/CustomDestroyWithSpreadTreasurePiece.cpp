/*
 * Wears a fridge down hit by hit and lets treasures out on the way. CheckHit starts a spread
 * ability for the hits in between, and CreateAbility gives the same kind of ability to the base
 * class.
 */
#include "game/rules/treasures/CustomDestroyWithSpreadTreasurePiece.h"

#include "game/rules/abilities/SpreadAbilities.h"
#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

HitResult CustomDestroyWithSpreadTreasurePiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = WearDown();
    if (!result.Changed) return result;
    CheckMultiHitByAbility(hit.controller, hit.ability);
    // With a maximum of 5 and one point a hit, the step to 4 spreads nothing, those to 3, 2 and 1
    // spread one treasure each, and the destroying hit starts nothing here.
    if (!result.Destroyed && Durability() != DurabilityMax() - 1)
        GetSpreadAbility(hit.controller)->Run(hit.controller, {hit.controller.GetTile(X(), Y())}).Start();
    return result;
}

Ref<Ability> CustomDestroyWithSpreadTreasurePiece::GetSpreadAbility(IPlayGameController& controller)
{
    Ref<Entity> treasure = controller.CreateEntity(EntityIndex::TREASURE_PIECE);
    treasure->OnCreateInGame(controller);
    return New<CustomSpreadTreasurePieceAbility>(1, std::move(treasure));
}

static const ListEntry fridge(BlockerKind::All, EntityIndex::DESTROY_WITH_SPREAD_TREASURE_PIECE, []
{
    return BlockerKind{.words = {{"fridge"}},
                       .prototype = New<CustomDestroyWithSpreadTreasurePiece>(5),
                       .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

}
