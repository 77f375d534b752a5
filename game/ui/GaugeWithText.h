#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

/// A bar that fills up, with its numbers.
class GaugeWithText : public Component
{
    DESCRIBE(GaugeWithText, Component, fillImage, gaugeText, minFillAmount, maxFillAmount, countsUp)

public:
    /// Ends when the bar has got there. The same numbers again change nothing.
    virtual Task<> UpdateGauge(int value, int maxValue, bool instant = false, float duration = 0.5f, int minValue = 0);
    void UpdateText(int curValue, int maxValue) { gaugeText->SetText(fmt::format("{0}/{1}", curValue, maxValue)); }
    float ToFillAmountValue(float value) const { return Lerp(minFillAmount, maxFillAmount, value); }
    int PrevValue() const { return prevValue; } // -1 at first
    int PrevMaxValue() const { return prevMaxValue; }
    bool IsFull() const { return prevMaxValue >= 0 && prevValue == prevMaxValue; }

private:
    Weak<Image> fillImage;
    Weak<Text> gaugeText;
    float minFillAmount = 0, maxFillAmount = 1; // what the picture of the bar leaves free at its ends
    bool countsUp = false; // the numbers run with the bar; else they are there at once
    int prevValue = -1, prevMaxValue = -1;
    AnimationSlot filling;
};
