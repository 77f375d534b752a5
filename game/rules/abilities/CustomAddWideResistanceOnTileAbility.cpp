/*
 * Walks a diagonal outwards and resists two tiles to each side of every step, such as (1,0),
 * (2,0), (0,1) and (0,2) at first. Only a diagonal tile's answer can end the walk.
 */
#include "game/rules/abilities/CustomAddWideResistanceOnTileAbility.h"

#include "match3/model/Tile.h"

namespace Custom
{

void CustomAddWideResistanceOnTileAbility::AddResistanceDiagonal(IGameController& controller, int dx, int dy)
{
    int step = 0;
    do {
        for (int side = 1; side <= 2; ++side)
        {
            Resist(controller, (step + side) * dx, step * dy);
            Resist(controller, step * dx, (step + side) * dy);
        }
        ++step;
    } while (Resist(controller, step * dx, step * dy));
}

}
