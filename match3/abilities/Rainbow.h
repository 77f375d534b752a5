#pragma once

#include "match3/abilities/AffectTiles.h"
#include "match3/abilities/RainbowConvertStrategy.h"
#include "match3/model/IPlayGameController.h"

namespace Gildrake
{

/// What all rainbows share. A tile that one of them has claimed is locked for the others.
struct Rainbow
{
    static TileHold Claim(Tile& tile) { return tile.Hold(LockType::Rainbow); }

    static bool HasColor(const Tile& tile, ColorIndex color)
    {
        const Entity* piece = tile.Piece();
        const IColor* colored = piece ? piece->As<IColor>() : nullptr;
        return colored && colored->Color() == color;
    }

    /// The tiles that can be matched and hold a piece of the colour. None for what is no real colour.
    static std::vector<Tile*> TilesOfColor(const IPlayGameController& controller, ColorIndex color);

    /// Whether a search that goes on while the board moves can take the tile in. Other work may be going on there.
    static bool CanClaim(const Tile& tile);

    /// Walks over the tiles in play as they are by then, again and again until a pass finds nothing.
    static Engine::Generator<RainbowTarget> Search(IPlayGameController& controller, ColorIndex searchColor,
                                                   std::function<std::optional<RainbowTarget>(Tile&)> find);

    /// Of a merge: the tile that holds the rainbow. Throws without one.
    static Tile& TileOf(const std::vector<Tile*>& targets);

    /// The view also reports the tile from which the rainbow fires. Without a view nothing happens there.
    static Task<> Fire(IPlayGameController& controller, Ability& ability, std::vector<Tile*> targets, Tile& from,
                       std::vector<Tile*> affected, KeepTile keep, TileStep step);

    static void WarnOfNoTiles();
};

}
