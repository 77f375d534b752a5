#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/RollUp.h"

namespace Custom
{

/// A strip of jelly; churros, which only direct hits shorten; or the hard jelly, which grows in each turn in which none of it was hit.
class CustomRollUp : public RollUp, public IChangeEveryTurnEntity
{
    ENTITY(CustomRollUp)

public:
    enum class EntityType { Normal, Churros, Regenerate };
    explicit CustomRollUp(EntityType type) { SetDisplayType(int(type)); }

    bool Is(EntityType type) const { return DisplayType() == int(type); }
    bool IsSpecialHit() const { return Is(EntityType::Churros); }

    bool CanPassThrough() const override { return false; }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override;
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override;
    bool OnChangeTurn(IPlayGameController& controller) override;

protected:
    bool HasResistance(HitType hitType, Ability* hitAbility) const override;
    HitResult CheckHit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    void ChangeEndRollUpTile(IPlayGameController& controller, Tile& tile, RollUp& piece, Ability* hitAbility) override;

private:
    bool IsDamaged = false; // one of its kind lost a tile in this turn
};

}
