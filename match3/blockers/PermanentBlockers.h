#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// An obstacle that stands for the whole level.
template <std::derived_from<Entity> Base> class Permanent : public Base
{
public:
    bool CanDestroy() const override { return false; }
    bool OutlastsHits() const override { return true; }

protected:
    using Base::Base;
};

/// Swallows hits, which missions may count.
class PermanentBlockerPiece : public Permanent<Obstacle<Hittable<Piece<ZeroParameter>>>>
{
    ENTITY(PermanentBlockerPiece)

public:
    PermanentBlockerPiece() : Permanent(EntityIndex::PERMANENT_BLOCKER_PIECE) {}
};

/// Is worn down and filled again as long as it has recharges. Then it has expired, and ignores hits.
class PermanentRechargeableBlockerPiece
    : public WithRecovery<DurabilityOverCountParameter, Permanent<RectBlocker<RechargeableDurabilityAndRectParameter>>>,
      public ISave,
      public IRecover
{
    ENTITY(PermanentRechargeableBlockerPiece)

public:
    PermanentRechargeableBlockerPiece(int width, int height, int durability, int rechargeCount)
        : WithRecovery(EntityIndex::PERMANENT_RECHARGEABLE_BLOCKER_PIECE, durability, width, height), initialDurability(durability)
    {
        parameter.rechargeCount = rechargeCount;
    }

    int InitialDurability() const { return initialDurability; } // what a recharge gives
    void SetDurability(int value) override { parameter.durability = std::max(0, value); }
    int RechargeCount() const { return parameter.rechargeCount; }
    void SetRechargeCount(int value) { parameter.rechargeCount = std::max(0, value); }
    bool IsExpired() const { return isExpired; }

    /// How often it ran out since a mission last took note.
    int DurabilityOverCount() const { return durabilityOverCount; }
    virtual void ResetDurabilityOverCount() { durabilityOverCount = 0; }
    virtual void Recharge();

    bool PreventGrow() const override { return true; }
    bool OutlastsHits() const override { return false; } // they use up its recharges

    void OnSavePlay(IPlayGameController& controller) override { recoveryParameter.DurabilityOverCount = durabilityOverCount; }
    void OnRecoverPlay(IPlayGameController& controller) override;
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override { return IsBusy() ? HitResult::PREVENT : Discharge(hit); }

    /// Takes the hit, busy or not.
    HitResult Discharge(const IncomingHit& hit);

private:
    int initialDurability, durabilityOverCount = 0;
    bool isExpired = false;
};

}
