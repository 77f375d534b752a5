#pragma once

#include "game/Prelude.h"
#include "match3/abilities/SpreadingClears.h"

namespace Custom
{

/// Clears the two rows and the two columns of a piece of two tiles by two. It fires on the lower left one, and leaves all four alone.
class CustomWideCrossWithSpreadAbility : public RemoveWideCrossWithSpreadAbility
{
    ABILITY(CustomWideCrossWithSpreadAbility)

public:
    std::vector<TileGroup> GetTileGroups(IPlayGameController& controller, const std::vector<Tile*>& targets) override;
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;
};

}
