/*
 * Evaluates curves of three and four points and their derivatives; BezierCurve feeds its own
 * points to the latter and turns the results from its node's space into the world's.
 */
#include "game/ui/curves/Bezier.h"

REGISTER(Line)
REGISTER(BezierCurve)

Vector3 Bezier::GetPoint(Point p0, Point p1, Point p2, float t)
{
    t = std::clamp(t, 0.f, 1.f);
    return Lerp(Lerp(p0, p1, t), Lerp(p1, p2, t), t);
}

Vector3 Bezier::GetFirstDerivative(Point p0, Point p1, Point p2, float t) { return Lerp(p1 - p0, p2 - p1, std::clamp(t, 0.f, 1.f)) * 2; }

Vector3 Bezier::GetPoint(Point p0, Point p1, Point p2, Point p3, float t)
{
    t = std::clamp(t, 0.f, 1.f);
    const float u = 1 - t;
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

// The derivative is three times the three-point curve through the differences: points 1, 2, 3, 4
// give 3 everywhere.
Vector3 Bezier::GetFirstDerivative(Point p0, Point p1, Point p2, Point p3, float t) { return GetPoint(p1 - p0, p2 - p1, p3 - p2, t) * 3; }

Vector3 BezierCurve::GetPoint(float t) const
{
    // With fewer than four points, at() throws.
    return GetNode().ToWorld(Bezier::GetPoint(points.at(0), points.at(1), points.at(2), points.at(3), t));
}

Vector3 BezierCurve::GetVelocity(float t) const
{
    // A velocity has no place, so only the direction is transformed.
    return GetNode().World().Direction(Bezier::GetFirstDerivative(points.at(0), points.at(1), points.at(2), points.at(3), t));
}
