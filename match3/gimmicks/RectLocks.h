#pragma once

#include "engine/core/GuardEach.h"
#include "match3/blockers/Collector.h"
#include "match3/play/Mission.h"

namespace Gildrake
{

/// Shuts the pieces under it away until it has collected what it wants.
template <std::derived_from<Entity> Base> class CollectLock : public Base, public IDurability
{
public:
    int Durability() const override { return Base::Durability(); }

    bool PreventMove() const override { return true; }
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool PreventSplashHit() const override { return true; }
    bool PreventSingleTouch() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool PreventShuffle() const override { return true; }
    bool PreventGrow() const override { return true; }
    bool PreventPropagate() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool PreventClimberChange() const override { return true; }

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return HitResult::PREVENT;
    }

    /// Work goes on here whenever something flies in; what lies below is shut away all the same.
    HitResult HitOnLock(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override
    {
        return HitResult::PREVENT;
    }

    /// In the editor it is not painted, but dragged from corner to corner.
    void Apply(IEditGameController& controller, Tile* tile) override {}
    void DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles) override
    {
        if (tiles.empty()) return;
        Tile *first = tiles[0], *far = tiles[0];
        for (Tile* tile : tiles)
        {
            if (tile->X() <= first->X() && tile->Y() <= first->Y()) first = tile;
            if (tile->X() >= far->X() && tile->Y() >= far->Y()) far = tile;
        }
        this->SetPivot(*first);
        this->parameter.width = far->X() - first->X() + 1;
        this->parameter.height = far->Y() - first->Y() + 1;
        ApplyAll(controller, *first);
    }

protected:
    CollectLock(EntityIndex index, int durability) : Base(index, Layer::LOCK)
    {
        this->parameter.Durability = durability;
        this->parameter.width = this->parameter.height = 1;
    }

    /// Puts a copy down with its root on the tile, if there is room.
    virtual void ApplyAll(IEditGameController& controller, Tile& tile) { Base::Apply(controller, &tile); }

    /// An arrival is to its goal what a hit is to that of others. A goal that counts what the locks still want is ahead of the flights, so
    /// it hears of its end only when nothing flies to any of them.
    void OnCollected(IPlayGameController& controller, Tile& parentTile) override
    {
        controller.OnChangeEntity(parentTile, *this);
        const bool isAwaited = std::ranges::any_of(controller.GetBoard().template With<IHearsDestruction>(), [](const Tile* tile)
        {
            const auto* lock = tile->GetEntity<CollectLock>();
            return lock && lock->CollectingOperationCount() > 0;
        });
        Engine::GuardEach(controller.Missions(), [&](const Ref<Mission>& mission)
        {
            if (!mission.Get()) return;
            const bool isAhead = isAwaited && mission->IsFulfilled(controller);
            const MissionResult result = mission->OnHitEntity(parentTile, *this);
            if (!isAhead) controller.HandleMissionResult(parentTile, *this, result, *mission);
        });
    }
    bool BreaksAtOnce() const override { return false; }
};

class CollectColorLock : public CollectLock<ColorCollector<CollectColorLockParameter>>
{
    ENTITY(CollectColorLock)

public:
    explicit CollectColorLock(int durability = 1, ColorIndex color = ColorIndex::NONE)
        : CollectLock(EntityIndex::COLLECT_COLOR_LOCK, durability)
    {
        parameter.Color = color;
    }

    std::string GetTooltipComment() const override { return "- W + Wheel : Edit Order\n- X + Wheel : Edit Durability"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override
    {
        if (keyCode == 'x') SetTargetDurability(controller, tile, scrollAmount);
        else if (keyCode == 'w') SetTargetOrder(controller, tile, scrollAmount);
        else return false;
        return true;
    }
};

/// Collects entities of one kind and display type. There is no queue: one entity counts for all such locks.
class CollectEntityLock : public CollectLock<Collector<CollectEntityParameter>>
{
    ENTITY(CollectEntityLock)

public:
    explicit CollectEntityLock(int durability = 1, Ref<Entity> targetEntity = {})
        : CollectLock(EntityIndex::COLLECT_ENTITY_LOCK, durability)
    {
        SetTargetEntity(std::move(targetEntity));
    }

    Entity* TargetEntity() const { return parameter.Entity.Get(); } // a prototype, or null
    void SetTargetEntity(Ref<Entity> entity) { parameter.Entity = std::move(entity); }

    std::string GetTooltipComment() const override { return "X + Wheel : Edit Durability"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override
    {
        if (keyCode == 'x') SetTargetDurability(controller, tile, scrollAmount);
        return keyCode == 'x';
    }

protected:
    bool Collects(const Tile& destroyedEntityTile, const Entity& destroyedEntity) const override
    {
        return destroyedEntity.CompareTo(TargetEntity()) == 0;
    }
};

/// One lock over many pieces, which hits wear down: by one for each ability.
class FixedRectBlockerLock : public RectBlocker<DurabilityAndRectParameter>
{
    ENTITY(FixedRectBlockerLock)

public:
    FixedRectBlockerLock(int width, int height, int durability)
        : RectBlocker(EntityIndex::FIXED_RECT_BLOCKER_LOCK, durability, width, height)
    {
        SetLayer(Layer::LOCK);
    }

    void SetDurability(int value) override { parameter.durability = std::max(0, value); }
    bool PreventMove() const override { return true; }
    bool PreventSwap() const override { return !IsOneCell(); }
    bool PreventShuffle() const override { return true; }
};

}
