/*
 * Builds a tween on demand and holds on to it, so that while its slot is running a further play
 * call only steers the tween already there.
 */
#include "engine/animation/TweenAnimation.h"

#include "engine/drawing/Fades.h"
#include "engine/drawing/Opacity.h"

namespace Engine
{

REGISTER(TweenAnimation)

Tween& TweenAnimation::Make() const
{
    switch (property)
    {
    case Property::Scale: return ScaleTo(GetNode(), to, duration);
    case Property::Angle: return RotateTo(GetNode(), to.x, duration);
    case Property::Opacity: return FadeTo(GetNode().GetOrAdd<Opacity>(), to.x, duration);
    default: return MoveAnchoredTo(GetNode(), to, duration);
    }
}

void TweenAnimation::PlayForward()
{
    // Target, duration, ease and delay are read here alone, so changing them during a run has no
    // effect on it.
    if (!slot.IsRunning())
    {
        tween = &Make().SetEase(ease).SetDelay(delay).SetRelative(isRelative).SetKept();
        slot = *tween;
    }
    tween->PlayForward();
}

void TweenAnimation::PlayBackwards()
{
    if (slot.IsRunning()) tween->PlayBackwards();
}

}
