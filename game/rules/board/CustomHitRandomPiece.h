#pragma once

#include "game/Prelude.h"
#include "match3/blockers/HitRandomPiece.h"

namespace Custom
{

/// Hits the tiles that flyers want most, and others when these are too few.
class CustomHitRandomAbility : public HitRandomAbility
{
    ABILITY(CustomHitRandomAbility)

public:
    using HitRandomAbility::HitRandomAbility;

    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
    std::optional<std::vector<Tile*>> GetAffectedTiles(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
};

/// Carries the ability for a booster, and does nothing on the board itself.
class CustomHitRandomPiece : public HitRandomPiece
{
    ENTITY(CustomHitRandomPiece)

public:
    explicit CustomHitRandomPiece(int hitTileCount) : HitRandomPiece(hitTileCount) { Ability = New<CustomHitRandomAbility>(hitTileCount); }
};

}
