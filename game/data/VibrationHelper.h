#pragma once

#include "engine/core/Task.h"

/// Short knocks that the hand feels. Devices that cannot do it, and players who switched it off, get none.
struct VibrationHelper
{
    enum class Power { Light, Medium, Heavy };
    enum class Interval { Short, Medium, Long };

    static void VibrateLevel1() { Vibrate(Power::Light); }
    static void VibrateLevel2() { Vibrate(Power::Medium); }
    static void VibrateLevel3() { Vibrate(Power::Heavy); }
    static Engine::Task<> VibrateRepeat(int repeatCount, Interval interval, Power power);

    /// The device installs itself here.
    static inline void (*Vibrate)(Power) = [](Power) {};
};
