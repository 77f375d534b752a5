#pragma once

#include "engine/core/Task.h"
#include "game/Prelude.h"

/// Short knocks that the hand feels. Devices that cannot do it, and players who switched it off, get none.
class VibrationHelper
{
public:
    enum class Power { Light, Medium, Heavy };
    enum class Interval { Short, Medium, Long };

    static bool IsAvailable();

    static void VibrateLevel1() { VibrateInternal(Power::Light); }
    static void VibrateLevel2() { VibrateInternal(Power::Medium); }
    static void VibrateLevel3() { VibrateInternal(Power::Heavy); }
    /// One at once and the others in game time, never so close that they run into each other.
    static void VibrateRepeat(int repeatCount, Interval interval, Power power);

    static float GetDuration(Power power); // seconds
    static float GetAmplitude(Power power);
    static float ToSecond(Interval interval);

private:
    static void VibrateInternal(Power power);
    static Task<> VibrateRepeatInternal(int repeatCount, float repeatRate, Power power);
};
