#pragma once

#include "engine/animation/Animation.h"
#include "engine/drawing/Particles.h"
#include "game/Prelude.h"
#include "match3/view/PlayGameView.h"
#include "ui_framework/pools/Recycler.h"

/// What is seen when a play booster is used. Its clip begins when it leaves the pool, calls at the moment of the hit, and sends it back
/// with OnFinishAnimation.
class BoosterAnimationHandler : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(BoosterAnimationHandler, Q7NModule::VQPool::Recycler, OnFinishAnimation)

public:
    using PlayGameView = Gildrake::View::PlayGameView;
    using Tiles = std::vector<Gildrake::Tile*>;

    /// Ends at the hit, or with the animation if that has none.
    virtual Task<> HandleBoosterAnimation(PlayGameView& view, Tiles tiles) = 0;
    void OnFinishAnimation();

protected:
    void OnEnabled() override { GetNode().Get<Animation>()->Restart(); }
    void OnDisabled() override { canUseAbility.GiveUp(); }
    void PlaceAt(PlayGameView& view, const Gildrake::Tile& tile);
    void ShakeBoard();
    void ReportHit(std::string_view event);

    Completion<> canUseAbility{*this};

private:
    Weak<PlayGameView> board;
};

class HammerAnimationHandler : public BoosterAnimationHandler
{
    DESCRIBE(HammerAnimationHandler, BoosterAnimationHandler, OnUseHammer, OnUseCrossHammer, OnUseAbility)

public:
    Task<> HandleBoosterAnimation(PlayGameView& view, Tiles tiles) override;
    void OnUseHammer();
    void OnUseCrossHammer();
    void OnUseAbility();
};

/// Sweeps a row from its left end, or a column from its foot.
class HoneyBrushAnimationHandler : public BoosterAnimationHandler
{
    DESCRIBE(HoneyBrushAnimationHandler, BoosterAnimationHandler, line, honeyTrail, OnHitTile, CanUseAbility)

public:
    Task<> HandleBoosterAnimation(PlayGameView& view, Tiles tiles) override;
    void OnHitTile();
    void CanUseAbility() { canUseAbility.Set(); }

private:
    Gildrake::LineDirection line = Gildrake::LineDirection::HORIZONTAL;
    Weak<Particles> honeyTrail;
};

class MagicGloveAnimationHandler : public BoosterAnimationHandler
{
    DESCRIBE(MagicGloveAnimationHandler, BoosterAnimationHandler, OnSwitchEvent)

public:
    Task<> HandleBoosterAnimation(PlayGameView& view, Tiles tiles) override;
    void OnSwitchEvent();
};

class MiniBombAnimationHandler : public BoosterAnimationHandler
{
    DESCRIBE(MiniBombAnimationHandler, BoosterAnimationHandler, OnHitTile)

public:
    Task<> HandleBoosterAnimation(PlayGameView& view, Tiles tiles) override;
    void OnHitTile();
};
