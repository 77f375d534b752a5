/*
 * Gives blockers a state that shifts during play: invincibility that flips with the turn,
 * durability that grows back, and mobility that flips with a hit. CheckHit reads or updates this
 * state between turns; OnChangeTurn moves it on and returns whether something changed. The step
 * classes at the end name the two blockers that take part in the turn change, while the third
 * reacts to hits alone.
 */
#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/play/TurnChangeSteps.h"

namespace Gildrake
{

/// Nothing harms it in every other turn.
class MovableTurnInvincibleBlockerPiece : public Blocker<DurabilityAndActiveParameter, Mobility::Falls>, public IChangeEveryTurnEntity
{
    ENTITY(MovableTurnInvincibleBlockerPiece)

public:
    explicit MovableTurnInvincibleBlockerPiece(bool isInvincibleOnSpawn = false, int durability = 1)
        : Blocker(EntityIndex::MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE)
    {
        parameter.Durability = durability;
        parameter.IsActive = isInvincibleOnSpawn;
    }

    bool IsInvincible() const { return parameter.IsActive; }
    void SetIsInvincible(bool value) { parameter.IsActive = value; }

    // Splashes are refused here and hits in CheckHit; both must look at the flag, or one way in
    // would stay open.
    bool CanSplashHitByHitType(HitType hitType) const override { return !IsInvincible() && Blocker::CanSplashHitByHitType(hitType); }
    bool OnChangeTurn(IPlayGameController& controller) override
    {
        // One that spawns vulnerable is invincible after the first turn change and vulnerable
        // again after the second.
        SetIsInvincible(!IsInvincible());
        return true;
    }

protected:
    // PREVENT is returned before Blocker sees the hit, so no durability is lost.
    HitResult CheckHit(const IncomingHit& hit) override { return IsInvincible() ? HitResult::PREVENT : Blocker::CheckHit(hit); }
};

// From 1 of 4, RegenerateByOne leads to 2 at the next quiet turn change and RegenerateAll straight
// to 4.
enum class RegenerateType : int { RegenerateByOne, RegenerateAll };

/// Grows back at the end of every turn in which it was not hit.
class RegenerateBlockerPiece : public Blocker<DurabilityParameter, Mobility::Swaps,
                                              HitRules{.splashedBy = SplashedBy::Match, .whileBusy = HitResult::NONE, .shields = false}>,
                               public IChangeEveryTurnEntity
{
    ENTITY(RegenerateBlockerPiece)

public:
    explicit RegenerateBlockerPiece(Gildrake::RegenerateType regenerateType = Gildrake::RegenerateType::RegenerateByOne, int durability = 1)
        : Blocker(EntityIndex::REGENERATE_BLOCKER_PIECE), regenerateType(regenerateType), maxDurability(durability)
    {
        // The maximum comes from the same argument, so the piece starts full.
        parameter.Durability = durability;
    }

    Gildrake::RegenerateType RegenerateType() const { return regenerateType; }
    int MaxDurability() const { return maxDurability; }
    void SetDurability(int value) override { Blocker::SetDurability(std::min(value, maxDurability)); }

    bool IsDamaged = false; // since the last turn

    bool OnChangeTurn(IPlayGameController& controller) override { return Regenerate(); }
    virtual bool Regenerate()
    {
        // Compared at the end because SetDurability caps the value: at 3 of 3, growing by one asks
        // for 4 and gets 3, and the result is false.
        const int before = Durability();
        if (!IsDamaged) SetDurability(regenerateType == Gildrake::RegenerateType::RegenerateAll ? maxDurability : before + 1);
        // Cleared whether it grew or not, so damage holds back one turn change only. A piece hit
        // down from 3 to 2 stays at 2 on the next change and returns to 3 on the one after, if
        // left alone.
        IsDamaged = false;
        return Durability() != before;
    }

protected:
    HitResult CheckHit(const IncomingHit& hit) override
    {
        const HitResult result = Blocker::CheckHit(hit);
        // The old value is kept in the test, so a later hit without effect can't wipe out an
        // earlier one of the same turn.
        IsDamaged = IsDamaged || result.Changed;
        return result;
    }

private:
    Gildrake::RegenerateType regenerateType;
    int maxDurability;
};

/// Each hit sets it loose, or makes it stand still again.
class HitReactionMobilityChangeableBlockerPiece : public Blocker<DurabilityAndActiveParameter>
{
    ENTITY(HitReactionMobilityChangeableBlockerPiece)

public:
    explicit HitReactionMobilityChangeableBlockerPiece(bool isMovableWhenSpawn = false, int durability = 1)
        : Blocker(EntityIndex::HIT_REACTION_MOBILITY_CHANGEABLE_BLOCKER_PIECE, durability)
    {
        SetIsMovable(isMovableWhenSpawn);
    }

    bool IsMovable() const { return parameter.IsActive; }
    void SetIsMovable(bool value) { parameter.IsActive = value; }
    bool CanMove() const override { return IsMovable(); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override
    {
        const HitResult result = Blocker::CheckHit(hit);
        // A hit without effect leaves the mobility as it was. One that starts still is loose after
        // the first effective hit and still after the second.
        if (result.Changed) SetIsMovable(!IsMovable());
        return result;
    }
};

class CheckInvincibleChangeStep : public CheckTurnChangeStepOf<MovableTurnInvincibleBlockerPiece>
{};
class CheckRegenerateStep : public CheckTurnChangeStepOf<RegenerateBlockerPiece>
{};

}
