#include "match3/model/WallChecker.h"

#include "match3/model/Tile.h"

using namespace Engine;

namespace Gildrake
{

static bool Top(const Tile* tile) { return tile && tile->HasLayer(Layer::TOP_WALL) && tile->HasEntity(EntityIndex::TOP_WALL); }
static bool Right(const Tile* tile) { return tile && tile->HasLayer(Layer::RIGHT_WALL) && tile->HasEntity(EntityIndex::RIGHT_WALL); }

/// From a tile to the one above and right of it.
static bool HasWallOnAscending(const Tile& lower)
{
    const Tile *right = lower.Right(), *up = lower.Up();
    return (Top(&lower) && (Right(&lower) || Top(right))) || (Right(up) && (Right(&lower) || Top(right)));
}

/// From a tile to the one below and right of it.
static bool HasWallOnDescending(const Tile& upper, const Tile& lower)
{
    const Tile* corner = upper.Down();
    return (Top(corner) && (Right(&upper) || Top(&lower))) || (Right(corner) && (Right(&upper) || Top(&lower)));
}

bool WallChecker::HasWall(const Tile& a, const Tile& b)
{
    const int dx = b.X() - a.X(), dy = b.Y() - a.Y();
    if (dx == 0) return (dy == 1 && Top(&a)) || (dy == -1 && Top(&b)); // as pieces fall
    if (std::abs(dx) > 1 || std::abs(dy) > 1) return false;
    if (dx < 0) return HasWall(b, a);
    if (dy == 0) return Right(&a);
    return dy == 1 ? HasWallOnAscending(a) : HasWallOnDescending(a, b);
}

}
