#include "game/rules/treasures/CustomDestroyWithSpreadTreasurePiece.h"

#include "game/rules/abilities/SpreadAbilities.h"

namespace Custom
{

HitResult CustomDestroyWithSpreadTreasurePiece::CheckHit(const IncomingHit& hit)
{
    const HitResult result = WearDown();
    if (!result.Changed) return result;
    CheckMultiHitByAbility(hit.controller, hit.ability);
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

}
