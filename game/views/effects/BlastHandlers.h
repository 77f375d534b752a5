#pragma once

#include "game/views/effects/LineHandlers.h"

namespace Custom
{

// What clears an area.

/// What the blasts of bombs have in common: all around them gives way.
class BlastHandler : public AbilityHandler
{
protected:
    static Task<> Explode(PlayGameView& view, Tile& origin, std::vector<Tile*> affectedTiles, TileCallback onTileComplete);
};

class RemoveSquareWithSpreadAbilityHandler final : public BlastHandler
{
public:
    HANDLES_ABILITY
};

/// Two bombs that were merged.
class RemoveAroundAbilityHandler final : public BlastHandler
{
public:
    HANDLES_ABILITY
};

/// A line and a bomb: three rows and three columns.
class RemoveWideCrossWithSpreadAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// Two rows and two columns, from the four tiles of the volcano cake.
class CustomWideCrossWithSpreadAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

}
