#pragma once

#include "match3/model/BoardShape.h"
#include "match3/model/CellSet.h"
#include "match3/model/Coordinate.h"
#include "match3/model/EntityRoles.h"

#include <any>
#include <forward_list>

namespace Gildrake
{

/// The cells of a rectangle, column by column and each from below. A cell off the board gives null.
class AreaTiles
{
public:
    class Iterator : public TileIterator
    {
    public:
        explicit Iterator(const AreaTiles& area) : area(&area), x(area.x), y(area.y) {}
        Tile* operator*() const;
        Iterator& operator++()
        {
            if (++y == area->y + area->height)
            {
                y = area->y;
                ++x;
            }
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return area->height <= 0 || x >= area->x + area->width; }

    private:
        const AreaTiles* area;
        int x, y;
    };

    AreaTiles(const Board& board, int x, int y, int width, int height) : board(board), x(x), y(y), width(width), height(height) {}
    Iterator begin() const { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    const Board& board;
    int x, y, width, height;
};

/// The tiles of one controller, which owns them through it. They stand row by row from below: the tile at (x, y) is
/// number x + y * width.
class Board
{
public:
    Board() = default;
    Board(const Board&) = delete;
    Board& operator=(const Board&) = delete;
    ~Board() { Clear(); }

    int Width() const { return width; }
    int Height() const { return height; }
    void SetWidth(int value) { width = value; }
    void SetHeight(int value) { height = value; }

    const std::vector<Tile*>& Tiles() const { return tiles; }

    /// Appends the next tile of the board.
    void Add(Ref<Tile> tile);
    void Clear();

    /// Finds neighbours and gravity, once every tile is there. Again after the editor changed directions or portals.
    void CalculateShape();

    /// The next time it takes over those of a board with the same tiles instead.
    void ExpectShapeOf(const Board& other) { alike = &other; }

    /// Makes this a copy of another board, for this controller. Entities that cover several cells stay one. It sends no events.
    void CopyFrom(const Board& source, IGameController& controller);

    /// Null off the board.
    Tile* GetTile(int index) const { return index >= 0 && size_t(index) < tiles.size() ? tiles[size_t(index)] : nullptr; }
    Tile* GetTile(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height ? GetTile(x + y * width) : nullptr; }
    Tile* GetTile(Coordinate at) const { return GetTile(at.Column, at.Row); }
    AreaTiles Area(int x, int y, int width, int height) const { return {*this, x, y, width, height}; }

    /// Where a piece on the tile falls, and whence one comes to it: through a portal anywhere, otherwise to neighbours.
    /// They search anew; the tile's own lists are those of the loaded board.
    std::vector<Tile*> GetDropDirectionTiles(const Tile& tile) const;
    std::vector<Tile*> GetRiseDirectionTiles(const Tile& tile) const;
    NeighbourTiles GetDropDirectionTilesExceptPortal(const Tile& tile) const;
    NeighbourTiles GetRiseDirectionTilesExceptPortal(const Tile& tile) const;

    // What has to be looked at. The tiles keep these sets as they change, so nobody searches a board for what is not on it.

    /// Those that hold an entity with this role.
    template <class Role> TileSet With() const
    {
        static_assert(!std::same_as<Role, IColor>, "nearly all have one");
        return {roles[EntityRoles::IndexOf<Role>()], tiles};
    }
    template <class Role> int Count() const { return With<Role>().size(); }

    /// Those with a mark to check.
    TileSet Checked() const { return {checked, tiles}; }

    /// Those with a piece of another kind than the normal one.
    TileSet Special() const { return {special, tiles}; }

    /// Those of which a drop pass may have to move something: with room for a piece, or where pieces pass by. In the order of falling.
    TileSet Restless() const { return {restless, fallOrder}; }

    /// These cells come first in the order of falling. It is that of the board until somebody knows better.
    void SetFallOrder(std::span<const int> cells);

    /// Throws unless they are what a search of the whole board gives.
    void Verify() const;

    /// Grows whenever what stands on a tile changes, and whenever work on one begins.
    int64_t Changes() const { return changes; }

    /// All the locks on its tiles together.
    int Locks() const { return locks; }

    /// What all entities of a kind on this board have in common: a plain record of the kind's own, with its first values until it is
    /// changed. A copy of the board has a copy of it, and a level that is loaded begins anew.
    ///     struct Machines { bool isActive = true; };
    ///     controller.GetBoard().Shared<Machines>().isActive = false;
    template <std::copyable T> T& Shared() { return const_cast<T&>(std::as_const(*this).template Shared<T>()); }
    template <std::copyable T> const T& Shared() const
    {
        for (const std::any& record : shared)
            if (const T* found = std::any_cast<T>(&record)) return *found;
        return *std::any_cast<T>(&shared.emplace_front(T()));
    }

private:
    friend class Tile;
    void OnStackChanged(const Tile& tile, uint32_t formerRoles);
    void OnRestChanged(const Tile& tile);
    void ShareShape(const Board& other);
    std::vector<Tile*> TilesWithPortal(int targetIndex, bool entrance) const;
    void Append(Ref<Tile> tile);

    int width = 0, height = 0;
    std::vector<Tile*> tiles; // owned
    std::vector<Tile*> fallOrder;
    Ref<const BoardShape> shape;
    const Board* alike = nullptr;
    std::array<CellSet, EntityRoles::Count> roles;
    CellSet checked, special, restless; // the last one by the places in the order of falling
    int64_t changes = 0;
    int locks = 0;
    mutable std::forward_list<std::any> shared;
};

inline Tile* AreaTiles::Iterator::operator*() const { return area->board.GetTile(x, y); }

}
