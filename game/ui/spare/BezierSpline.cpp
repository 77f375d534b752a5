/*
 * Stores a chain of cubic curves as 3n + 1 points and n + 1 knot modes, and evaluates it. Edits
 * move points first and then call EnforceMode, which brings the opposite handle into line. In a
 * loop the first and last knot share one place and one mode. Queries pick a curve from t, compute
 * in the node's space and convert the result to the world.
 */
#include "game/ui/spare/BezierSpline.h"

#include "game/ui/curves/Bezier.h"

REGISTER(BezierSpline)

void BezierSpline::SetLoop(bool value)
{
    loop = value;
    if (!loop) return;
    modes.at(modes.size() - 1) = modes.at(0);
    // Moves nothing at the first knot, as the delta is zero, but copies it onto the last one and
    // enforces the shared mode.
    SetControlPoint(0, Point(0));
}

void BezierSpline::SetControlPoint(int index, Vector3 point)
{
    const int last = ControlPointCount() - 1;
    if (index % 3 == 0)
    {
        // Must be taken before the knot itself is overwritten below.
        const Vector3 delta = point - Point(index);
        if (loop && (index == 0 || index == last))
        {
            // The two end knots are one here, so both outer handles move and the other end is set
            // too: with seven points, moving 0 shifts 1 and 5 and sets 6.
            Point(1) += delta;
            Point(last - 1) += delta;
            Point(last - index) = point;
        }
        else
        {
            if (index > 0) Point(index - 1) += delta;
            if (index < last) Point(index + 1) += delta;
        }
    }
    Point(index) = point;
    EnforceMode(index);
}

void BezierSpline::SetControlPointMode(int index, BezierControlPointMode mode)
{
    // A knot and its handles share one mode: points 2, 3 and 4 all give knot 1.
    const auto knot = size_t((index + 1) / 3);
    modes.at(knot) = mode;
    if (loop && (knot == 0 || knot == modes.size() - 1)) modes.front() = modes.back() = mode;
    EnforceMode(index);
}

void BezierSpline::EnforceMode(int index)
{
    const int knot = (index + 1) / 3, middle = knot * 3, count = ControlPointCount();
    const BezierControlPointMode mode = GetControlPointMode(index);
    // The end knots of an open spline have a single handle, so there is nothing to align.
    if (mode == BezierControlPointMode::Free || (!loop && (knot == 0 || knot == int(modes.size()) - 1))) return;
    // At the seam of a loop the neighbours wrap round: with seven points, knots 0 and 6 both lie
    // between handles 5 and 1.
    const int before = middle > 0 ? middle - 1 : count - 2, after = middle + 1 < count ? middle + 1 : 1;
    const int fixed = index <= middle ? before : after, enforced = index <= middle ? after : before;
    // The tangent points away from the fixed handle. With the knot at x = 3 and the fixed handle
    // at 5, Mirrored puts the other at 1; Aligned keeps its own distance, so one that was 1 away
    // lands at 2.
    Vector3 tangent = Point(middle) - Point(fixed);
    if (mode == BezierControlPointMode::Aligned) tangent = tangent.Normalized() * Distance(Point(middle), Point(enforced));
    Point(enforced) = Point(middle) + tangent;
}

void BezierSpline::AddCurve()
{
    const Vector3 end = Point(ControlPointCount() - 1);
    for (const float x : {50.f, 100.f, 150.f}) points.push_back(end + Vector3(x, 0));
    modes.push_back(modes.at(modes.size() - 1));
    // The former last knot, which now has a handle on each side: going from four points to seven,
    // this is index 3.
    EnforceMode(ControlPointCount() - 4);
    if (!loop) return;
    points.back() = points.front();
    modes.back() = modes.front();
    EnforceMode(0);
}

void BezierSpline::RemoveCurve()
{
    // Checked before anything is changed, so a failed call leaves the spline as it was.
    if (CurveCount() < 1 || modes.empty()) throw std::out_of_range("the spline has no curve left");
    points.resize(points.size() - 3);
    modes.pop_back();
}

void BezierSpline::Reset()
{
    points = {{1, 0}, {2, 0}, {3, 0}, {4, 0}};
    modes.assign(2, BezierControlPointMode::Free);
}

Vector3 BezierSpline::OnCurve(Formula formula, float t) const
{
    const float place = std::clamp(t, 0.f, 1.f) * float(CurveCount());
    // With two curves, t = 0.5 gives the start of curve 1. At t = 1 the place is 2, which the
    // minimum turns into the end of curve 1 instead of a curve that does not exist.
    const int curve = std::min(int(place), CurveCount() - 1), first = curve * 3;
    return formula(GetControlPoint(first), GetControlPoint(first + 1), GetControlPoint(first + 2), GetControlPoint(first + 3),
                   place - float(curve));
}

Vector3 BezierSpline::GetPoint(float t) const { return GetNode().ToWorld(OnCurve(Bezier::GetPoint, t)); }
Vector3 BezierSpline::GetVelocity(float t) const { return GetNode().World().Direction(OnCurve(Bezier::GetFirstDerivative, t)); }

std::vector<float> BezierSpline::BuildDistanceArray() const
{
    const int count = 20 * CurveCount();
    std::vector<float> distArr{0};
    Vector3 previous = GetPoint(0);
    for (int i = 1; i < count; ++i)
    {
        // The last sample is taken at t = 1 so that the total reaches the end: for one curve,
        // entry 18 lies at 0.9 and entry 19 at 1.
        const Vector3 point = GetPoint(i == count - 1 ? 1 : float(i) / float(count));
        distArr.push_back(distArr.back() + Distance(std::exchange(previous, point), point));
    }
    // A spline of no length keeps its zeros rather than dividing by zero.
    if (const float length = distArr.back(); length > 0)
        for (float& entry : distArr) entry /= length;
    return distArr;
}

Vector3 BezierSpline::GetPointByDistance(float d) const
{
    const std::vector<float> distArr = BuildDistanceArray();
    d = std::max(d, 0.f);
    for (size_t i = 0; i + 1 < distArr.size(); ++i)
        if (distArr[i + 1] > d) return GetPoint((float(i) + (d - distArr[i]) / (distArr[i + 1] - distArr[i])) / float(distArr.size()));
    return GetPoint(1);
}
