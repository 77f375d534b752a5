/*
 * Answers where pieces fall from a tile and which tiles feed it, by the level's directions and by
 * the gravity that really holds there. The plain lists come straight from the board's cell and are
 * empty while the tile has none. A gravity panel swaps the drop and rise sides, and the swapped
 * lists are then narrowed to neighbours that accept the move. Those narrowed lists are kept in the
 * tile after the first request, while tiles with a portal layer bypass them. The drop step's
 * questions, whether something can still arrive and whose turn it is to feed, build on these
 * lists.
 */
#include "engine/core/Underway.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectChecker.h"
#include "match3/model/TileWalk.h"
#include "match3/model/WallChecker.h"

using namespace Engine;

namespace Gildrake
{

TileRange Tile::AdjacentTiles() const { return cell ? Range(cell->adjacent) : TileRange(); }
TileRange Tile::DropDirectionTiles() const { return cell ? Range(cell->dropTiles) : TileRange(); }
TileRange Tile::RiseDirectionTiles() const { return cell ? Range(cell->riseTiles) : TileRange(); }
std::span<const Direction> Tile::RiseDirections() const
{
    return cell ? std::span<const Direction>(cell->riseDirections) : std::span<const Direction>();
}

NeighbourTiles Tile::DiagonalAdjacentTiles() const
{
    NeighbourTiles found;
    for (Tile* tile : {DownLeft(), DownRight(), UpLeft(), UpRight()})
        if (tile) found.push_back(tile);
    return found;
}

Direction Tile::GetDirection(const Tile& other) const
{
    // The tile itself also ends here and gives NONE. Rows count upwards, so from (2, 5) to (2, 1)
    // the answer below is DOWN.
    if (other.y == y) return other.x > x ? Direction::RIGHT : other.x < x ? Direction::LEFT : Direction::NONE;
    if (other.x == x) return other.y < y ? Direction::DOWN : Direction::UP;
    return Direction::NONE;
}

bool Tile::IsAdjacent(const Tile& a, const Tile& b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1; }

void Tile::AddDropDirection(Direction direction)
{
    // The order is the order of preference, so a new direction comes last and one already listed
    // keeps its place.
    if (std::ranges::find(dropDirections, direction) == dropDirections.end()) dropDirections.push_back(direction);
}

void Tile::RemoveDropDirection(Direction direction)
{
    dropDirections.erase(std::remove(dropDirections.begin(), dropDirections.end(), direction), dropDirections.end());
}

// A creator on the panel's tile keeps ordinary gravity.
bool Tile::IsReverseGravity() const { return HasEntity(EntityIndex::REVERSE_GRAVITY_PANEL) && !HasCreator(); }

bool Tile::IsRightBeforeReverseGravity() const
{
    return !IsReverseGravity() && std::ranges::any_of(AdjacentTiles(), &Tile::IsReverseGravity);
}

std::span<const Direction> Tile::GravityDirections() const
{
    return IsReverseGravity() ? RiseDirections() : std::span<const Direction>(dropDirections);
}
std::span<const Direction> Tile::GravityRiseDirections() const
{
    return IsReverseGravity() ? std::span<const Direction>(dropDirections) : RiseDirections();
}

/// The tiles into which this one drops. It takes nothing from them: two tiles never pass pieces to and fro.
TileRange Tile::FallList() const { return IsReverseGravity() ? RiseDirectionTiles() : DropDirectionTiles(); }

bool Tile::CanDroppedFromOther(const Tile& fromTile) const
{
    return fromTile.CanDrop() && CanDropped() && fromTile.CanRiseToOtherWithoutCheckCanDrop(*this);
}
// Reads the level's lists through FallList, not the narrowed ones, so filling those never calls
// back into itself.
bool Tile::CanRiseToOtherWithoutCheckCanDrop(const Tile& toTile) const { return toTile.cell && !toTile.FallList().Contains(this); }

template <class Accept> TileRange Tile::Find(GravityTiles& found, std::span<const Direction> directions, Accept&& accept) const
{
    if (!cell) return {};
    // A count of 0 is a known answer, no tiles, and is not looked for again; only a negative count
    // starts the search.
    if (found.count < 0)
    {
        found.count = 0;
        for (Direction direction : directions)
            if (const Tile* next = Neighbour(direction); next && accept(*next))
                found.cells[size_t(found.count++)] = cell->neighbours[size_t(direction)];
    }
    return Cells(found);
}

TileRange Tile::FindGravityTiles() const
{
    if (HasLayer(Layer::PORTAL)) return DropDirectionTiles();
    return Find(gravity, GravityDirections(), [this](const Tile& next) { return next.CanDroppedFromOther(*this); });
}

TileRange Tile::FindGravityRiseTiles() const
{
    if (HasLayer(Layer::PORTAL)) return RiseDirectionTiles();
    // The same test as for falling, with the roles exchanged: here this tile receives and the
    // neighbour gives.
    return Find(gravityRise, GravityRiseDirections(), [this](const Tile& next) { return next.CanRiseToOther(*this); });
}

NeighbourTiles Tile::GravityRiseDirectionTilesExceptPortal() const
{
    if (!board) return {};
    NeighbourTiles found =
        IsReverseGravity() ? board->GetDropDirectionTilesExceptPortal(*this) : board->GetRiseDirectionTilesExceptPortal(*this);
    // Drops those tiles that this one itself falls into. Whether the others can release a piece is
    // not tested here.
    const auto fallsBack = [this](const Tile* next) { return !next->CanRiseToOtherWithoutCheckCanDrop(*this); };
    found.erase(std::remove_if(found.begin(), found.end(), fallsBack), found.end());
    return found;
}

NeighbourTiles Tile::DropFromSideDirectionTiles() const
{
    NeighbourTiles sides;
    for (Direction direction : GravityDirections())
    {
        // Nulls stay in, so that entries 2i and 2i + 1 belong to gravity direction i.
        sides.push_back(Neighbour(NextClockwise(direction)));
        sides.push_back(Neighbour(NextCounterclockwise(direction)));
    }
    return sides;
}

std::vector<Tile*> Tile::DropDirectionTilesInARow() const
{
    return TileWalk::Chain(DropDirectionTiles().First(), [](const Tile& tile) { return tile.DropDirectionTiles().First(); });
}

bool Tile::CanDropFromGravityRiseDirection(IPlayGameController& controller) const
{
    if (IsLocked()) return true;
    // What stands here blocks anything from above, so the answer depends on this tile alone: a
    // creator or a movable stack can still change it.
    if (!entities.empty() && !CanPlacePiece() && !CanPassThrough()) return HasCreator() || CanMove();
    if (isAsked) return false; // tiles that feed each other in a ring
    const Underway question(isAsked);
    return std::ranges::any_of(GravityRiseDirectionTiles(), [&](const Tile* from)
    {
        return !WallChecker::HasWall(*this, *from) && RectChecker::HasSpace(controller, *from, *this) &&
               from->CanDropFromGravityRiseDirection(controller);
    });
}

Tile* Tile::SelectDropFromTile() const
{
    // A lone feeder is taken even if it was the last one. With A and B listed and A last, B is
    // chosen; the caller has to record it for A to follow. An empty list gives null.
    if (dropFromTiles.size() == 1) return dropFromTiles[0];
    const auto other = std::ranges::find_if(dropFromTiles, [&](const Tile* tile) { return tile != lastDropFromTile; });
    return other == dropFromTiles.end() ? nullptr : *other;
}

}
