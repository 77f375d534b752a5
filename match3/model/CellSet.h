#pragma once

#include "match3/model/Declarations.h"

#include <boost/container/small_vector.hpp>

namespace Gildrake
{

/// Some cells of a board, by number.
class CellSet
{
public:
    /// Makes room for so many.
    void Reserve(int cells) { words.resize(size_t(cells + 63) / 64); }

    bool Has(int cell) const { return words[size_t(cell) / 64] >> (cell & 63) & 1; }
    void Set(int cell, bool isIn)
    {
        const uint64_t bit = uint64_t(1) << (cell & 63);
        uint64_t& word = words[size_t(cell) / 64];
        word = isIn ? word | bit : word & ~bit;
    }

    /// The first cell from this number on, or -1.
    int Next(int from) const
    {
        size_t word = size_t(from) / 64;
        if (word >= words.size()) return -1;
        uint64_t left = words[word] >> (from & 63) << (from & 63);
        while (!left)
            if (++word == words.size()) return -1;
            else left = words[word];
        return int(word * 64) + std::countr_zero(left);
    }

    bool empty() const
    {
        return std::ranges::all_of(words, [](uint64_t word) { return word == 0; });
    }
    int size() const
    {
        int count = 0;
        for (const uint64_t word : words) count += std::popcount(word);
        return count;
    }

private:
    boost::container::small_vector<uint64_t, 3> words;
};

/// What a walk over tiles, which are found on the way, tells algorithms of itself.
struct TileIterator
{
    using iterator_category = std::input_iterator_tag;
    using value_type = Tile*;
    using difference_type = std::ptrdiff_t;
    using pointer = void;
    using reference = Tile*;
};

/// The tiles of such cells, in the order of the board. What joins or leaves them during the walk does so there too.
class TileSet
{
public:
    class Iterator : public TileIterator
    {
    public:
        Iterator(const CellSet& cells, const std::vector<Tile*>& tiles) : cells(&cells), tiles(&tiles), cell(cells.Next(0)) {}
        Tile* operator*() const { return (*tiles)[size_t(cell)]; }
        Iterator& operator++()
        {
            cell = cells->Next(cell + 1);
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return cell < 0; }

    private:
        const CellSet* cells;
        const std::vector<Tile*>* tiles;
        int cell;
    };

    TileSet(const CellSet& cells, const std::vector<Tile*>& tiles) : cells(cells), tiles(tiles) {}
    Iterator begin() const { return {cells, tiles}; }
    std::default_sentinel_t end() const { return {}; }
    bool empty() const { return cells.empty(); }
    int size() const { return cells.size(); }

private:
    const CellSet& cells;
    const std::vector<Tile*>& tiles;
};

}
