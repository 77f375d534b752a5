#pragma once

#include "match3/model/EntityEnums.h"

namespace Gildrake
{

/// Counts the entities of a kind on some tiles. One that lasts several hits counts as often.
struct EntityCalculator
{
    static int CalculateEntityCount(const std::vector<Tile*>& tiles, EntityIndex entityIndex);
    static int CalculateEntityCount(const std::vector<Tile*>& tiles, EntityIndex entityIndex, int displayType);
};

}
