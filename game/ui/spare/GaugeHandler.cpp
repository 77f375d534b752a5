/*
 * Fills a bar and moves a mark along it. UpdateGauge stores a target that a running glide rereads
 * each frame, so one task serves later targets too. Fills set elsewhere are noticed in the late
 * update by comparison with markedFill.
 */
#include "game/ui/spare/GaugeHandler.h"

#include "engine/core/Clock.h"
#include "game/Prelude.h"

REGISTER(GaugeHandler)

void GaugeHandler::SetFillAmount(float value)
{
    markedFill = std::clamp(value, 0.f, 1.f);
    gaugeForeground->SetFill(*markedFill);
    UpdateIndicatorPosition(value);
}

void GaugeHandler::OnLateUpdate()
{
    // markedFill is empty at first, which counts as a change and places the mark.
    if (std::exchange(markedFill, FillAmount()) != FillAmount()) UpdateIndicatorPosition(FillAmount());
}

void GaugeHandler::UpdateGauge(float value, bool instant)
{
    gaugeValueTarget = value;
    if (instant) SetFillAmount(value);
    else if (!isAnimating && IsActive()) CoAnimScoreGauge().Start();
}

Task<> GaugeHandler::CoAnimScoreGauge()
{
    isAnimating = true;
    // A disable can end the wait before the flag is cleared below; OnDisabled clears it then.
    const Cancellation::Token token = WhileEnabled();
    while (gaugeValueTarget - FillAmount() > 0.01f && FillAmount() < 1) // a full bar gets no nearer to a target beyond it
    {
        // At 60 frames a second each step covers a sixth of the gap: from 0 towards 0.6, the first
        // gives 0.1.
        SetFillAmount(Lerp(FillAmount(), gaugeValueTarget, std::clamp(Frame.Delta * 10, 0.f, 1.f)));
        co_await Frame.Next(token);
    }
    isAnimating = false;
    SetFillAmount(gaugeValueTarget);
}

void GaugeHandler::UpdateIndicatorPosition(float fillAmount)
{
    const Node* const parent = gaugeIndicator ? gaugeIndicator->Parent() : nullptr;
    if (!Assertion::Check(parent != nullptr, "(UpdateIndicatorPosition) parentTransform is null!")) return;
    gaugeIndicator->SetAnchoredPosition({std::max(parent->Size().x, 0.f) * fillAmount, gaugeIndicator->AnchoredPosition().y});
    const float fromEnd = fillAmount < sideCurveEnd ? fillAmount : 1 - fillAmount;
    // With an end share of 0.04, a fill of 0.02 reads the curve at 0.5 and 0.99 reads it at 0.25.
    const float scale = fromEnd < sideCurveEnd ? sideSmoothCurve.At(fromEnd / sideCurveEnd) : 1;
    gaugeIndicator->SetScale({scale, scale, 1});
}
