#pragma once

#include "game/rules/board/ResistanceUtility.h"
#include "match3/blockers/RectBlockers.h"

namespace Custom
{

/// A volcano of cake. It stops blasts, and in the end clears its two rows and columns.
class CustomFixedResistancePiece : public FixedResistancePiece, public IResistancePiece
{
    ENTITY(CustomFixedResistancePiece)

public:
    static constexpr int MAX_DURABILITY = 5;

    CustomFixedResistancePiece() : FixedResistancePiece(MAX_DURABILITY, 2, 2) {}

    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;
    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override;

protected:
    Ref<Ability> GetResistanceAbility(Ability& hitAbility, Tile& tile) const override;
};

}
