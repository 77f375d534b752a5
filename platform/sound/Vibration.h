#pragma once

#include "engine/device/Service.h"
#include "engine/device/Vibrator.h"

/// The sound module's way to the motor.
struct Vibration
{
    enum class IOSVibrationType { NONE = -1, LIGHT, MIDIUM, HEAVY }; // for phones that know strengths but no lengths

    static bool IsHapticSupported() { return Engine::Service<Engine::Vibrator>::Get().IsSupported(); }
    static void Vibrate(int64_t milliseconds, IOSVibrationType) { Engine::Service<Engine::Vibrator>::Get().Vibrate(milliseconds); }
};
