#pragma once

#include "game/Prelude.h"
#include "match3/abilities/AddResistanceOnTileAbility.h"

namespace Custom
{

/// Seen from a corner, the piece also shields two tiles to each side of the diagonal behind it.
class CustomAddWideResistanceOnTileAbility : public AddWideResistanceOnTileAbility
{
    ABILITY(CustomAddWideResistanceOnTileAbility)

public:
    using AddWideResistanceOnTileAbility::AddWideResistanceOnTileAbility;

protected:
    void AddResistanceDiagonal(IGameController& controller, int dx, int dy) override;
};

}
