#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

// Blockers that cover a rectangle. Those called special give way to direct hits only.

class FixedRectBlockerPiece : public EntityWithRectBlockerPiece<DurabilityAndRectParameter>
{
    ENTITY(FixedRectBlockerPiece)

public:
    FixedRectBlockerPiece(int durability, int durabilityMax, int width, int height)
        : EntityWithRectBlockerPiece(EntityIndex::FIXED_RECT_BLOCKER_PIECE, durability, durabilityMax, width, height)
    {}
};

class FixedSpecialRectBlockerPiece : public EntityWithRectBlockerPiece<DurabilityAndRectParameter, SplashedBy::Nothing>
{
    ENTITY(FixedSpecialRectBlockerPiece)

public:
    FixedSpecialRectBlockerPiece(int durability, int durabilityMax, int width, int height)
        : EntityWithRectBlockerPiece(EntityIndex::FIXED_SPECIAL_RECT_BLOCKER_PIECE, durability, durabilityMax, width, height)
    {}
};

class MovableSpecialRectBlockerPiece : public EntityWithRectBlockerPiece<DurabilityAndRectParameter, SplashedBy::Nothing>
{
    ENTITY(MovableSpecialRectBlockerPiece)

public:
    MovableSpecialRectBlockerPiece(int durability, int durabilityMax, int width, int height)
        : EntityWithRectBlockerPiece(EntityIndex::MOVABLE_SPECIAL_RECT_BLOCKER_PIECE, durability, durabilityMax, width, height)
    {}
    MovableSpecialRectBlockerPiece(int durability, int width, int height)
        : MovableSpecialRectBlockerPiece(durability, durability, width, height)
    {}

    bool CanMove() const override { return true; }
};

/// An ability that hits it does not reach the tiles behind it.
class FixedResistancePiece : public RectBlocker<DurabilityAndRectParameter>
{
    ENTITY(FixedResistancePiece)

public:
    FixedResistancePiece(int durability, int width, int height)
        : RectBlocker(EntityIndex::FIXED_RESISTANCE_PIECE, durability, width, height)
    {}

    bool PreventMove() const override { return true; }
    bool PreventMatch() const override { return false; }

    /// It doesn't stand fast against what only splashes it.
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        return RectBlocker::SplashHit(controller, caller, hitType, hitEntity, parentTile, nullptr);
    }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

    /// What shields the board behind one of its tiles; may be none.
    virtual Ref<Ability> GetResistanceAbility(Ability& hitAbility, Tile& tile) const;
};

/// Hits the whole board when it breaks.
class HitAllPiece : public RectBlocker<DurabilityAndRectParameter>
{
    ENTITY(HitAllPiece)

public:
    HitAllPiece(int durability, int maxDurability, int width, int height);

    int MAX_DURABILITY() const { return maxDurability; } // for those who show it; it limits nothing

private:
    int maxDurability;
};

/// Hits everything up to two tiles away twice when it breaks. One match may wear it down from several sides.
class SpinHitPiece
    : public WithRecovery<DurabilityParameter, RectBlocker<DurabilityAndRectParameter, HitRules{.whileBusy = HitResult::NONE}>>
{
    ENTITY(SpinHitPiece)

public:
    SpinHitPiece(int durability, int maxDurability, int width, int height)
        : WithRecovery(EntityIndex::SPIN_HIT_PIECE, durability, width, height), maxDurability(maxDurability)
    {}

    int MAX_DURABILITY() const { return maxDurability; } // for those who show it; it limits nothing

protected:
    bool PreventMultiHitByAbility(Ability* hitAbility) const override;
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    int maxDurability;
};

}
