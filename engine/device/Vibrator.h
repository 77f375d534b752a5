#pragma once

#include <cstdint>

namespace Engine
{

/// The phone's vibration motor.
class Vibrator
{
public:
    enum class Preset { Selection, MediumImpact, HeavyImpact };

    virtual ~Vibrator() = default;
    virtual bool IsSupported() const = 0;
    virtual void Vibrate(int64_t milliseconds) = 0;
    virtual void Play(Preset preset) = 0;
};

}
