#pragma once

#include "match3/model/IGameController.h"

namespace Gildrake
{

/// The tiles of an entity that covers a rectangle, here or elsewhere, and its moves.
struct RectExtension
{
    struct Place
    {
        std::vector<Tile*> tiles; // those on the board, column by column
        Tile* root; // null off the board
    };

    static std::vector<Tile*> GetTiles(const IRect& rect, const IGameController& controller);
    static Place GetRectInfoFromPosition(const IRect& rect, const IGameController& controller, int posX, int posY);
    static Place GetRectInfoFromDiff(const IRect& rect, const IGameController& controller, int diffX, int diffY);
    static Place GetRectInfoFromDirection(const IRect& rect, const IGameController& controller, Direction direction, int distance);

    /// Takes the entity from its tiles to those that lie as far away as the second tile from the first. Gives its old and new root.
    static std::pair<Tile*, Tile*> Relocate(IRect& rect, IGameController& controller, const Tile& dropFromTile, const Tile& dropToTile);
};

}
