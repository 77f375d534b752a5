#pragma once

#include "engine/animation/Ease.h"
#include "engine/drawing/Image.h"
#include "game/Prelude.h"

/// A bar that glides up to its value, with a mark that rides on its edge and shrinks near both ends.
class GaugeHandler : public Component
{
    DESCRIBE(GaugeHandler, Component, gaugeForeground, gaugeIndicator, sideCurveEnd, sideSmoothCurve, UpdateGauge)

public:
    float FillAmount() const { return gaugeForeground->Fill(); }
    void SetFillAmount(float value);
    void UpdateGauge(float value, bool instant = false); // downwards it jumps
    void UpdateIndicatorPosition(float fillAmount);

protected:
    void OnLateUpdate() override; // the mark follows whoever else fills the bar
    void OnDisabled() override { isAnimating = false; }

private:
    Task<> CoAnimScoreGauge();

    Weak<Image> gaugeForeground;
    Weak<Node> gaugeIndicator; // anchored to the left of a parent that spans the bar
    float sideCurveEnd = 0.04f; // the share of the bar, at each end, over which the mark's size follows the curve
    Curve sideSmoothCurve{{{0, 0, 1, 1}, {1, 1, 1, 1}}};

    bool isAnimating = false;
    float gaugeValueTarget = 0;
    std::optional<float> markedFill;
};
