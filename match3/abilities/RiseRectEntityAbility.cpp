/*
 * Swaps a rectangular entity with the row of tiles above it. Run first asks CanSwapWith about that
 * whole row and gives up before it has changed anything if one tile refuses. It then rewrites the
 * board in one go, and OnMoveAsync shows the moves side by side; Run waits for the one of the
 * rectangle.
 */
#include "match3/abilities/RiseRectEntityAbility.h"

#include "engine/core/Format.h"
#include "foundation/logging/Debugger.h"
#include "match3/model/IPlayGameController.h"
#include "match3/model/RectExtension.h"

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

namespace Gildrake
{

Task<> RiseRectEntityAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    const Ref<Entity> entity(RiseEntity());
    if (!entity->As<IRect>())
    {
        Debugger::Assert(false, Format("RiseRectEntityAbility.SwapEntity :: {0} is not IRect!!", entity->ToString()));
        co_return;
    }
    IRect& rect = *entity->As<IRect>();
    // With Y 2 and height 2 the rectangle fills rows 2 and 3, so row 4 is checked. Its pieces go
    // to row 2, and the rectangle ends on rows 3 and 4.
    const int left = rect.X(), bottom = rect.Y(), above = rect.Y() + rect.Height();
    for (int x = left; x < left + rect.Width(); ++x)
        if (!CanSwapWith(controller, controller.GetTile(x, above))) co_return;

    struct Drop
    {
        // Keeps the piece alive between its removal from one tile and its arrival on the other.
        Ref<Entity> piece;
        Tile *from, *to;
    };
    std::vector<Drop> drops;
    for (int x = left; x < left + rect.Width(); ++x)
    {
        Tile *from = controller.GetTile(x, above), *to = controller.GetTile(x, bottom);
        if (!to) Debugger::Assert(false, Format("RiseRectEntityAbility.SwapEntity :: Controller not has ({0},{1}) Tile!!", x, bottom));
        else if (from->Piece()) drops.push_back({Ref<Entity>(from->Piece()), from, to});
    }

    // The board changes as a whole before anything is shown.
    Tile &start = *Ptr(controller.GetTile(left, bottom)), &end = *start.Up();
    // The order matters: the upper row is emptied before the rectangle enters it, and the bottom
    // row takes the pieces once the rectangle has left.
    for (const Drop& drop : drops) drop.from->RemoveEntity(*drop.piece);
    RectExtension::Relocate(rect, controller, start, end);
    for (const Drop& drop : drops) drop.to->AddOrUpdateEntity(drop.piece);

    for (const Drop& drop : drops) OnMoveAsync(*drop.piece, *drop.to, controller, *drop.from).Start();
    co_await OnMoveAsync(*entity, end, controller, start);
}

bool RiseRectEntityAbility::CanSwapWith(IPlayGameController& controller, const Tile* candidateTile)
{
    if (!candidateTile || !candidateTile->Visible() || !controller.IsInsideCurrentCamera(*candidateTile)) return false;
    if (candidateTile->Entities().empty()) return true;
    if (!candidateTile->CanMove()) return false;
    // A goal lies above the pieces too, and a treasure has to climb onto it.
    const auto holdsDown = [](const Entity* entity)
    { return entity->GetLayer() > Layer::PIECE && entity->GetLayer() != Layer::TREASURE_GOAL; };
    if (std::ranges::any_of(candidateTile->Entities(), holdsDown)) return false;
    const Entity* piece = candidateTile->Piece();
    if (!piece) return true;
    const IRect* rect = piece->As<IRect>();
    // A piece that is itself a rectangle of several cells cannot drop through a single column.
    return piece->CanMove() && (!rect || rect->IsOneCell());
}

Task<> RiseRectEntityAbility::OnMoveAsync(Entity& canMoveEntity, Tile& toTile, IPlayGameController& controller, Tile& fromTile)
{
    // The holds live in this coroutine until the move has been shown. A rectangle locks each tile
    // it covers, a single piece just the drop into its tile.
    std::vector<TileHold> holds;
    if (const IRect* rect = toTile.GetMovableRect())
        for (Tile* tile : RectExtension::GetTiles(*rect, controller)) holds.push_back(tile->Hold(LockType::Move));
    else holds.push_back(toTile.HoldDrop());
    co_await controller.OnMoveOnly(canMoveEntity, fromTile, toTile);
}

}
