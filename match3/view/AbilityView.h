#pragma once

#include "match3/abilities/Ability.h"

namespace Gildrake::View
{

/// Reports all tiles at once. Derived views show how the ability runs.
class AbilityView : public IAbilityView
{
public:
    Task<> OnPrepareAbility(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected,
                            std::function<void(Tile&)> onTileComplete) override;
    Task<> OnRun(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected) override;
    Task<> OnAfterRun(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected) override;
};

}
