#pragma once

#include "engine/core/Task.h"
#include "engine/scene/Component.h"
#include "game/Prelude.h"

/// Beside an Animation whose last event calls OnAnimateEnd: lets code wait for that, but not for ever.
class AnimationAwaiter : public Component
{
    DESCRIBE(AnimationAwaiter, Component, maxTimeSecond, OnAnimateEnd)

public:
    Task<> WaitForAnimationEnd(Cancellation::Token token = {});
    void OnAnimateEnd() { isAnimateEnd = true; }

private:
    float LengthOfAllStates() const;

    float maxTimeSecond = 0; // unless above 0, as long as all its states together
    bool isAnimateEnd = false;
};
