#pragma once

#include "engine/core/Describe.h"

#include <vector>

namespace Engine
{

NAMED_ENUM(EaseKind, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart,
           InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic,
           InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce)

/// A curve through keys, as an artist draws it. Between two keys it follows their tangents; before the first and after the last it is flat.
class Curve
{
public:
    struct Key
    {
        float time = 0, value = 0, inTangent = 0, outTangent = 0;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys) : keys(std::move(keys)) {}
    float At(float time) const;
    float Length() const { return keys.empty() ? 0 : keys.back().time; }
    bool IsEmpty() const { return keys.empty(); }
    const std::vector<Key>& Keys() const { return keys; }

private:
    std::vector<Key> keys;
};

/// "0 0, 0.5 1.2, 1 1": time and value of each key, with tangents that make it smooth; two more numbers a key give the tangents.
bool FromText(Curve& curve, std::string_view text);

/// How a value goes from 0 to 1: a standard curve, or one that was drawn.
class Ease
{
public:
    Ease(EaseKind kind = EaseKind::OutQuad, float strength = 0, float period = 0) : kind(kind), strength(strength), period(period) {}
    Ease(Curve curve) : curve(std::move(curve)) {}
    float At(float t) const;

private:
    EaseKind kind = EaseKind::Linear;
    float strength = 0, period = 0; // overshoot of Back, amplitude and period of Elastic; 0 for the usual
    Curve curve;
};

bool FromText(Ease& ease, std::string_view text); // "OutBack", "OutBack 2", or a curve

}
