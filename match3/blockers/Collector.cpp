/*
 * Takes in destroyed entities until a collector has all it wants, then breaks it. OnDestroyEntity
 * asks Collects and Claim, and DecreaseDurability takes the point off, shows the flight and, for
 * the last one, waits for the others before destroying the collector. Collectors of one kind and
 * colour form a queue, found by searching the board's tiles, and a list shared on the board stops
 * one piece from counting twice.
 */
#include "match3/blockers/Collector.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

template <std::derived_from<AbstractRectParameter> T>
bool Collector<T>::OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity)
{
    // Answering for the root tile alone keeps a collector over several cells from taking one
    // entity more than once.
    if (!this->IsRootTile(parentTile) || !controller.IsInsideCurrentCamera(parentTile)) return false;
    // Claim may note the entity in the shared list, so it must come after Collects has accepted
    // it.
    if (Collects(destroyedEntityTile, destroyedEntity) && Claim(controller, destroyedEntity))
        DecreaseDurability(controller, parentTile, destroyedEntityTile, destroyedEntity).Start();
    return false;
}

template <std::derived_from<AbstractRectParameter> T>
Task<> Collector<T>::DecreaseDurability(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile,
                                        Entity& destroyedEntity)
{
    // The point comes off before the flight, so a claim made meanwhile sees what is still wanted.
    SetDurability(Durability() - 1);
    // The flag also keeps Validate from breaking the collector while its last flights are under
    // way.
    const bool isLast = flights.isBreaking = Durability() < 1;
    const bool isShown = bool(controller.View()), waits = isLast && (isShown || !BreaksAtOnce());
    const TileHold hold = waits ? parentTile.Hold(LockType::Collect) : TileHold(); // the turn does not end before it broke

    if (isShown)
    {
        // The first entity of a new frame starts the order again. Three taken in frame 10 get 0, 1
        // and 2, and one in frame 11 gets 0.
        if (std::exchange(flights.lastCollectFrame, controller.FrameCount()) < controller.FrameCount()) flights.collectOrder = 0;
        ++flights.collectingOperationCount;
        co_await controller.View()->OnCollectEntity(destroyedEntityTile, destroyedEntity, parentTile, *this, Durability(),
                                                    flights.collectOrder++);
        --flights.collectingOperationCount;
    }
    OnCollected(controller, parentTile);
    if (!isLast) co_return;

    // Flights may land out of order. If the last of three lands first, the count is still 2, and
    // the break waits until it is 0.
    if (!BreaksAtOnce()) co_await controller.GetClock().Next(controller.CancellationToken());
    while (flights.collectingOperationCount > 0) co_await controller.GetClock().Next(controller.CancellationToken());
    parentTile.DestroyEntityWithAbility(controller, *this, HitType::ABILITY).Start();
}

template <std::derived_from<AbstractRectParameter> T> void Collector<T>::Validate(Tile& tile, IPlayGameController& controller)
{
    // The exchange stands last so that the flag is set only when the collector really breaks here.
    // Later calls then find it set and leave.
    if (Durability() >= 1 || !this->IsRootTile(tile) || std::exchange(flights.isBreaking, true)) return;
    tile.DestroyEntityWithAbility(controller, *this, HitType::ABILITY).Start();
}

template <std::derived_from<AbstractRectParameter> T>
void Collector<T>::SetTargetDurability(IEditGameController& controller, Tile& tile, int scrollAmount)
{
    SetDurability(Scrolled(Durability(), scrollAmount, 1));
    controller.OnChangeEntity(tile, *this);
}

// ---- queues. They are read from the board: a copied level has its own, and a collector that goes otherwise never holds up the rest

template <std::derived_from<AbstractRectParameter> T>
template <class Test>
bool ColorCollector<T>::AnyOtherInQueue(const IGameController& controller, Test&& test) const
{
    return std::ranges::any_of(controller.Tiles(), [&](const Tile* tile)
    {
        // A collector is itself an IValidateEntity, so a tile without one can be passed over.
        // Comparing with this leaves the asker out, on whichever of its cells it is met.
        const Entity* entity = tile->Has<IValidateEntity>() ? tile->GetEntity(this->Index()) : nullptr;
        const auto* other = entity && entity != this ? entity->As<ColorCollector>() : nullptr;
        return other && other->isQueued && other->Color() == Color() && test(*other);
    });
}

template <std::derived_from<AbstractRectParameter> T> bool ColorCollector<T>::IsOrderTaken(const IGameController& controller) const
{
    return AnyOtherInQueue(controller, [&](const ColorCollector& other) { return other.Order() == Order(); });
}

template <std::derived_from<AbstractRectParameter> T>
void ColorCollector<T>::InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile)
{
    if (!this->IsRootTile(tile)) return;
    // Of two with the same colour and order, the first to be initialised joins the queue. The
    // second finds it there and stays out, so IsNextPiece is false for it from then on.
    isQueued = !IsOrderTaken(controller);
    if (!isQueued)
        Log::Warning(fmt::format("Two {} of colour {} have the order {}; the one on {} will not collect", this->ClassName(),
                                 Color().Value(), Order(), tile));
}

template <std::derived_from<AbstractRectParameter> T> bool ColorCollector<T>::IsNextPiece(const IGameController& controller) const
{
    // One that has all it wants no longer counts as ahead, even while its pieces still fly. With
    // orders 0 and 1, the second has its turn as soon as the first reaches durability 0.
    const auto isAhead = [&](const ColorCollector& other) { return other.Durability() >= 1 && other.Order() < Order(); };
    return isQueued && this->Durability() >= 1 && !AnyOtherInQueue(controller, isAhead);
}

template <std::derived_from<AbstractRectParameter> T>
bool ColorCollector<T>::Claim(IPlayGameController& controller, Entity& destroyedEntity)
{
    if (!IsNextPiece(controller)) return false;
    std::vector<Weak<Entity>>& lastPieces = controller.GetBoard().Shared<LastPieces>().list;
    std::erase_if(lastPieces, [](const Weak<Entity>& piece) { return !piece.IfAlive(); });
    // Say A wants one more and B is next. A takes the piece and drops to 0, which makes B next
    // while the same piece is still being announced. Finding it in the list, B refuses it.
    if (std::ranges::any_of(lastPieces, [&](const Weak<Entity>& piece) { return piece.IfAlive() == &destroyedEntity; })) return false;
    // Noting the last piece is enough: before that, the collector still has points left and keeps
    // the next one from its turn. The durability is read here before DecreaseDurability lowers it.
    if (this->Durability() == 1) lastPieces.emplace_back(&destroyedEntity);
    return true;
}

template <std::derived_from<AbstractRectParameter> T>
void ColorCollector<T>::SetTargetOrder(IEditGameController& controller, Tile& tile, int scrollAmount)
{
    this->parameter.Order = Scrolled(Order(), scrollAmount, 0);
    controller.OnChangeEntity(tile, *this);
}

// The member templates are defined in this source file, so a collector with another parameter type
// needs its instantiation here and its extern line in the header.
template class Collector<CollectEntityParameter>;
template class Collector<CollectColorLockParameter>;
template class Collector<DirectionClearParameter>;
template class ColorCollector<CollectColorLockParameter>;
template class ColorCollector<DirectionClearParameter>;

}
