#pragma once

#include "match3/model/Direction.h"

namespace Gildrake
{

/// Some tiles of one board, in order: `for (Tile* next : tile.AdjacentTiles())`. None of them is null.
class TileRange
{
public:
    class Iterator
    {
    public:
        using iterator_category = std::random_access_iterator_tag;
        using value_type = Tile*;
        using difference_type = std::ptrdiff_t;
        using pointer = Tile* const*;
        using reference = Tile*;

        Iterator() = default;
        Iterator(const int* at, Tile* const* tiles) : at(at), tiles(tiles) {}
        Tile* operator*() const { return tiles[*at]; }
        Tile* operator[](std::ptrdiff_t n) const { return tiles[at[n]]; }
        Iterator& operator++()
        {
            ++at;
            return *this;
        }
        Iterator operator++(int)
        {
            Iterator before = *this;
            ++at;
            return before;
        }
        Iterator& operator--()
        {
            --at;
            return *this;
        }
        Iterator operator--(int)
        {
            Iterator before = *this;
            --at;
            return before;
        }
        Iterator& operator+=(std::ptrdiff_t n)
        {
            at += n;
            return *this;
        }
        Iterator& operator-=(std::ptrdiff_t n)
        {
            at -= n;
            return *this;
        }
        friend Iterator operator+(Iterator a, std::ptrdiff_t n) { return a += n; }
        friend Iterator operator+(std::ptrdiff_t n, Iterator a) { return a += n; }
        friend Iterator operator-(Iterator a, std::ptrdiff_t n) { return a -= n; }
        friend std::ptrdiff_t operator-(Iterator a, Iterator b) { return a.at - b.at; }
        bool operator==(const Iterator& other) const { return at == other.at; }
        auto operator<=>(const Iterator& other) const { return at <=> other.at; }

    private:
        const int* at = nullptr;
        Tile* const* tiles = nullptr;
    };

    TileRange() = default;
    TileRange(std::span<const int> cells, Tile* const* tiles) : cells(cells), tiles(tiles) {}

    Iterator begin() const { return {cells.data(), tiles}; }
    Iterator end() const { return {cells.data() + cells.size(), tiles}; }
    size_t size() const { return cells.size(); }
    bool empty() const { return cells.empty(); }
    Tile* operator[](size_t position) const { return tiles[cells[position]]; }

    /// The first tile, or null.
    Tile* First() const { return empty() ? nullptr : tiles[cells[0]]; }
    bool Contains(const Tile* tile) const { return std::find(begin(), end(), tile) != end(); }
    std::vector<Tile*> ToVector() const { return {begin(), end()}; }

private:
    std::span<const int> cells;
    Tile* const* tiles = nullptr;
};

/// A few tiles by value. The function that gives them says whether some may be null.
using NeighbourTiles = boost::container::static_vector<Tile*, 16>;

/// What is settled once a board was loaded: who is whose neighbour, and where pieces fall and come from, portals included.
/// Boards that are copied from one another share it; it never changes.
class BoardShape : public Object
{
public:
    struct Cell
    {
        std::array<int, 8> neighbours; // by direction, -1 for none
        std::vector<int> adjacent; // up, down, left, right
        std::vector<int> dropTiles, riseTiles;
        std::vector<Direction> riseDirections; // towards those neighbours that drop into this cell
    };

    const Cell& At(int index) const { return cells[size_t(index)]; }

private:
    friend class Board;
    std::vector<Cell> cells;
};

}
