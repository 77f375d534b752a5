#pragma once

#include "game/rules/blockers/BlockerHits.h"
#include "match3/blockers/PlainBlockers.h"

namespace Custom
{

/// A muffin. Matches beside it open the box of a hard one, but do nothing to the muffin itself.
class CustomMovableSpecialBlockerPiece : public MovableSpecialBlockerPiece
{
    ENTITY(CustomMovableSpecialBlockerPiece)

public:
    explicit CustomMovableSpecialBlockerPiece(int durability) : MovableSpecialBlockerPiece(durability) {}

    bool IsHard() const { return Durability() > 1; }

    bool SeparateSpawnSettingByDisplayType() const override { return true; }
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }
    bool IsValidCreation(const Entity& createdEntity) const override
    {
        if (!Entity::IsValidCreation(createdEntity)) return false;
        const auto* other = createdEntity.As<CustomMovableSpecialBlockerPiece>();
        return other && other->Durability() == Durability();
    }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        if (IsHard()) return CheckHitNonSpecial();
        const HitResult result = MovableSpecialBlockerPiece::Hit(controller, parentTile, hitType, hitAbility);
        return {result.Changed, result.Destroyed, true};
    }
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        return IsHard() && IsMatchOrRainbow(hitType) ? CheckHitNonSpecial() : HitResult::PREVENT;
    }

    /// A hard one loses its box. There is nothing of that kind to do to another, which is reported.
    HitResult CheckHitNonSpecial();
};

}
