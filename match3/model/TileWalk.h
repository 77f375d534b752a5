#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// Walks from tile to tile that end on every board: levels can close any chain into a ring, by portals, conveyors or gravity.
struct TileWalk
{
    /// The first tile and those that `next` gives for each, until it gives null or one that was there already.
    template <class Next> static std::vector<Tile*> Chain(Tile* first, Next&& next)
    {
        std::vector<Tile*> chain;
        for (Tile* tile = first; tile && std::ranges::find(chain, tile) == chain.end(); tile = next(*tile)) chain.push_back(tile);
        return chain;
    }

    /// The start and all tiles that can be reached from it over those that pass, each once and the nearest first. `around` gives the
    /// range of tiles that can be reached from one; some may be null.
    template <class Around, class Passes> static std::vector<Tile*> Flood(Tile& start, Around&& around, Passes&& passes)
    {
        std::vector<Tile*> reached{&start};
        for (size_t i = 0; i < reached.size(); ++i)
            for (Tile* tile : around(*reached[i]))
                if (tile && passes(*tile) && std::ranges::find(reached, tile) == reached.end()) reached.push_back(tile);
        return reached;
    }
};

}
