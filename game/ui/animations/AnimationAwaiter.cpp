/*
 * Waits until an animation event sets a flag, but no longer than a time limit, which comes from
 * the states' lengths unless one was set.
 */
#include "game/ui/animations/AnimationAwaiter.h"

#include "engine/animation/Animation.h"
#include "engine/core/Clock.h"
#include "engine/core/Patience.h"
#include "engine/scene/Node.h"

REGISTER(AnimationAwaiter)

float AnimationAwaiter::LengthOfAllStates() const
{
    const Ptr<Animation> animator = GetNode().Get<Animation>();
    float length = 0;
    for (const AnimatorFile::Part& part : animator->File()->parts)
        for (const AnimatorFile::State& state : part.states) length += state.length;
    return length;
}

Task<> AnimationAwaiter::WaitForAnimationEnd(Cancellation::Token token)
{
    // An earlier run may have left this set, which would end the wait at once.
    isAnimateEnd = false;
    if (maxTimeSecond <= 0) maxTimeSecond = LengthOfAllStates();
    co_await AtMost(maxTimeSecond, [this] { return isAnimateEnd; }, token);
}
