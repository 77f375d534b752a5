#include "match3/blockers/DirectionClearBlockerPiece.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "match3/abilities/DirectionClearAbility.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

DirectionClearBlockerPiece::DirectionClearBlockerPiece(int durability, ColorIndex color, Gildrake::Direction direction, int width,
                                                       int height)
    : EntityWithRect(EntityIndex::DIRECTION_CLEAR_BLOCKER_PIECE, Layer::PIECE)
{
    parameter.Durability = durability;
    parameter.Color = color;
    parameter.Direction = direction;
    parameter.width = width;
    parameter.height = height;
}

void DirectionClearBlockerPiece::InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile)
{
    if (!IsRootTile(tile)) return;
    for (Tile* other : controller.Tiles())
    {
        const auto* blocker = other->GetEntity<DirectionClearBlockerPiece>();
        if (!blocker || blocker == this || !blocker->isQueued || blocker->Color() != Color() || blocker->Order() != Order()) continue;
        Log::Warning(fmt::format("Two direction-clear blockers of colour {} have the order {}; the one on {} will not collect",
                                 Color().Value(), Order(), tile));
        return;
    }
    isQueued = true;
    maxDurability = Durability();
}

/// The queue is read from the board: a copied level has its own, and one that goes otherwise never holds up the rest.
DirectionClearBlockerPiece* DirectionClearBlockerPiece::FirstInQueue(IPlayGameController& controller) const
{
    DirectionClearBlockerPiece* first = nullptr;
    for (Tile* tile : controller.Tiles())
    {
        auto* blocker = tile->GetEntity<DirectionClearBlockerPiece>();
        if (!blocker || !blocker->isQueued || blocker->Durability() == 0 || blocker->Color() != Color()) continue;
        if (!first || blocker->Order() < first->Order()) first = blocker;
    }
    return first;
}

bool DirectionClearBlockerPiece::IsNextPiece(IPlayGameController& controller) const
{
    return Durability() >= 1 && FirstInQueue(controller) == this;
}

bool DirectionClearBlockerPiece::OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile,
                                                 Entity& destroyedEntity)
{
    if (destroyedEntity.GetColor() != Color() || !IsRootTile(parentTile) || !controller.IsInsideCurrentCamera(parentTile)) return false;
    if (taken.Get() == &destroyedEntity || !IsNextPiece(controller)) return false;
    DecreaseDurability(controller, parentTile, destroyedEntityTile, destroyedEntity).Start();
    return false;
}

Task<> DirectionClearBlockerPiece::DecreaseDurability(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile,
                                                      Entity& destroyedEntity)
{
    const bool isFinalCollect = --parameter.Durability == 0;
    if (isFinalCollect)
        if (DirectionClearBlockerPiece* next = FirstInQueue(controller)) next->taken = &destroyedEntity;

    const Ptr<IPlayGameView> view = controller.View();
    if (!view)
    {
        if (isFinalCollect) parentTile.DestroyEntityWithAbility(controller, *this, HitType::ABILITY).Start();
        co_return;
    }

    if (lastCollectFrame < controller.FrameCount())
    {
        lastCollectFrame = controller.FrameCount();
        collectOrder = 0;
    }
    const TileHold hold = isFinalCollect ? parentTile.Hold(LockType::Collect) : TileHold();
    ++collectingOperationCount;
    co_await view->OnCollectEntity(destroyedEntityTile, destroyedEntity, parentTile, *this, Durability(), collectOrder++);
    --collectingOperationCount;
    if (!isFinalCollect) co_return;

    while (collectingOperationCount > 0) co_await controller.GetClock().Next(controller.CancellationToken());
    parentTile.DestroyEntityWithAbility(controller, *this, HitType::ABILITY).Start();
}

void DirectionClearBlockerPiece::OnBeforeDestroy(IPlayGameController& controller) { SetAbility(New<DirectionClearAbility>(Direction())); }

std::string DirectionClearBlockerPiece::GetTooltipComment() const
{
    return "- O + Wheel : Edit Order\n- R + Wheel : Edit Direction\n- D + Wheel : Edit Durability";
}

bool DirectionClearBlockerPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    switch (keyCode)
    {
    case 'd': parameter.Durability = std::max(1, parameter.Durability + scrollAmount); break;
    case 'o': parameter.Order = std::max(0, parameter.Order + scrollAmount); break;
    case 'r':
        if (!TryRotate(controller, scrollAmount >= 1)) return true;
        break;
    default: return false;
    }
    controller.OnChangeEntity(tile, *this);
    return true;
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

    Gildrake::Direction direction = Direction();
    Coordinate low{X(), Y()}, high{right, top};
    for (int attempt = 0; attempt < 3; ++attempt)
    {
        direction = isClockwise ? NextClockwise(direction) : NextCounterclockwise(direction);
        auto turn = [&](Coordinate corner)
        {
            const Coordinate from = corner - pivot;
            return pivot + (isClockwise ? Coordinate{from.Row, -from.Column} : Coordinate{-from.Row, from.Column});
        };
        const Coordinate a = turn(low), b = turn(high);
        low = {std::min(a.Column, b.Column), std::min(a.Row, b.Row)};
        high = {std::max(a.Column, b.Column), std::max(a.Row, b.Row)};
        const Turned turned{direction, low.Column, low.Row, high.Column - low.Column + 1, high.Row - low.Row + 1};

        auto isFree = [&](Tile* tile)
        { return tile && tile->Visible() && !tile->HasCreator() && (tile->HasEntity(*this) || !tile->HasLayer(GetLayer())); };
        bool hasRoom = true;
        for (Tile* tile : controller.GetRectAreaTiles(turned.x, turned.y, turned.width, turned.height)) hasRoom = hasRoom && isFree(tile);
        if (hasRoom) return turned;
    }
    return {};
}

bool DirectionClearBlockerPiece::TryRotate(IEditGameController& controller, bool isClockwise)
{
    const std::optional<Turned> turned = FindRoom(controller, isClockwise);
    if (!turned) return false;

    const Ref<Entity> self(this);
    for (Tile* tile : controller.GetRectAreaTiles(*this))
        if (tile) tile->DestroyEntityForce(GetLayer(), false, true);
    SetMatchState(MatchState::READY);
    parameter.x = turned->x;
    parameter.y = turned->y;
    parameter.width = turned->width;
    parameter.height = turned->height;
    parameter.Direction = turned->direction;
    controller.GetTile(X(), Y())->SetEntity(self);
    return true;
}

}
