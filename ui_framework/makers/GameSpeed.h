#pragma once

#include "engine/core/Describe.h"
#include "engine/core/TimeScale.h"

/// How fast testers let the game run, with keys and in the makers' panel: in steps of ten.
class GameSpeed
{
    DESCRIBE(GameSpeed, void, HastenSpeed, SlowSpeed, Pause)

public:
    static void HastenSpeed() { Set(scale.Factor() < 1 ? 1 : 10); }
    static void SlowSpeed() { Set(scale.Factor() > 1 ? 1 : 0.1f); }
    static void Pause() { Set(scale.Factor() == 1 ? 0 : 1); }

    static float Get() { return scale.Factor(); }
    static void Set(float factor) { scale.SetFactor(factor); }

private:
    [[clang::no_destroy]] static inline Engine::TimeScale scale;
};
