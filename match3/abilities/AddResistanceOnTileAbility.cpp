/*
 * Makes the tiles behind currentTile, seen from where hitAbility fired, resist that ability. Run
 * turns the offset between the two tiles into directions, and the helpers walk outwards from
 * currentTile, calling Resist on each position until the line leaves the board. The plain kind
 * marks single lines, while the wide kind marks areas that broaden with the distance.
 */
#include "match3/abilities/AddResistanceOnTileAbility.h"

#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

AddResistanceOnTileAbility::AddResistanceOnTileAbility(Ability& hitAbility, Tile& currentTile)
    : hitAbility(&hitAbility), currentTile(&currentTile)
{}

// The offset points from the firing tile to this one: fired at (2, 3) with this tile at (4, 3)
// gives (2, 0). The hitting ability must still exist and have recorded its tile.
Coordinate AddResistanceOnTileAbility::Distance() const
{
    const Tile& from = *Ptr<Tile>(hitAbility->TileOnActivated());
    return {currentTile->X() - from.X(), currentTile->Y() - from.Y()};
}

// The result tells whether there is a tile at that offset, which is what ends the walking loops.
// They start at step 1, so currentTile itself is not marked.
bool AddResistanceOnTileAbility::Resist(IGameController& controller, int dx, int dy)
{
    Tile* tile = controller.GetTile(currentTile->X() + dx, currentTile->Y() + dy);
    if (tile) tile->AddResistanceFromAbility(hitAbility.IfAlive());
    return tile;
}

static int Sign(int distance) { return distance > 0 ? 1 : -1; }

Task<> AddResistanceOnTileAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // The three tests are independent. An offset of (2, 0) marks only the row, (2, 1) the row and
    // the column, and (2, 2) the diagonal as well.
    const auto [dx, dy] = Distance();
    if (dx != 0) AddResistanceHorizontal(controller, Sign(dx));
    if (dy != 0) AddResistanceVertical(controller, Sign(dy));
    if (std::abs(dx) == std::abs(dy)) AddResistanceDiagonal(controller, Sign(dx), Sign(dy));
    co_return;
}

void AddResistanceOnTileAbility::AddResistanceHorizontal(IGameController& controller, int dx)
{
    for (int step = 1; Resist(controller, step * dx, 0);) ++step;
}

void AddResistanceOnTileAbility::AddResistanceVertical(IGameController& controller, int dy)
{
    for (int step = 1; Resist(controller, 0, step * dy);) ++step;
}

void AddResistanceOnTileAbility::AddResistanceDiagonal(IGameController& controller, int dx, int dy)
{
    for (int step = 1; Resist(controller, step * dx, step * dy);) ++step;
}

Task<> AddWideResistanceOnTileAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // Here exactly one branch is taken at most, and any offset with both parts nonzero counts as
    // diagonal, so (2, 1) does too.
    const auto [dx, dy] = Distance();
    if (dx != 0 && dy != 0) AddResistanceDiagonal(controller, Sign(dx), Sign(dy));
    else if (dy != 0) AddResistanceVertical(controller, Sign(dy));
    else if (dx != 0) AddResistanceHorizontal(controller, Sign(dx));
    co_return;
}

void AddWideResistanceOnTileAbility::AddResistanceHorizontal(IGameController& controller, int dx)
{
    // Each step marks 2 * step + 1 tiles across: three at step 1, five at step 2. Only the middle
    // tile decides whether to go on; side positions off the board are passed over.
    for (int step = 1; Resist(controller, step * dx, 0); ++step)
        for (int side = 1; side <= step; ++side)
        {
            Resist(controller, step * dx, side);
            Resist(controller, step * dx, -side);
        }
}

void AddWideResistanceOnTileAbility::AddResistanceVertical(IGameController& controller, int dy)
{
    // The same widening as for rows, with the axes swapped.
    for (int step = 1; Resist(controller, 0, step * dy); ++step)
        for (int side = 1; side <= step; ++side)
        {
            Resist(controller, side, step * dy);
            Resist(controller, -side, step * dy);
        }
}

void AddWideResistanceOnTileAbility::AddResistanceDiagonal(IGameController& controller, int dx, int dy)
{
    // These two direct neighbours lie beside the diagonal and are not reached by the loop.
    Resist(controller, dx, 0);
    Resist(controller, 0, dy);
    // From each diagonal tile two arms run outwards, as long as the step number. For direction (1,
    // 1), step 1 marks (1, 1), (2, 1) and (1, 2), and step 2 marks (2, 2), (3, 2), (4, 2), (2, 3)
    // and (2, 4).
    for (int step = 1; Resist(controller, step * dx, step * dy); ++step)
        for (int side = 1; side <= step; ++side)
        {
            Resist(controller, (step + side) * dx, step * dy);
            Resist(controller, step * dx, (step + side) * dy);
        }
}

}
