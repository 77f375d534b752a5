#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// Has two durabilities, which take turns: direct hits wear down the one, and matches beside it the other as well. It breaks when
/// both are used up.
class FixedRectTurnChangeHitAvailableTypePiece : public Obstacle<Hittable<EntityWithRect<TurnChangeHitAvailableTypeRectParameter>>>,
                                                 public IDurability,
                                                 public IChangeEveryTurnEntity
{
    ENTITY(FixedRectTurnChangeHitAvailableTypePiece)

public:
    FixedRectTurnChangeHitAvailableTypePiece();

    int Durability() const override; // of both together
    int MaxDurability() const { return 4; } // of each
    bool IsDestroyed() const { return Durability() < 1; }

    bool CanSplashHitByHitType(HitType hitType) const override;
    bool OnChangeTurn(IPlayGameController& controller) override;
    void ChangeHitAvailableType();

    std::string GetTooltipComment() const override { return "- T + Wheel : Edit Hit Available Type\n- D + Wheel : Edit Durability"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    bool PreventMultiHitByAbility(Ability* hitAbility) const override { return true; }
    HitResult CheckHit(const IncomingHit& hit) override;
    virtual HitResult DecreaseDurability(HitType hitType);

private:
    void SetTargetDurability(IEditGameController& controller, Tile& tile, int scrollAmount);
    void ChangeHitAvailableType(IEditGameController& controller, Tile& tile);
};

}
