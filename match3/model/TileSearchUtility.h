#pragma once

#include "match3/model/Direction.h"

namespace Gildrake
{

/// The tiles that an area effect reaches. All append to the caller's list, without looking at what is in it.
struct TileSearchUtility
{
    enum FindSquareOption { None = 0, ExcludeVertices = 1, ExcludeCenter = 2 };

    /// A straight run from the tile, without it: so many tiles, or for a negative limit all up to the edge of the board or the camera.
    static void FindAdjacentTile(IPlayGameController& controller, const Tile& tile, Direction direction, std::vector<Tile*>& affectedTiles,
                                 int limit);

    /// The tiles around one, row by row from below: a diamond, or a square without the cells that are further away than range + 1.
    static void FindTileWithRange(IPlayGameController& controller, const Tile& tile, std::vector<Tile*>& affectedTiles, int explosionRange,
                                  bool isRhombus);

    /// A rectangle, given by its lower left cell, and so many cells around it; column by column. It does not heed the camera.
    static void FindSquareTiles(IGameController& controller, std::vector<Tile*>& affectedTiles, int explosionRange, int centerX,
                                int centerY, int width, int height, FindSquareOption option);
};

constexpr TileSearchUtility::FindSquareOption operator|(TileSearchUtility::FindSquareOption a, TileSearchUtility::FindSquareOption b)
{
    return TileSearchUtility::FindSquareOption(int(a) | int(b));
}

}
