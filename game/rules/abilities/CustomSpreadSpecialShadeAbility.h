#pragma once

#include "game/Prelude.h"
#include "match3/abilities/AddEntityAbility.h"

namespace Custom
{

/// Lays the shade that only special pieces clear on some tiles, in place of another, and renews it where it lies already.
class CustomSpreadSpecialShadeAbility : public Ability
{
    ABILITY(CustomSpreadSpecialShadeAbility)

public:
    explicit CustomSpreadSpecialShadeAbility(std::vector<Tile*> affectedTiles) : affectedTiles(std::move(affectedTiles)) {}

    const AddShadeAbilityStrategy& Strategy() const { return *strategy; }
    void SetStrategy(Ref<AddShadeAbilityStrategy> value) { strategy = std::move(value); }

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return !affectedTiles.empty(); }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

private:
    std::vector<Tile*> affectedTiles;
    Ref<AddShadeAbilityStrategy> strategy = New<AddShadeAbilityStrategy>();
};

}
