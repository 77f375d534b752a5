#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/parameters/GroupParameters.h"

namespace Gildrake
{

/// Lies still under the piece, and lets its tile splash its neighbours.
template <std::derived_from<Entity> Base> class Underlay : public Base
{
public:
    bool CanMove() const override { return false; }
    bool CanMoveOnConveyor() const override { return false; }
    bool PreventSendSplashHit() const override { return false; }

protected:
    using Base::Base;
};

/// Is worn down by the hits that the piece above lets through, one a frame.
class NormalShade : public Underlay<Durable<EntityWithParameter<DurabilityParameter>,
                                            HitRules{.splashedBy = SplashedBy::Nothing, .whileBusy = HitResult::NONE, .shields = false}>>
{
    ENTITY(NormalShade)

public:
    explicit NormalShade(int durability = 1, int displayType = 0) : Underlay(EntityIndex::NORMAL_SHADE, Layer::SHADE)
    {
        parameter.Durability = durability;
        SetDisplayType(displayType);
    }

    bool PreventSpread() const override { return true; }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    int64_t hitFrame = 0;
};

/// Once on a tile it stays there, and goes on to others with the effects that start from it.
class Spread : public Underlay<EntityWithParameter<ZeroParameter>>
{
    ENTITY(Spread)

public:
    Spread() : Underlay(EntityIndex::SPREAD, Layer::SPREAD) {}

    bool CanDestroy() const override { return false; }
    bool CanCreateOnTile(const Tile& tile) const override;
};

/// After each move, what stands on the panels of a group goes round by their order.
class SwitchPanel : public Underlay<EntityWithParameter<GroupAndOrderParameter>>
{
    ENTITY(SwitchPanel)

public:
    explicit SwitchPanel(int group = 0) : Underlay(EntityIndex::SWITCH_PANEL, Layer::PANEL)
    {
        parameter.Group = group;
        parameter.Order = 1;
    }

    int Group() const { return parameter.Group; }
    int Order() const { return parameter.Order; }
    void SetOrder(IGameController& controller, Tile& tile, int scrollAmount);

    bool PreventSpread() const override { return true; }
    std::string GetTooltipComment() const override { return "- S + Wheel : Edit Order"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;
};

/// After each move, the normal piece on it gets a durable cover.
class MakeDurableCoverPanel : public Underlay<EntityWithParameter<ZeroParameter>>
{
    ENTITY(MakeDurableCoverPanel)

public:
    MakeDurableCoverPanel() : Underlay(EntityIndex::MAKE_DURABLE_COVER_PANEL, Layer::PANEL) {}

    bool PreventGrow() const override { return true; }
    bool PreventSpread() const override { return true; }
};

}
