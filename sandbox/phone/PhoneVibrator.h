#pragma once

#include "engine/device/Vibrator.h"

namespace Sandbox
{

/// Nothing shakes a desktop: it only keeps count of what the hand would have felt.
class PhoneVibrator final : public Engine::Vibrator
{
public:
    static PhoneVibrator& Installed();

    bool IsSupported() const override { return hasMotor; }
    void Vibrate(int64_t milliseconds) override { buzzedMilliseconds += milliseconds; }
    void Play(Preset preset) override
    {
        if (preset != Preset::None) ++pulses;
        lastPreset = preset;
    }
    void Play(float amplitude, float frequency, float seconds) override { buzzedMilliseconds += int64_t(seconds * 1000); }

    bool hasMotor = true;
    int64_t buzzedMilliseconds = 0;
    int pulses = 0;
    Preset lastPreset = Preset::Selection;
};

}
