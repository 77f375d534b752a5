/*
 * A colour collector that fires along its direction when it goes, with wheel editing of its order,
 * durability and direction. In the editor a turn on the board first searches for room without
 * changing anything, then lifts the blocker off its old cells, rewrites its rectangle and sets it
 * down again. In the palette it turns without a search.
 */
#include "match3/blockers/DirectionClearBlockerPiece.h"

#include "match3/abilities/DirectionClearAbility.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IGameView.h"

using namespace Engine;

namespace Gildrake
{

DirectionClearBlockerPiece::DirectionClearBlockerPiece(int durability, ColorIndex color, Gildrake::Direction direction, int width,
                                                       int height)
    : Obstacle(EntityIndex::DIRECTION_CLEAR_BLOCKER_PIECE, Layer::PIECE)
{
    parameter.Durability = durability;
    parameter.Color = color;
    parameter.Direction = direction;
    parameter.width = width;
    parameter.height = height;
}

void DirectionClearBlockerPiece::InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile)
{
    ColorCollector::InitializeAfterCreateEntityInGame(controller, tile);
    // The order is asked about again because the base keeps its queue flag private. A collector
    // left out of the queue does not record a maximum.
    if (IsRootTile(tile) && !IsOrderTaken(controller)) maxDurability = Durability();
}

// The direction is read as the blocker goes, so the ability has the one it holds then.
void DirectionClearBlockerPiece::OnBeforeDestroy(IPlayGameController& controller) { SetAbility(New<DirectionClearAbility>(Direction())); }

std::string DirectionClearBlockerPiece::GetTooltipComment() const
{
    return "- O + Wheel : Edit Order\n- R + Wheel : Edit Direction\n- D + Wheel : Edit Durability";
}

bool DirectionClearBlockerPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    // True means that the key is one of its own, even if a turn finds no room and changes nothing.
    switch (keyCode)
    {
    case 'd': SetTargetDurability(controller, tile, scrollAmount); return true;
    case 'o': SetTargetOrder(controller, tile, scrollAmount); return true;
    case 'r': SetTargetDirection(controller, tile, scrollAmount); return true;
    default: return false;
    }
}

void DirectionClearBlockerPiece::SetTargetDirection(IEditGameController& controller, Tile& tile, int scrollAmount)
{
    const bool isClockwise = scrollAmount >= 1;
    if (!tile.HasEntity(*this)) // in the palette, where there is room for all
    {
        parameter.Direction = isClockwise ? NextClockwise(Direction()) : NextCounterclockwise(Direction());
        // A quarter turn makes 1 by 2 into 2 by 1.
        std::swap(parameter.width, parameter.height);
    }
    else if (!TryRotate(controller, isClockwise)) return;
    controller.OnChangeEntity(tile, *this);
}

/// The place and direction after one to three quarter turns about the corner from which it fires: the first with room for it.
std::optional<DirectionClearBlockerPiece::Turned> DirectionClearBlockerPiece::FindRoom(IEditGameController& controller,
                                                                                       bool isClockwise) const
{
    const int right = X() + Width() - 1, top = Y() + Height() - 1;
    Coordinate pivot;
    switch (Direction())
    {
    case Direction::DOWN: pivot = {right, top}; break;
    case Direction::LEFT: pivot = {right, Y()}; break;
    case Direction::UP: pivot = {X(), Y()}; break;
    case Direction::RIGHT: pivot = {X(), top}; break;
    default: throw std::out_of_range(fmt::format("Direction={}", NameOf(Direction())));
    }

    // The type needs its qualified name, because the member function Direction hides it. In front
    // of a double colon, as in the cases above, functions are ignored.
    Gildrake::Direction direction = Direction();
    Coordinate low{X(), Y()}, high{right, top};
    // Each attempt turns the previous rectangle on by a quarter, whether or not that one had room.
    // A fourth would lead back to the start.
    for (int attempt = 0; attempt < 3; ++attempt)
    {
        direction = isClockwise ? NextClockwise(direction) : NextCounterclockwise(direction);
        auto turn = [&](Coordinate corner)
        {
            // Take a 1 by 2 blocker at (2, 3) facing DOWN, with its pivot at (2, 4). Clockwise,
            // the low corner lies (0, -1) from the pivot, which turns into (-1, 0) and lands on
            // (1, 4). The high corner is the pivot and stays, so the result is 2 by 1 at (1, 4).
            const Coordinate from = corner - pivot;
            return pivot + (isClockwise ? Coordinate{from.Row, -from.Column} : Coordinate{-from.Row, from.Column});
        };
        const Coordinate a = turn(low), b = turn(high);
        // A turn can swap the corners. Counterclockwise, the same low corner lands on (3, 4), to
        // the right of the high one at (2, 4), and without sorting the width would come out as 0.
        low = {std::min(a.Column, b.Column), std::min(a.Row, b.Row)};
        high = {std::max(a.Column, b.Column), std::max(a.Row, b.Row)};
        const Turned turned{direction, low.Column, low.Row, high.Column - low.Column + 1, high.Row - low.Row + 1};

        // Its own cells count as free, since it leaves them before it is set down. A null tile
        // never does.
        auto isFree = [&](Tile* tile)
        { return tile && tile->Visible() && !tile->HasCreator() && (tile->HasEntity(*this) || CanTurnOnto(*tile)); };
        bool hasRoom = true;
        for (Tile* tile : controller.GetRectAreaTiles(turned.x, turned.y, turned.width, turned.height)) hasRoom = hasRoom && isFree(tile);
        if (hasRoom) return turned;
    }
    return {};
}

bool DirectionClearBlockerPiece::TryRotate(IEditGameController& controller, bool isClockwise)
{
    // The search comes first, so without room the blocker stays exactly as it was.
    const std::optional<Turned> turned = Guard([&] { return FindRoom(controller, isClockwise); });
    if (!turned) return false;

    // Keeps the blocker alive while its tiles let go of it, until it is set down again.
    const Ref<Entity> self(this);
    // This must run before the rectangle is rewritten below, since the cells to clear are taken
    // from it.
    for (Tile* tile : controller.GetRectAreaTiles(*this))
    {
        if (!tile) continue;
        tile->DestroyEntityForce(GetLayer());
        if (const Ptr<IEditGameView> view = controller.View()) view->OnDestroyEntity(*tile, *this, true).Start();
    }
    SetMatchState(MatchState::READY);
    parameter.x = turned->x;
    parameter.y = turned->y;
    parameter.width = turned->width;
    parameter.height = turned->height;
    parameter.Direction = turned->direction;
    // The same call now yields the new cells, and whatever they hold on this layer goes. FindRoom
    // accepts no area with a null tile, so there is no test here.
    for (Tile* tile : controller.GetRectAreaTiles(*this)) tile->DestroyEntityForce(GetLayer());
    // The blocker is set down through the tile at its new position, after the clearing, which
    // would otherwise remove it too.
    controller.GetTile(X(), Y())->SetEntity(self);
    return true;
}

}
