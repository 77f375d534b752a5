/*
 * Keeps the tiles of a level in one list, together with index sets that say which tiles need
 * attention and a shape that says where pieces fall. Tiles enter through Append; from then on
 * OnStackChanged and OnRestChanged bring the sets up to date. CalculateShape needs all the tiles
 * in place, as it turns drop directions and portals into lists of indices. CopyFrom takes over the
 * source's sets and shape instead of working them out again.
 */
#include "match3/model/Board.h"

#include "match3/model/IGameController.h"
#include "match3/model/IGameInitializer.h"

using namespace Engine;

namespace Gildrake
{

void Board::Append(Ref<Tile> tile)
{
    // Index and falling place both start as the number of tiles so far, so tiles must come row by
    // row from below for GetTile(x, y) to find them.
    tile->index = tile->fallPlace = int(tiles.size());
    tiles.push_back(tile.Get());
    fallOrder.push_back(tile.Get());
    tile->Retain();
    tile->board = this;
    // The sets grow at tiles 0, 64, 128 and so on, and the tiles between rely on that room, so
    // this must come before the first Set.
    if (tile->index % 64 == 0)
    {
        for (CellSet& role : roles) role.Reserve(tile->index + 1);
        for (CellSet* set : {&checked, &special, &restless}) set->Reserve(tile->index + 1);
    }
    checked.Set(tile->index, tile->Checked());
    locks += tile->GetLockCount();
}

void Board::Add(Ref<Tile> tile)
{
    Append(tile);
    OnStackChanged(*tile, 0);
}

void Board::Clear()
{
    for (Tile* tile : std::exchange(tiles, {}))
    {
        tile->LeaveBoard(); // somebody may still hold it
        // Gives back the reference that Append took with Retain.
        tile->Release();
    }
    shape = nullptr;
    alike = nullptr;
    roles = {};
    checked = special = restless = {};
    fallOrder.clear();
    locks = 0;
    shared.clear();
}

static constexpr uint32_t SearchedRoles = ~EntityRoles::Bit<IColor>;

// Only roles that differ are touched, lowest bit first. From 0110 to 0011 the difference is 0101:
// bit 0 is now present and gets set, bit 2 is gone and gets cleared, and bit 1 is left alone.
void Board::OnStackChanged(const Tile& tile, uint32_t formerRoles)
{
    const uint32_t now = tile.entities.Roles();
    for (uint32_t changed = (formerRoles ^ now) & SearchedRoles; changed; changed &= changed - 1)
        roles[size_t(std::countr_zero(changed))].Set(tile.index, now & changed & -changed);
    special.Set(tile.index, tile.HasSpecialPiece());
    OnRestChanged(tile);
}

void Board::OnRestChanged(const Tile& tile) { restless.Set(tile.fallPlace, tile.IsRestless()); }

// With four tiles and the cells {2, 0} the order becomes 2, 0, 1, 3: tiles not named follow in
// board order. The cells must be valid indices, each named once. The restless set goes by falling
// place, so it is written anew for all tiles at the end.
void Board::SetFallOrder(std::span<const int> cells)
{
    for (Tile* tile : tiles) tile->fallPlace = -1;
    fallOrder.clear();
    const auto place = [&](Tile* tile)
    {
        tile->fallPlace = int(fallOrder.size());
        fallOrder.push_back(tile);
    };
    for (const int cell : cells) place(tiles[size_t(cell)]);
    for (Tile* tile : tiles)
        if (tile->fallPlace < 0) place(tile);
    for (const Tile* tile : tiles) OnRestChanged(*tile);
}

void Board::Verify() const
{
    for (const Tile* tile : tiles)
    {
        bool isTrue = checked.Has(tile->index) == tile->checked && special.Has(tile->index) == tile->HasSpecialPiece() &&
                      restless.Has(tile->fallPlace) == tile->IsRestless() && fallOrder[size_t(tile->fallPlace)] == tile;
        for (int role = 0; role < EntityRoles::Count; ++role)
            isTrue &= roles[size_t(role)].Has(tile->index) == bool(tile->entities.Roles() & SearchedRoles & 1u << role);
        if (!isTrue) throw std::logic_error(fmt::format("The board has missed a change of {}", *tile));
    }
}

void Board::CalculateShape()
{
    // The hint serves once; the call after that works the shape out again.
    if (alike) return ShareShape(*std::exchange(alike, nullptr));
    Ref<BoardShape> made = New<BoardShape>();
    auto& cells = made->cells;
    cells.resize(tiles.size());
    auto indexOf = [](const Tile* tile) { return tile ? tile->Index() : -1; };

    for (const Tile* tile : tiles)
    {
        BoardShape::Cell& cell = cells[size_t(tile->Index())];
        for (int d = 0; d < int(Direction::LENGTH); ++d)
            cell.neighbours[size_t(d)] = indexOf(GetTile(Coordinate{tile->X(), tile->Y()} + Coordinate::Step(Direction(d))));
        for (Direction direction : {Direction::UP, Direction::DOWN, Direction::LEFT, Direction::RIGHT})
            if (const int next = cell.neighbours[size_t(direction)]; next >= 0) cell.adjacent.push_back(next);
    }

    // A cell rises towards those neighbours that drop into it, except where the two drop into each other.
    auto dropsInto = [&](int from, Direction direction, int to)
    { return IsReal(direction) && cells[size_t(from)].neighbours[size_t(direction)] == to; };
    for (const Tile* tile : tiles)
    {
        BoardShape::Cell& cell = cells[size_t(tile->Index())];
        for (int next : cell.adjacent)
        {
            if (std::ranges::any_of(tile->DropDirections(), [&](Direction d) { return dropsInto(tile->Index(), d, next); })) continue;
            // Once, however often a level names the direction: a tile that is fed twice by the same one would wait for the other for ever.
            const Tile::Directions& directions = tiles[size_t(next)]->DropDirections();
            const auto here = std::ranges::find_if(directions, [&](Direction d) { return dropsInto(next, d, tile->Index()); });
            // A neighbour that drops DOWN into this tile gives it the rise direction UP.
            if (here != directions.end()) cell.riseDirections.push_back(Opposite(*here));
        }
    }

    // Tiles get their cells before the last pass, because that pass asks them for neighbours and
    // rise directions.
    for (Tile* tile : tiles) tile->Place(cells[size_t(tile->Index())], tiles.data());
    for (const Tile* tile : tiles)
    {
        BoardShape::Cell& cell = cells[size_t(tile->Index())];
        // Portal partners are found whether or not they can take a piece, so they are sifted here;
        // plain neighbours have been sifted already.
        for (const Tile* to : GetDropDirectionTiles(*tile))
            if (to->CanDropped()) cell.dropTiles.push_back(to->Index());
        for (const Tile* from : GetRiseDirectionTiles(*tile))
            if (from->CanDrop()) cell.riseTiles.push_back(from->Index());
    }
    shape = made;
}

// The shape names cells by index, so two boards can use one, each tile being tied to it with its
// own board's tile array. Both boards need the same tiles in the same order.
void Board::ShareShape(const Board& other)
{
    shape = other.shape;
    for (size_t i = 0; i < tiles.size(); ++i)
    {
        tiles[i]->Place(shape->At(int(i)), tiles.data());
        tiles[i]->gravity = other.tiles[i]->gravity;
        tiles[i]->gravityRise = other.tiles[i]->gravityRise;
    }
}

void Board::CopyFrom(const Board& source, IGameController& controller)
{
    // Clear would otherwise empty the source before it is read.
    if (&source == this) return;
    Clear();
    width = source.width;
    height = source.height;
    tiles.reserve(source.tiles.size());
    IGameInitializer& initializer = controller.Initializer();
    for (const Tile* tile : source.tiles) Append(initializer.CreateTile(controller, *tile));
    roles = source.roles;
    special = source.special;
    restless = source.restless;
    for (size_t place = 0; place < tiles.size(); ++place)
    {
        // The source's order points at its own tiles, so each is looked up here by its index.
        fallOrder[place] = tiles[size_t(source.fallOrder[place]->index)];
        fallOrder[place]->fallPlace = int(place);
    }
    for (const Tile* tile : Restless()) OnRestChanged(*tile); // nothing falls on the copy yet
    changes = std::max(changes, source.changes) + 1; // none of the two has had this number
    shared = source.shared;

    if (source.shape.Get()) ShareShape(source);

    if (source.Count<IRect>() == 0) return;
    std::vector<std::pair<const Entity*, Ref<Entity>>> copies;
    // Each tile was copied by itself, so an entity over four cells has four copies by now. The
    // first one met is kept and replaces the other three, at the same position in their tiles'
    // lists.
    for (size_t i = 0; i < tiles.size(); ++i)
    {
        if (!source.tiles[i]->Has<IRect>()) continue;
        const EntityListWithCache& originals = source.tiles[i]->entities;
        for (size_t position = 0; position < originals.size(); ++position)
        {
            if (!(originals[position]->Roles() & EntityRoles::Bit<IRect>)) continue;
            const auto first = std::ranges::find(copies, originals[position], &std::pair<const Entity*, Ref<Entity>>::first);
            if (first == copies.end()) copies.emplace_back(originals[position], tiles[i]->entities[position]);
            else tiles[i]->entities.Replace(position, first->second);
        }
    }
}

std::vector<Tile*> Board::TilesWithPortal(int targetIndex, bool entrance) const
{
    std::vector<Tile*> found;
    for (Tile* tile : tiles)
    {
        const Entity* portal = entrance ? tile->EntrancePortal() : tile->ExitPortal();
        const IPortal* target = portal ? portal->As<IPortal>() : nullptr;
        if (target && target->TargetIndex() == targetIndex) found.push_back(tile);
    }
    return found;
}

// An entrance portal takes the place of the neighbours altogether: its pieces come out at the exit
// portals with the same target index.
std::vector<Tile*> Board::GetDropDirectionTiles(const Tile& tile) const
{
    if (const Entity* entrance = tile.EntrancePortal())
        return TilesWithPortal(Ptr<const IPortal>(entrance->As<IPortal>())->TargetIndex(), false);
    const NeighbourTiles near = GetDropDirectionTilesExceptPortal(tile);
    return {near.begin(), near.end()};
}

std::vector<Tile*> Board::GetRiseDirectionTiles(const Tile& tile) const
{
    if (const Entity* exit = tile.ExitPortal()) return TilesWithPortal(Ptr<const IPortal>(exit->As<IPortal>())->TargetIndex(), true);
    const NeighbourTiles near = GetRiseDirectionTilesExceptPortal(tile);
    return {near.begin(), near.end()};
}

// A neighbour with an exit portal is left out, since its pieces come through the portal and not
// from beside it.
NeighbourTiles Board::GetDropDirectionTilesExceptPortal(const Tile& tile) const
{
    NeighbourTiles found;
    if (!tile.CanDrop()) return found;
    for (Direction direction : tile.DropDirections())
    {
        Tile* next = IsReal(direction) ? GetTile(Coordinate{tile.X(), tile.Y()} + Coordinate::Step(direction)) : nullptr;
        if (next && !next->ExitPortal() && next->CanDropped()) found.push_back(next);
    }
    return found;
}

// A neighbour with an entrance portal sends its pieces there and not to this tile, so it is left
// out. Whether a neighbour can drop at all is not asked here; CalculateShape does that.
NeighbourTiles Board::GetRiseDirectionTilesExceptPortal(const Tile& tile) const
{
    NeighbourTiles found;
    if (!tile.CanDropped()) return found;
    for (Direction direction : tile.RiseDirections())
        if (Tile* next = tile.Neighbour(direction); next && !next->EntrancePortal()) found.push_back(next);
    return found;
}

}
