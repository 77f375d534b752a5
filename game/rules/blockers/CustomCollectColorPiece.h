#pragma once

#include "game/Prelude.h"
#include "match3/blockers/CollectColorPiece.h"

namespace Custom
{

/// A box of four macarons. A match beside it takes the one of its colour, a direct hit any one. It goes without any effect.
class CustomCollectColorPiece : public CollectColorPiece
{
    ENTITY(CustomCollectColorPiece)

public:
    CustomCollectColorPiece();

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
    void OnBeforeDestroy(IPlayGameController& controller) override {}

protected:
    bool PreventMultiHitByAbility(Ability* hitAbility) const override;
};

}
