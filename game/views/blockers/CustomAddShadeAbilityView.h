#pragma once

#include "game/Prelude.h"
#include "match3/abilities/Ability.h"

namespace Custom
{

/// The jam of a pie flows from the ability's first target out to the tiles that got some. It is made before the ability runs.
class CustomAddShadeAbilityView : public IAbilityView
{
public:
    explicit CustomAddShadeAbilityView(const std::vector<Tile*>& affectedTiles);

    Task<> OnPrepareAbility(IPlayGameView&, Ability&, std::vector<Tile*>, std::vector<Tile*>, std::function<void(Tile&)>) override
    {
        return Task<>::Done();
    }
    Task<> OnRun(IPlayGameView&, Ability&, std::vector<Tile*>, std::vector<Tile*>) override { return Task<>::Done(); }
    Task<> OnAfterRun(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected) override;

private:
    std::map<int, int> shadeDurabilityBeforeCreate; // by the tile's index; 0 where there was none
};

}
