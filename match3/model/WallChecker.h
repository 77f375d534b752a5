#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// Whether a wall stands between two neighbours. A step across a corner is blocked when the walls around it close it off.
/// False for tiles that are no neighbours, such as the ends of a portal.
struct WallChecker
{
    static bool HasWall(const Tile& a, const Tile& b);
};

}
