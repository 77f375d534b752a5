#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// A rectangle of cells, all bounds inclusive. It holds nothing when a minimum exceeds its maximum.
class BoardArea
{
public:
    int minX = 0, maxX = 0, minY = 0, maxY = 0;

    BoardArea() = default;
    BoardArea(int minX, int maxX, int minY, int maxY) : minX(minX), maxX(maxX), minY(minY), maxY(maxY) {}

    bool IsInside(int tileX, int tileY) const { return minX <= tileX && tileX <= maxX && minY <= tileY && tileY <= maxY; }
    bool IsInside(const Tile& tile) const;

    bool operator==(const BoardArea&) const = default;
};

}
