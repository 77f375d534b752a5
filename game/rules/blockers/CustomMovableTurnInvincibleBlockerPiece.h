/*
 * Turns hits away while the dome is down, unless they come from a booster, and otherwise wears the
 * cake down.
 */
#pragma once

#include "game/Prelude.h"
#include "game/rules/abilities/IPlayBoosterHitAbility.h"
#include "match3/blockers/TurnChangeBlockers.h"

namespace Custom
{

/// A cake on a stand, whose dome is down in every other turn. Then only a booster gets at it.
class CustomMovableTurnInvincibleBlockerPiece : public MovableTurnInvincibleBlockerPiece
{
    ENTITY(CustomMovableTurnInvincibleBlockerPiece)

public:
    // The base class takes these two arguments in the opposite order.
    CustomMovableTurnInvincibleBlockerPiece(int durability, bool isInvincibleOnSpawn)
        : MovableTurnInvincibleBlockerPiece(isInvincibleOnSpawn, durability)
    {}

    bool SeparateSpawnSettingByDisplayType() const override { return true; }
    bool PreventSwap() const override { return false; }
    bool IsValidCreation(const Entity& createdEntity) const override
    {
        // The state of the dome must agree too, so a covered cake does not pass for an open one.
        const auto* other = createdEntity.As<CustomMovableTurnInvincibleBlockerPiece>();
        return other && other->IsInvincible() == IsInvincible() && Entity::IsValidCreation(createdEntity);
    }

protected:
    HitResult CheckHit(const IncomingHit& hit) override
    {
        // A hit without an ability casts to null and is not forced. A cake with no durability left
        // cannot be forced either.
        const bool isForced = Durability() >= 1 && dynamic_cast<const IPlayBoosterHitAbility*>(hit.ability);
        return IsInvincible() && !isForced ? HitResult::PREVENT : WearDown();
    }
};

}
