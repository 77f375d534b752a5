#pragma once

#include "game/rules/Common.h"
#include "match3/abilities/HitAbility.h"
#include "match3/abilities/SpecialPiece.h"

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

/// Goes off over the whole board.
class CustomHitRandomPiece : public SpecialPiece<ZeroParameter>
{
    ENTITY(CustomHitRandomPiece)

public:
    explicit CustomHitRandomPiece(int hitTileCount);
};

}
