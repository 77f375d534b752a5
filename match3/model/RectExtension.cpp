/*
 * Finds the tiles under a rectangle at its own place or at another one, and moves its entity
 * there. The GetRectInfo methods lead into one another, from direction to offset to position, and
 * Relocate uses the offset form for both ends of its move.
 */
#include "match3/model/RectExtension.h"

using namespace Engine;

namespace Gildrake
{

bool IRect::IsRootTile(const Tile& tile) const { return tile.X() == X() && tile.Y() == Y(); }

void IRect::SetPivot(const Tile& tile)
{
    Area().x = tile.X();
    Area().y = tile.Y();
}

static std::vector<Tile*> Existing(const AreaTiles& area)
{
    std::vector<Tile*> tiles;
    for (Tile* tile : area)
        if (tile) tiles.push_back(tile);
    return tiles;
}

std::vector<Tile*> RectExtension::GetTiles(const IRect& rect, const IGameController& controller)
{
    return Existing(controller.GetRectAreaTiles(rect));
}

RectExtension::Place RectExtension::GetRectInfoFromPosition(const IRect& rect, const IGameController& controller, int posX, int posY)
{
    // The root is looked up by itself, so it can be null while some of the other tiles are on the
    // board.
    return {Existing(controller.GetRectAreaTiles(posX, posY, rect.Width(), rect.Height())), controller.GetTile(posX, posY)};
}

RectExtension::Place RectExtension::GetRectInfoFromDiff(const IRect& rect, const IGameController& controller, int diffX, int diffY)
{
    return GetRectInfoFromPosition(rect, controller, rect.X() + diffX, rect.Y() + diffY);
}

RectExtension::Place RectExtension::GetRectInfoFromDirection(const IRect& rect, const IGameController& controller, Direction direction,
                                                             int distance)
{
    const Coordinate diff = Coordinate::Step(direction) * distance;
    return GetRectInfoFromDiff(rect, controller, diff.Column, diff.Row);
}

std::pair<Tile*, Tile*> RectExtension::Relocate(IRect& rect, IGameController& controller, const Tile& dropFromTile, const Tile& dropToTile)
{
    const Place from = GetRectInfoFromDiff(rect, controller, 0, 0);
    const Ref<Entity> entity(dynamic_cast<Entity*>(&rect));
    // This reference keeps the entity alive while no tile holds it. A rectangle that is no entity
    // stays where it is.
    if (!entity.Get()) return {from.root, from.root};

    const Place to = GetRectInfoFromDiff(rect, controller, dropToTile.X() - dropFromTile.X(), dropToTile.Y() - dropFromTile.Y());
    // Checked before the first removal, so a refused move leaves the tiles as they were.
    if (!to.root) throw std::out_of_range("a rectangle would leave the board");
    // All removals come before the additions, since the places may overlap: a 2x2 entity moved by
    // one column keeps two of its tiles, and removing last would clear those.
    for (Tile* tile : from.tiles) tile->RemoveEntity(*entity);
    for (Tile* tile : to.tiles) tile->AddOrUpdateEntity(entity);
    rect.SetPivot(*to.root);
    return {from.root, to.root};
}

}
