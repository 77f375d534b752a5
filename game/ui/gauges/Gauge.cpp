/*
 * Fills an image to a share between minValue and maxValue, at once or by a tween. The overloads
 * meet in the normalized one, which stores the value and stops the earlier filling first.
 */
#include "game/ui/gauges/Gauge.h"

#include "engine/drawing/Fades.h"
#include "foundation/utility/ComparableExtension.h"

REGISTER(Gauge)

Ptr<Tween> Gauge::UpdateGauge(float currentValue, float most, bool instant, float duration)
{
    // The test for 0 keeps 0 of 0 from becoming NaN.
    return UpdateGauge(currentValue == 0 ? 0 : std::clamp(currentValue / most, 0.f, 1.f), instant, duration);
}

Ptr<Tween> Gauge::UpdateGauge(float normalizedValue, bool instant, float duration)
{
    LastSetNormalizedValue = normalizedValue;
    filling.Stop(); // also before a jump, which it would take back
    const auto arrive = [mask = gaugeMask, fill = GetFillAmount(normalizedValue, allowEmptyAndFull)]
    {
        if (mask) mask->SetFill(fill);
    };
    if (instant)
    {
        arrive();
        return nullptr;
    }
    // The tween stays within the visible range and arrive sets the final fill: with maxValue 0.9
    // and allowEmptyAndFull, a value of 1 runs to 0.9, then jumps to 1.
    Tween& tween = FillTo(*gaugeMask, GetFillAmount(normalizedValue, false), duration).OnEnd(arrive);
    filling = tween;
    return tween;
}

float Gauge::GetFillAmount(float normalizedValue, bool allowFillEmptyOrFull) const
{
    using Q7NModule::Utility::Approximately;
    const bool isAtAnEnd = Approximately(normalizedValue, 0) || Approximately(normalizedValue, 1);
    return allowFillEmptyOrFull && isAtAnEnd ? normalizedValue : Lerp(minValue, maxValue, normalizedValue);
}

void Gauge::OnDisabled()
{
    if (gaugeMask) Tweens::KillTarget(*gaugeMask);
}
