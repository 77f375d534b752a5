/*
 * Declares what a vibration motor has to answer: whether it is supported, and three ways to run
 * it, by duration, by preset, or by strength, frequency and length.
 */
#pragma once

#include "engine/core/Describe.h"

namespace Engine
{

/// The phone's vibration motor.
class Vibrator
{
public:
    NAMED_MEMBER_ENUM(Preset, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, RigidImpact, SoftImpact, None)

    virtual ~Vibrator() = default;
    virtual bool IsSupported() const = 0;
    virtual void Vibrate(int64_t milliseconds) = 0;
    virtual void Play(Preset preset) = 0;
    virtual void Play(float amplitude, float frequency, float seconds) = 0; // the first two from 0 to 1
};

}
