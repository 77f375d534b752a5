/*
 * Decides whether a piece stops a hit, what it fires in answer and which tiles it shields. Only
 * RemoveResistTilesFromList changes anything, namely the caller's list of target tiles. It picks
 * the shape from the type of the ability: a line loses the run behind the piece, a blast loses a
 * cone. Both walk away from the hit tile and stop at the first tile in their path that the list
 * does not hold.
 */
#include "game/rules/board/ResistanceUtility.h"

#include "game/rules/abilities/CustomAddWideResistanceOnTileAbility.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/model/IGameController.h"

namespace Custom
{

bool ResistanceUtility::CanResist(const Ability* ability) { return !CachedCast<const HitOneTileAbility>(ability); }

bool ResistanceUtility::CanResistOn(const Tile& tile)
{
    const IResistancePiece* piece = nullptr;
    for (const Entity* entity : tile.Entities())
    {
        // An entity above the PIECE layer settles the answer even if the piece was found before
        // it, so the loop cannot stop at the first resistance piece.
        if (entity->GetLayer() > Layer::PIECE) return false;
        if (!piece) piece = entity->As<IResistancePiece>();
    }
    return piece && piece->HasResistance();
}

template <class... Kinds> static bool IsOneOf(const Ability* ability) { return (CachedCast<const Kinds>(ability) || ...); }

Ref<Ability> ResistanceUtility::GetResistanceAbility(Ability* ability, Tile& parentTile)
{
    if (IsOneOf<RemoveWideCrossWithSpreadAbility, RemoveCrossWithSpreadAbility, RemoveLineWithSpreadAbility>(ability))
        return New<AddResistanceOnTileAbility>(*ability, parentTile);
    if (IsOneOf<RemoveAroundAbility, RemoveRhombusBombWithSpreadAbility>(ability))
        return New<CustomAddWideResistanceOnTileAbility>(*ability, parentTile);
    return nullptr;
}

/// False when the tile is not among them.
static bool Remove(std::vector<Tile*>& tiles, const Tile* tile)
{
    const auto found = tile ? std::ranges::find(tiles, tile) : tiles.end();
    if (found == tiles.end()) return false;
    tiles.erase(found);
    return true;
}

static void RemoveBehindLine(std::vector<Tile*>& tiles, LineDirection line, const Tile& hitTile, const Tile& resistanceTile)
{
    Direction away;
    if (line == LineDirection::HORIZONTAL) away = hitTile.X() < resistanceTile.X() ? Direction::RIGHT : Direction::LEFT;
    else if (line == LineDirection::VERTICAL) away = hitTile.Y() < resistanceTile.Y() ? Direction::UP : Direction::DOWN;
    else return;
    // With a horizontal hit at x = 2 and the piece at x = 5, the tiles at 6, 7 and so on go, while
    // the piece's own tile stays in the list. A gap in the list ends the walk.
    for (const Tile* tile = resistanceTile.Neighbour(away); tile && tile->Visible() && Remove(tiles, tile);) tile = tile->Neighbour(away);
}

/// A blast spares what lies behind the piece in a cone that widens with every step.
static void RemoveBehindBomb(std::vector<Tile*>& tiles, const IGameController& controller, const Tile& hitTile, const Tile& resistanceTile)
{
    const int x = resistanceTile.X(), y = resistanceTile.Y();
    // Where x or y is equal its sign comes out as -1, but the branch for that case does not use
    // it.
    const int dx = x > hitTile.X() ? 1 : -1, dy = y > hitTile.Y() ? 1 : -1;
    const bool sameColumn = x == hitTile.X(), sameRow = y == hitTile.Y();
    const auto remove = [&](int atX, int atY) { return Remove(tiles, controller.GetTile(atX, atY)); };
    if (sameColumn && sameRow) return;
    if (sameColumn)
    {
        // The middle tile of each row leads: if the list lacks it, the cone ends there, while
        // missing side tiles are passed over. For a hit on (4, 4) and a piece on (4, 5), step 1
        // takes y = 6 with x from 3 to 5, and step 2 takes y = 7 with x from 2 to 6.
        for (int step = 1; remove(x, y + step * dy); ++step)
            for (int side = 1; side <= step; ++side)
            {
                remove(x + side, y + step * dy);
                remove(x - side, y + step * dy);
            }
    }
    else if (sameRow)
    {
        for (int step = 1; remove(x + step * dx, y); ++step)
            for (int side = 1; side <= step; ++side)
            {
                remove(x + step * dx, y + side);
                remove(x + step * dx, y - side);
            }
    }
    else
    {
        remove(x + dx, y);
        remove(x, y + dy);
        for (int step = 1; remove(x + step * dx, y + step * dy); ++step)
            for (int side = 1; side <= step; ++side) remove(x + (step + side) * dx, y + step * dy);
    }
}

int ResistanceUtility::RemoveResistTilesFromList(std::vector<Tile*>& targetTiles, const IGameController& controller,
                                                 const Ability* hitAbility, const Tile& hitTile, const Tile& resistanceTile)
{
    const size_t before = targetTiles.size();
    if (const auto* line = dynamic_cast<const RemoveLineWithSpreadAbility*>(hitAbility))
        RemoveBehindLine(targetTiles, line->LineDirection(), hitTile, resistanceTile);
    else if (IsOneOf<RemoveAroundAbility, RemoveRhombusBombWithSpreadAbility>(hitAbility))
        RemoveBehindBomb(targetTiles, controller, hitTile, resistanceTile);
    // Other abilities get here with the list untouched and give 0.
    return int(before - targetTiles.size());
}

}
