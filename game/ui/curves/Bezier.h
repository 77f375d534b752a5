#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// The curves' formulas; t goes from 0 to 1.
struct Bezier
{
    using Point = Vector3;

    static Point GetPoint(Point p0, Point p1, Point p2, float t);
    static Point GetFirstDerivative(Point p0, Point p1, Point p2, float t);
    static Point GetPoint(Point p0, Point p1, Point p2, Point p3, float t);
    static Point GetFirstDerivative(Point p0, Point p1, Point p2, Point p3, float t);
};

/// Two points in its node.
class Line : public Component
{
    DESCRIBE(Line, Component, p0, p1)

public:
    Vector3 p0, p1;
};

/// One curve of four points in its node. It answers in the world.
class BezierCurve : public Component
{
    DESCRIBE(BezierCurve, Component, points, Reset)

public:
    BezierCurve() { Reset(); }
    Vector3 GetPoint(float t) const;
    Vector3 GetVelocity(float t) const;
    Vector3 GetDirection(float t) const { return GetVelocity(t).Normalized(); }
    void Reset() { points = {{1, 0}, {2, 0}, {3, 0}, {4, 0}}; }

    std::vector<Vector3> points;
};
