#pragma once

#include "game/rules/blockers/BlockerHits.h"
#include "match3/blockers/TurnChangeBlockers.h"

namespace Custom
{

/// A toaster. Its toast sinks back after a turn without a hit.
class CustomRegenerateBlockerPiece : public RegenerateBlockerPiece
{
    ENTITY(CustomRegenerateBlockerPiece)

public:
    CustomRegenerateBlockerPiece() : RegenerateBlockerPiece(Gildrake::RegenerateType::RegenerateByOne, 2) {}

    bool HasDamaged() const { return IsDamaged; }
    void ResetDamaged() { IsDamaged = false; } // so that it regenerates at the next turn

    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool CanMoveOnConveyor() const override { return false; }
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }

protected:
    HitResult CheckHit(const IncomingHit& hit) override
    {
        const HitResult result = RegenerateBlockerPiece::CheckHit(hit);
        if (result.Changed && !result.Destroyed && !hit.caller) hit.parentTile.OnEntityChanged();
        return AddPreventIfCan(result);
    }
};

}
