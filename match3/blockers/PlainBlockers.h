/*
 * Defines blocker pieces that differ chiefly in the template arguments they hand to Blocker: how
 * they move, what may splash them, what a hit yields while they are busy. Blocker does the
 * counting of hits, with the durability kept in the parameter. A class overrides a method only
 * where its rule hangs on something known at run time, such as a constructor flag or the layers
 * that are left.
 */
#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

// Blockers that do nothing but stand in the way. Those called special give way to direct hits only.

class FixedBlockerPiece : public Blocker<DurabilityParameter>
{
    ENTITY(FixedBlockerPiece)

public:
    explicit FixedBlockerPiece(int durability = 1) : Blocker(EntityIndex::FIXED_BLOCKER_PIECE, durability) {}
};

class FixedSpecialBlockerPiece : public Blocker<DurabilityParameter, Mobility::Fixed, HitRules{.splashedBy = SplashedBy::Nothing}>
{
    ENTITY(FixedSpecialBlockerPiece)

public:
    explicit FixedSpecialBlockerPiece(int durability = 1) : Blocker(EntityIndex::FIXED_SPECIAL_BLOCKER_PIECE, durability) {}
};

// A hit that comes while it is busy yields NONE.
class MovableBlockerPiece : public Blocker<DurabilityParameter, Mobility::Swaps, HitRules{.whileBusy = HitResult::NONE, .shields = false}>
{
    ENTITY(MovableBlockerPiece)

public:
    explicit MovableBlockerPiece(int durability = 1, bool canSplashRainbow = false)
        : Blocker(EntityIndex::MOVABLE_BLOCKER_PIECE, durability), canSplashRainbow(canSplashRainbow)
    {}

    bool CanSplashHitByHitType(HitType hitType) const override
    {
        // This replaces the inherited test instead of adding to it. With the flag at its default a
        // MATCH splashes the piece and a RAINBOW does not; other hit types are refused either way.
        return hitType == HitType::MATCH || (hitType == HitType::RAINBOW && canSplashRainbow);
    }

private:
    bool canSplashRainbow;
};

/// After its first hit it has at most its maximum left.
class MovableSpecialBlockerPiece
    : public Blocker<DurabilityParameter, Mobility::Swaps,
                     HitRules{.splashedBy = SplashedBy::Nothing, .whileBusy = HitResult::NONE, .shields = false}>
{
    ENTITY(MovableSpecialBlockerPiece)

public:
    explicit MovableSpecialBlockerPiece(int durability = 1) : Blocker(EntityIndex::MOVABLE_SPECIAL_BLOCKER_PIECE, durability) {}

    virtual int DurabilityMax() const { return 1; }
    void SetDurability(int value) override { Blocker::SetDurability(std::clamp(value, 0, DurabilityMax())); }
    bool PreventShuffle() const override { return true; }
};

/// Special but for its last layer, which any splash takes.
class MixedBlockerPiece : public Blocker<DurabilityParameter, Mobility::Rooted, HitRules{.splashedBy = SplashedBy::Nothing}>
{
    ENTITY(MixedBlockerPiece)

public:
    explicit MixedBlockerPiece(int durability = 1) : Blocker(EntityIndex::MIXED_BLOCKER_PIECE, durability) {}

    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        // At durability 3 or 2 a splash yields NONE and takes no layer; at 1 it goes to the same
        // CheckHit as a direct hit, with the caller tile filled in. The inherited SplashHit is not
        // called at all.
        return Durability() >= 2 ? HitResult::NONE : CheckHit({controller, parentTile, hitType, hitAbility, &caller, hitEntity});
    }
};

}
