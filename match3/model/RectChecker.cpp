/*
 * Decides whether pieces that cover a rectangle can fall from one tile towards another. HasSpace
 * picks the movable pieces with a rectangle, Fits shifts each by the step between the tiles, and
 * RoomAt judges the cells it would then cover. Nothing on the board is changed.
 */
#include "match3/model/RectChecker.h"

#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

enum class Room { None, Partly, Full };

/// Whether the falling entity can take these cells. There is room in part where some of them are holes to fall through.
static Room RoomAt(const IGameController& controller, int posX, int posY, const IRect& rect, const Entity& falling)
{
    int found = 0, usable = 0;
    for (Tile* tile : controller.GetRectAreaTiles(posX, posY, rect.Width(), rect.Height()))
    {
        if (!tile) continue;
        ++found;
        if (tile->IsLocked() || tile->IsLockedDrop()) return Room::None;
        if (tile->HasEntity(falling))
        {
            ++usable;
            continue;
        }
        // A tile that lets pieces through is judged by its drops, another one by whether a piece
        // may be placed.
        const bool droppable = tile->CanPassThrough() ? tile->DropCount() >= 1 && !tile->CanMove() : tile->CanPlacePiece();
        if (!droppable) return Room::None;
        // Invisible tiles pass but do not count: a 2x2 piece over two visible free cells and two
        // invisible ones has 2 of 4, which is Partly. Cells off the board lower the count in the
        // same way.
        if (tile->Visible()) ++usable;
    }
    if (found == 0) return Room::None;
    return usable == rect.Width() * rect.Height() ? Room::Full : Room::Partly;
}

static bool Fits(const IGameController& controller, const Entity& entity, const IRect& rect, const Tile& from, const Tile& to)
{
    // The fall may start from a tile that is not the pivot, so its offset is kept: a pivot at
    // column 3 seen from column 4 gives dx -1.
    const int dx = rect.X() - from.X(), dy = rect.Y() - from.Y();
    const auto roomAt = [&](const Tile& tile) { return RoomAt(controller, tile.X() + dx, tile.Y() + dy, rect, entity); };
    if (from.EntrancePortal() && to.ExitPortal() && roomAt(to) != Room::Full) return false;

    const Direction direction = from.GetDirection(to);
    if (direction == Direction::NONE) return rect.IsOneCell() && roomAt(to) == Room::Full;

    // Room in part means looking one tile further the same way, until the answer is clear or the
    // board ends.
    for (const Tile* tile = &to; tile; tile = tile->Neighbour(direction))
    {
        const Room room = roomAt(*tile);
        if (room != Room::Partly) return room == Room::Full;
    }
    return false;
}

bool RectChecker::HasSpace(IPlayGameController& controller, const Tile& dropFromTile, const Tile& dropToTile)
{
    if (!dropFromTile.HasRect()) return true;
    return std::ranges::all_of(dropFromTile.Entities(), [&](const Entity* entity)
    {
        if (entity->GetLayer() != Layer::PIECE || !entity->CanMove()) return true;
        const IRect* rect = entity->As<IRect>();
        return !rect || Fits(controller, *entity, *rect, dropFromTile, dropToTile);
    });
}

}
