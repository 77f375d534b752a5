/*
 * Sends a hit down a tile's stack and keeps the entities' answers. A validator calls Begin first,
 * which clears the last walk, and then hits inside Guard. Two of them give an entity one hit and
 * stop at a shield; the other two go through HitRepeatedly, where PreventHit does not end the
 * walk.
 */
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

IHitValidator::~IHitValidator() = default;

// An entity that fails ends the walk. Those above it were changed already, so their answers stay and are reported.

template <class Hit> static void HitUntilShielded(IHitValidator& validator, const Tile& tile, Hit&& hit)
{
    for (const Ref<Entity>& entity : tile.Entities().Sorted())
    {
        const HitResult result = hit(*entity);
        // Noted before the shield is looked at, so the shielding entity's own answer is the last
        // in the list.
        validator.hitResults.push_back({result, entity});
        if (!result.PreventHit) continue;
        validator.traverseAllEntities = false;
        return;
    }
}

void DefaultHitValidator::Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility)
{
    Begin();
    const auto hit = [&](Entity& entity) { return tile.HitEntity(controller, entity, hitType, hitAbility); };
    Guard([&] { HitUntilShielded(*this, tile, hit); });
}

void HitOnLockValidator::Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility)
{
    Begin();
    const auto hit = [&](Entity& entity) { return tile.HitEntityOnLock(controller, entity, hitType, hitAbility); };
    Guard([&] { HitUntilShielded(*this, tile, hit); });
}

void IHitValidator::HitRepeatedly(Tile& tile, IPlayGameController& controller, const Ref<Entity>& entity, HitType hitType,
                                  Ability* hitAbility)
{
    constexpr int Enough = 1000; // one that can be destroyed, and never is, is a mistake
    // Each pass notes one answer, so an entity that is destroyed by its third hit leaves three
    // answers in hitResults.
    for (int hits = 0; hits < Enough; ++hits)
    {
        const HitResult result = tile.HitEntity(controller, *entity, hitType, hitAbility);
        hitResults.push_back({result, entity});
        if (!result.Changed || result.Destroyed) return;
        entity->SetMatchState(MatchState::READY);
        if (entity->OutlastsHits()) return; // or it would count hits for ever
    }
    // Reached only when every one of the hits changed the entity and none destroyed it.
    if (entity->CanDestroy()) Log::Error(fmt::format("{} withstood {} hits", *entity, Enough));
}

void InfiniteHitValidator::Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility)
{
    Begin();
    Guard([&]
    {
        for (const Ref<Entity>& entity : tile.Entities().Sorted())
            if (entity->CanDestroy()) HitRepeatedly(tile, controller, entity, hitType, hitAbility);
    });
}

void DestroyPieceHitValidator::Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility)
{
    Begin();
    Guard([&]
    {
        for (const Ref<Entity>& entity : tile.Entities().Sorted())
        {
            HitRepeatedly(tile, controller, entity, hitType, hitAbility);
            // Tested after the hits, so the piece is hit too and what lies below it is left alone.
            if (entity->GetLayer() == Layer::PIECE) return;
        }
    });
}

}
