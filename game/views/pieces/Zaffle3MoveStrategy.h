#pragma once

#include "game/views/pieces/CustomEntityView.h"
#include "match3/view/EntityMoveComponents.h"
#include "match3/view/EntityMoveStrategies.h"

namespace Custom
{

/// A view that bounces in its own way when it lands.
class ICustomBounceView
{
public:
    virtual Tween& CreateBounceTween(Vector2 currentOutDirection) = 0;

protected:
    ~ICustomBounceView() = default;
};

/// Falls faster and faster, swaps at one speed, and is heard when it lands.
class CustomWaitEntityMoveStrategy final : public View::WaitEntityMoveStrategy
{
public:
    CustomWaitEntityMoveStrategy();

    Ptr<Custom::CustomEntityView> CustomEntityView() const { return dynamic_cast<Custom::CustomEntityView*>(ParentEntityView().Get()); }
    void SetMovingStateForce(Gildrake::MovingState value) { SetMovingState(value); }

    Task<> Move(IPlayGameView& view, Tile& start, Tile& end, Gildrake::MovingReason reason, DrawMode drawMode) override;
    void BeforeGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
    void AfterGameUpdate(IGameController& controller, IPlayGameView& playGameView, ITileView& tileView) override;
};

/// Hops back against its fall, the higher the further it fell.
class CustomBounceTweenEntityMoveComponent final : public View::BounceTweenEntityMoveComponent
{
public:
    explicit CustomBounceTweenEntityMoveComponent(CustomWaitEntityMoveStrategy& strategy);

protected:
    void CreateBounceTween(IPlayGameView& playGameView, Vector2 currentOutDirection) override;
    void StopBounce() override { bounceTween.Stop(); }

private:
    CustomWaitEntityMoveStrategy& customStrategy;
    AnimationSlot bounceTween;
};

/// Lets a column fall at one speed, for developers who switched that on before its views were made.
class CustomSameSpeedEntityMoveComponent final : public View::IEntityMoveComponent
{
public:
    explicit CustomSameSpeedEntityMoveComponent(CustomWaitEntityMoveStrategy& strategy);

    /// Before a step of the level, from the lowest tile of a column.
    static void UpdateSpeedAll(const Tile& tile);

    void OnCreate(IEntityView& parent, Ptr<Tile> tile) override
    {
        if (base) base->OnCreate(parent, tile);
    }
    void OnDestroy() override
    {
        if (base) base->OnDestroy();
    }
    void AfterGameUpdate(IGameController&, IPlayGameView&, ITileView&) override {}
    void OnWillBeforeGameUpdate(IGameController&, IPlayGameView&, ITileView&) override {}
    void OnDidBeforeGameUpdate(IGameController&, IPlayGameView&, ITileView&) override {}
    void Move(IPlayGameView& view, Tile& start, Tile& end, MovingReason reason, DrawMode drawMode) override
    {
        if (base) base->Move(view, start, end, reason, drawMode);
    }
    void MoveWithDirection(Vector2, MovingReason) override {}
    void Conveyor(IPlayGameView& view, Tile& start, Tile& end) override
    {
        if (base) base->Conveyor(view, start, end);
    }

private:
    Ref<View::SameSpeedEntityMoveComponent> base; // none while it is switched off
};

/// How every piece of this game moves on the board.
class Zaffle3MoveStrategy final : public View::CompositeEntityMoveStrategy
{
public:
    static Ref<Zaffle3MoveStrategy> Create();
    explicit Zaffle3MoveStrategy(Ref<CustomWaitEntityMoveStrategy> base);

    void SetMovingStateForce(Gildrake::MovingState value) { base->SetMovingStateForce(value); }

private:
    Ref<CustomWaitEntityMoveStrategy> base;
};

}
