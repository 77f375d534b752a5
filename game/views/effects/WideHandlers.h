#pragma once

#include "game/views/effects/LineHandlers.h"

namespace Custom
{

// What reaches the whole board. The player waits for it.

/// Two rainbows that were merged.
class CustomHitAllAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};
class CustomHitAllPieceByCakeAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY

private:
    static Task<> Explode(PlayGameView& view, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                          TileCallback onTileComplete);
};

/// Lights that fall on tiles all over the board, from where the character throws.
class CustomHitRandomAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

}
