#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// A rectangle that takes in entities that are destroyed anywhere on the board, one for each point of its durability. It breaks
/// when the last has arrived; no hit harms it.
template <std::derived_from<AbstractRectParameter> T>
class Collector : public EntityWithRect<T>, public IValidateEntity, public IHearsDestruction
{
public:
    /// What it still wants. Those that fly towards it are taken off already.
    int Durability() const { return this->parameter.Durability; }
    void SetDurability(int value) { this->parameter.Durability = value; }
    int CollectingOperationCount() const { return flights.collectingOperationCount; }

    bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) override;

    /// One that was saved or copied when it had all it wanted has no flight to wait for.
    void Validate(Tile& tile, IPlayGameController& controller) override;

    void SetTargetDurability(IEditGameController& controller, Tile& tile, int scrollAmount);

protected:
    using EntityWithRect<T>::EntityWithRect;

    /// Whether it wants such an entity, and whether it is its turn.
    virtual bool Collects(const Tile& destroyedEntityTile, const Entity& destroyedEntity) const = 0;
    virtual bool Claim(IPlayGameController& controller, Entity& destroyedEntity) { return Durability() >= 1; }

    /// One has arrived; without a view, at once.
    virtual void OnCollected(IPlayGameController& controller, Tile& parentTile) {}

    /// Without a view: whether it breaks in the middle of the hit that brought the last one, or with the next frame.
    virtual bool BreaksAtOnce() const { return true; }

private:
    /// What runs on this very board: a copy has none of it.
    struct Flights
    {
        int collectingOperationCount = 0, collectOrder = 0;
        int64_t lastCollectFrame = 0;
        bool isBreaking = false;

        Flights() = default;
        Flights(const Flights&) {}
    };

    Task<> DecreaseDurability(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity);

    Flights flights;
};

/// Collects what has its colour. Those of one kind and colour are filled one after the other, by their order.
template <std::derived_from<AbstractRectParameter> T> class ColorCollector : public Collector<T>, public IColor
{
public:
    ColorIndex Color() const override { return this->parameter.Color; }
    void SetColor(ColorIndex color) override { this->parameter.Color = color; }
    int Order() const { return this->parameter.Order; }

    /// It joins the queue, unless its place there is taken.
    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override;

    /// Whether the next piece of its colour is its own.
    bool IsNextPiece(const IGameController& controller) const;

    void SetTargetOrder(IEditGameController& controller, Tile& tile, int scrollAmount);

protected:
    using Collector<T>::Collector;

    bool IsOrderTaken(const IGameController& controller) const;

    bool Collects(const Tile& destroyedEntityTile, const Entity& destroyedEntity) const override
    {
        return destroyedEntity.GetColor() == Color();
    }
    bool Claim(IPlayGameController& controller, Entity& destroyedEntity) override;

private:
    /// Everyone hears of a destroyed piece in turn: one that filled a collector must not count for the next in the queue too.
    struct LastPieces
    {
        std::vector<Weak<Entity>> list;
    };

    template <class Test> bool AnyOtherInQueue(const IGameController& controller, Test&& test) const;

    bool isQueued = false;
};

extern template class Collector<CollectEntityParameter>;
extern template class Collector<CollectColorLockParameter>;
extern template class Collector<DirectionClearParameter>;
extern template class ColorCollector<CollectColorLockParameter>;
extern template class ColorCollector<DirectionClearParameter>;

}
