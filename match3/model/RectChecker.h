#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

struct RectChecker
{
    /// Whether every movable piece on the first tile that covers a rectangle finds room when it falls towards the second. True when there
    /// is none.
    static bool HasSpace(IPlayGameController& controller, const Tile& dropFromTile, const Tile& dropToTile);
};

}
