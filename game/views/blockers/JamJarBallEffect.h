#pragma once

#include "engine/animation/Tween.h"
#include "game/Prelude.h"
#include "game/ui/EffectHandler.h"
#include "match3/model/ColorIndex.h"

namespace Custom
{

/// A ball of jam that a jar has thrown.
class JamJarBallEffect : public EffectHandler
{
    DESCRIBE(JamJarBallEffect, EffectHandler, ball)

public:
    /// It splashes, shrinks and goes back to its pool.
    Task<> DisposeAsync(ColorIndex effectColor);

private:
    void OnEnabled() override;

    Weak<Node> ball;
    AnimationSlot shrinking;
};

}
