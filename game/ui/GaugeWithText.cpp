/*
 * Moves a bar to the share of its range that a value has reached, at once or by a tween, and sets
 * the numbers beside it to match.
 */
#include "game/ui/GaugeWithText.h"

REGISTER(GaugeWithText)

Task<> GaugeWithText::UpdateGauge(int value, int maxValue, bool instant, float duration, int minValue)
{
    if (maxValue == 0) value = 0; // there is nothing to reach: an empty bar
    if (value == prevValue && maxValue == prevMaxValue) return Task<>::Done();
    prevValue = value;
    prevMaxValue = maxValue;
    // The old tween must not go on writing to the same bar; a new one starts from the fill it had
    // reached.
    filling.Stop();
    if (instant || duration <= 0 || !countsUp) UpdateText(value, maxValue);
    // A value of 30 between 20 and 40 gives 0.5; an empty or reversed range gives 0 instead of a
    // division by zero.
    const float share = maxValue > minValue ? float(value - minValue) / float(maxValue - minValue) : 0;
    const float fill = ToFillAmountValue(share);
    Image* const bar = &*fillImage;
    if (instant || duration <= 0)
    {
        bar->SetFill(fill);
        return Task<>::Done();
    }
    const auto show = [=, this](const float& shown)
    {
        bar->SetFill(shown);
        // Undoes ToFillAmountValue: between fills of 0.1 and 0.9, a shown 0.3 is a part of 0.25,
        // or 25 of 0 to 100.
        const float part = (shown - minFillAmount) / (maxFillAmount - minFillAmount);
        if (countsUp) UpdateText(minValue + int(std::lrint(part * float(maxValue - minValue))), maxValue);
    };
    Tween& tween = TweenTo<float>(*bar, [bar] { return bar->Fill(); }, show, fill, duration);
    filling = tween;
    return tween.Ended();
}
