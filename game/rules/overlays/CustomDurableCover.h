/*
 * Declares a cover whose behaviour hangs on one value: the display type set by the constructor,
 * which IsFixed and IsMovable read back. The Prevent overrides, CanMove and Hit answer from these
 * two, so a change of display type changes movement, blocking and the hit path together. Hit then
 * goes to HitOnFixed or HitOnMovable.
 */
#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/Covers.h"

namespace Custom
{

/// Bubble gum, which stays on its tile and bursts at the first hit, or ice, which goes with its piece and wears down.
class CustomDurableCover : public DurableCover
{
    ENTITY(CustomDurableCover)

public:
    enum class Type { Fixed, Movable };

    CustomDurableCover(Type type, int durability);
    Type EntityType() const { return Type(DisplayType()); }
    bool IsFixed() const { return EntityType() == Type::Fixed; }
    bool IsMovable() const { return EntityType() == Type::Movable; }

    bool CanMove() const override { return IsMovable(); }
    bool PreventSplashHit() const override { return IsMovable(); }
    bool PreventSendSplashHit() const override { return IsMovable(); }
    bool PreventSingleTouch() const override { return IsMovable(); }
    bool PreventShuffle() const override { return IsMovable(); }
    bool PreventMerge() const override { return IsMovable(); }
    // Holds for both kinds, unlike the answers above.
    bool CanShuffle() const override { return false; }
    // Gum takes splashes of matches and rainbows; ice refuses each type here, as it does in
    // SplashHit.
    bool CanSplashHitByHitType(HitType hitType) const override { return IsFixed() && IsMatchOrRainbow(hitType); }
    bool CanCreateOn(const Tile& tile) const override;

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return IsFixed() ? HitOnFixed(hitType) : HitOnMovable(parentTile, hitType);
    }
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override;

private:
    static HitResult HitOnFixed(HitType hitType);
    HitResult HitOnMovable(const Tile& parentTile, HitType hitType);
};

}
