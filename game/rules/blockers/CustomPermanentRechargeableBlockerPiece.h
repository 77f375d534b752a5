#pragma once

#include "game/rules/blockers/BlockerHits.h"
#include "match3/blockers/PermanentBlockers.h"

namespace Custom
{

/// A big oven. It counts its hits down, gives a tray of gingerbread, and stays cold.
class CustomPermanentRechargeableBlockerPiece : public PermanentRechargeableBlockerPiece
{
    ENTITY(CustomPermanentRechargeableBlockerPiece)

public:
    static constexpr int MissionGetCount = 5; // on a tray

    explicit CustomPermanentRechargeableBlockerPiece(int durability) : PermanentRechargeableBlockerPiece(2, 2, durability, 0) {}

    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    bool PreventMultiHitByAbility(Ability* hitAbility) const override { return !HitsOneTile(hitAbility); }
    HitResult CheckHit(const IncomingHit& hit) override { return Discharge(hit); }
};

}
