#pragma once

#include "engine/scene/Node.h"

/// The curves' formulas; t goes from 0 to 1.
struct Bezier
{
    using Point = Engine::Vector3;

    static Point GetPoint(Point p0, Point p1, Point p2, float t);
    static Point GetFirstDerivative(Point p0, Point p1, Point p2, float t);
    static Point GetPoint(Point p0, Point p1, Point p2, Point p3, float t);
    static Point GetFirstDerivative(Point p0, Point p1, Point p2, Point p3, float t);
};

/// Two points in its node.
class Line : public Engine::Component
{
    DESCRIBE(Line, Component, p0, p1)

public:
    Engine::Vector3 p0, p1;
};

/// One curve of four points in its node. It answers in the world.
class BezierCurve : public Engine::Component
{
    DESCRIBE(BezierCurve, Component, points, Reset)

public:
    BezierCurve() { Reset(); }
    Engine::Vector3 GetPoint(float t) const;
    Engine::Vector3 GetVelocity(float t) const;
    Engine::Vector3 GetDirection(float t) const { return GetVelocity(t).Normalized(); }
    void Reset() { points = {{1, 0}, {2, 0}, {3, 0}, {4, 0}}; }

    std::vector<Engine::Vector3> points;
};
