/*
 * Sums over the tiles a weight for what GetEntity finds on each: 0 for null, the durability, or 1
 * without that role.
 */
#include "match3/model/EntityCalculator.h"

#include "match3/model/Tile.h"

using namespace Engine;

namespace Gildrake
{

// An entity covering several listed tiles is weighed on each: durability 3 on four tiles gives 12.
static int Weight(const Entity* entity)
{
    if (!entity) return 0;
    const IDurability* durable = entity->As<IDurability>();
    return durable ? durable->Durability() : 1;
}

int EntityCalculator::CalculateEntityCount(const std::vector<Tile*>& tiles, EntityIndex entityIndex)
{
    int count = 0;
    for (const Tile* tile : tiles) count += Weight(tile->GetEntity(entityIndex));
    return count;
}

int EntityCalculator::CalculateEntityCount(const std::vector<Tile*>& tiles, EntityIndex entityIndex, int displayType)
{
    int count = 0;
    for (const Tile* tile : tiles) count += Weight(tile->GetEntity(entityIndex, displayType));
    return count;
}

}
