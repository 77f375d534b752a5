#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// How the two handles of a knot follow each other: not at all, in their direction, or in their length too.
NAMED_ENUM(BezierControlPointMode, Free, Aligned, Mirrored)

/// A chain of curves in its node. Points 0, 3, 6 … are its knots, those beside a knot its handles. It answers in the world, and throws
/// std::out_of_range for a point that it lacks.
class BezierSpline : public Component
{
    DESCRIBE(BezierSpline, Component, points, modes, loop, AddCurve, RemoveCurve, Reset)

public:
    BezierSpline() { Reset(); }

    bool Loop() const { return loop; }
    void SetLoop(bool value);
    int ControlPointCount() const { return int(points.size()); }
    int CurveCount() const { return (ControlPointCount() - 1) / 3; }
    Vector3 GetControlPoint(int index) const { return points.at(size_t(index)); }
    void SetControlPoint(int index, Vector3 point); // a knot takes its handles along
    BezierControlPointMode GetControlPointMode(int index) const { return modes.at(size_t((index + 1) / 3)); }
    void SetControlPointMode(int index, BezierControlPointMode mode);
    void EnforceMode(int index); // the handle opposite this one follows it
    void AddCurve();
    void RemoveCurve();
    void Reset();

    // Each curve takes an equal share of t, which goes from 0 to 1.
    Vector3 GetPoint(float t) const;
    Vector3 GetVelocity(float t) const;
    Vector3 GetDirection(float t) const { return GetVelocity(t).Normalized(); }

    /// For twenty places of each curve, the share of the whole length that lies before it.
    std::vector<float> BuildDistanceArray() const;
    Vector3 GetPointByDistance(float d) const; // that share of its length along

protected:
    void OnCreated() override { modes.resize(size_t(CurveCount()) + 1); } // a template need not name the free ones

private:
    using Formula = Vector3 (*)(Vector3, Vector3, Vector3, Vector3, float);
    Vector3 OnCurve(Formula formula, float t) const;
    Vector3& Point(int index) { return points.at(size_t(index)); }

    std::vector<Vector3> points;
    std::vector<BezierControlPointMode> modes; // one for each knot
    bool loop = false;
};
