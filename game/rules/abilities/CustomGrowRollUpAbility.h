#pragma once

#include "game/Prelude.h"
#include "match3/abilities/Ability.h"

namespace Custom
{

/// The roll-up that ends on the target grows by a tile. It pushes blockers ahead of it, onto a piece that they crush or into a gap.
class CustomGrowRollUpAbility : public Ability
{
    ABILITY(CustomGrowRollUpAbility)

public:
    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
};

}
