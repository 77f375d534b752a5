/*
 * Lists the tiles that lie on a line, in a diamond or in a square. The line follows the links from
 * neighbour to neighbour, while the other two work out coordinates and skip those for which the
 * controller has no tile.
 */
#include "match3/model/TileSearchUtility.h"

#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

void TileSearchUtility::FindAdjacentTile(IPlayGameController& controller, const Tile& tile, Direction direction,
                                         std::vector<Tile*>& affectedTiles, int limit)
{
    // A negative limit never counts down to 0. The run ends at the first tile outside the camera,
    // even if later ones would be inside.
    for (Tile* next = tile.Neighbour(direction); next && limit != 0 && controller.IsInsideCurrentCamera(*next);
         next = next->Neighbour(direction))
    {
        affectedTiles.push_back(next);
        if (limit > 0) --limit;
    }
}

void TileSearchUtility::FindTileWithRange(IPlayGameController& controller, const Tile& tile, std::vector<Tile*>& affectedTiles,
                                          int explosionRange, bool isRhombus)
{
    // With range 2 the diamond allows 2 steps and gives up to 12 tiles; the square allows 3, which
    // drops just its four corners and leaves 20. With range 1 the square keeps its corners.
    const int furthest = isRhombus ? explosionRange : explosionRange + 1;
    for (int dy = -explosionRange; dy <= explosionRange; ++dy)
        for (int dx = -explosionRange; dx <= explosionRange; ++dx)
        {
            Tile* next = controller.GetTile(tile.X() + dx, tile.Y() + dy);
            if (next && next != &tile && controller.IsInsideCurrentCamera(*next) && std::abs(dx) + std::abs(dy) <= furthest)
                affectedTiles.push_back(next);
        }
}

void TileSearchUtility::FindSquareTiles(IGameController& controller, std::vector<Tile*>& affectedTiles, int explosionRange, int centerX,
                                        int centerY, int width, int height, FindSquareOption option)
{
    // With centerX 4, width 2 and range 1 the columns are 3 to 6.
    const int left = centerX - explosionRange, right = centerX + width + explosionRange - 1;
    const int bottom = centerY - explosionRange, top = centerY + height + explosionRange - 1;
    for (int x = left; x <= right; ++x)
        for (int y = bottom; y <= top; ++y)
        {
            const bool isVertex = (x == left || x == right) && (y == bottom || y == top);
            const bool isCenter = x >= centerX && x < centerX + width && y >= centerY && y < centerY + height;
            if ((option & ExcludeVertices && isVertex) || (option & ExcludeCenter && isCenter)) continue;
            if (Tile* tile = controller.GetTile(x, y)) affectedTiles.push_back(tile);
        }
}

}
