#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "game/Prelude.h"

/// A bar whose picture leaves some of its fill free at the ends.
class Gauge : public Component
{
    DESCRIBE(Gauge, Component, gaugeMask, minValue, maxValue, allowEmptyAndFull)

public:
    /// The tween that takes it there; none when it is there at once.
    virtual Ptr<Tween> UpdateGauge(float currentValue, float most, bool instant = false, float duration = 0.5f);
    virtual Ptr<Tween> UpdateGauge(float normalizedValue, bool instant = false, float duration = 0.5f);
    Ptr<Tween> UpdateGauge(int currentValue, int most, bool instant = false, float duration = 0.5f)
    {
        return UpdateGauge(float(currentValue), float(most), instant, duration);
    }
    float GetFillAmount(float normalizedValue, bool allowFillEmptyOrFull) const;

    float LastSetNormalizedValue = 0;

protected:
    void OnDisabled() override;

private:
    Weak<Image> gaugeMask;
    float minValue = 0, maxValue = 1; // the fills at 0 and at 1
    bool allowEmptyAndFull = false; // but just at 0 it is empty, and at 1 full
    AnimationSlot filling;
};
