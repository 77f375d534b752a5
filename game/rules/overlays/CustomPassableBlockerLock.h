/*
 * Filters splash hits on the lock by its kind, which is kept as the display type. SplashHit asks
 * CanSplashHitByHitType and, when the type counts, handles the splash as a direct Hit; otherwise
 * it returns PREVENT. The special kind refuses each splash type before the base is asked.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/Locks.h"

namespace Custom
{

/// Ice cream, under which the pieces fall on. No match beside it melts the special kind.
class CustomPassableBlockerLock : public PassableBlockerLock
{
    ENTITY(CustomPassableBlockerLock)

public:
    enum class TYPE { Normal, Special };

    CustomPassableBlockerLock(int durability, TYPE type) : PassableBlockerLock(durability) { SetDisplayType(int(type)); }
    TYPE Type() const { return TYPE(DisplayType()); }

    // Compares kinds alone, so a mission for either ice cream counts both.
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return missionEntity.Index() == Index(); }
    bool CanSplashHitByHitType(HitType hitType) const override
    {
        return Type() != TYPE::Special && PassableBlockerLock::CanSplashHitByHitType(hitType);
    }
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        return CanSplashHitByHitType(hitType) ? Hit(controller, parentTile, hitType, hitAbility) : HitResult::PREVENT;
    }
};

}
