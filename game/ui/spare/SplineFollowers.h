#pragma once

#include "game/ui/spare/BezierSpline.h"

NAMED_ENUM(SplineWalkerMode, Once, Loop, PingPong)

/// Moves its node along a spline. What looks forward is turned so that its right side leads.
class SplineWalker : public Component
{
    DESCRIBE(SplineWalker, Component, spline, duration, lookForward, mode)

public:
    float Progress() const { return progress; }

protected:
    void OnUpdate() override;

private:
    void Advance(float by);

    Weak<BezierSpline> spline;
    float duration = 1; // of one pass
    bool lookForward = false;
    SplineWalkerMode mode = SplineWalkerMode::Once;
    float progress = 0;
    bool goingForward = true;
};

/// Lays copies of its items along a spline at equal distances, as its own children.
class SplineDecorator : public Component
{
    DESCRIBE(SplineDecorator, Component, spline, frequency, lookForward, items, offset, Build, Clear)

public:
    void Build();
    void Clear();

private:
    Weak<BezierSpline> spline;
    int frequency = 0; // how often the items are repeated
    bool lookForward = false;
    std::vector<Weak<Node>> items;
    Vector3 offset;
};
