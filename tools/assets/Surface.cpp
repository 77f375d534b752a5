/*
 * Builds a triangle mesh around the zero level of a distance function and thins it out. Around
 * samples the function on a grid, puts one corner into each cube the surface passes through and
 * links the corners of neighbouring cubes. Simplify then merges corners along edges, cheapest
 * first, with the error measured by a Quadric per corner and the candidates waiting as Joins in a
 * queue. Labels start at 0, so they must be set between the two calls if borders are to be kept.
 */
#include "tools/assets/Surface.h"

#include <algorithm>
#include <array>
#include <queue>
#include <set>

using namespace Engine;

// The thing must lie well within `reach`: edges on the grid's outermost layer get no triangles, so
// a surface that arrives there is left open.
Surface Surface::Around(const std::function<float(Vector3)>& distance, float reach, float cube)
{
    // One more point than cubes: a reach of 60 with cubes of 2 gives 61 points, from -60 to 60.
    const int count = int(std::ceil(2 * reach / cube)) + 1;
    const auto indexOf = [&](int x, int y, int z) { return (size_t(z) * size_t(count) + size_t(y)) * size_t(count) + size_t(x); };
    const auto pointOf = [&](int x, int y, int z) { return Vector3(float(x), float(y), float(z)) * cube - Vector3(reach, reach, reach); };

    std::vector<float> field(size_t(count) * size_t(count) * size_t(count), 1e6f);
    constexpr int block = 4; // what lies far from the surface is not looked at point by point
    for (int z = 0; z < count; z += block)
        for (int y = 0; y < count; y += block)
            for (int x = 0; x < count; x += block)
            {
                const float middle = distance(pointOf(x, y, z) + Vector3(1, 1, 1) * (cube * block / 2));
                // A block's points are at most 3.5 cubes from its middle, and it is passed over
                // only beyond 7.2. So the sign cannot change inside it, even if the distance is
                // somewhat too large, and only the sign matters there.
                const bool isNear = std::abs(middle) < cube * block * 1.8f;
                for (int c = z; c < std::min(z + block, count); ++c)
                    for (int b = y; b < std::min(y + block, count); ++b)
                        for (int a = x; a < std::min(x + block, count); ++a)
                            field[indexOf(a, b, c)] = isNear ? distance(pointOf(a, b, c)) : middle;
            }

    // one corner in each cube that the surface passes through, in the middle of where it crosses the edges
    Surface surface;
    std::vector<int> cornerOf(field.size(), -1);
    for (int z = 0; z + 1 < count; ++z)
        for (int y = 0; y + 1 < count; ++y)
            for (int x = 0; x + 1 < count; ++x)
            {
                Vector3 sum;
                int crossings = 0;
                // The bits of a corner's number are its steps along x, y and z; 5 is (1, 0, 1).
                // Going only from a clear bit to a set one visits each of the 12 edges once.
                for (int a = 0; a < 8; ++a)
                    for (const int step : {1, 2, 4})
                    {
                        if (a & step) continue;
                        const int b = a | step;
                        const auto cornerAt = [&](int c) { return std::array{x + (c & 1), y + (c >> 1 & 1), z + (c >> 2)}; };
                        const auto [ax, ay, az] = cornerAt(a);
                        const auto [bx, by, bz] = cornerAt(b);
                        const float from = field[indexOf(ax, ay, az)], to = field[indexOf(bx, by, bz)];
                        // A value of exactly 0 counts as outside. Past this line the two values
                        // differ, so the division below is never by 0; -1 and 3 cross at a quarter
                        // of the way.
                        if ((from < 0) == (to < 0)) continue;
                        sum += Lerp(pointOf(ax, ay, az), pointOf(bx, by, bz), from / (from - to));
                        ++crossings;
                    }
                if (crossings == 0) continue;
                cornerOf[indexOf(x, y, z)] = int(surface.points.size());
                surface.points.push_back(sum / float(crossings));
            }

    // four cubes share an edge that the surface crosses
    for (int z = 1; z + 1 < count; ++z)
        for (int y = 1; y + 1 < count; ++y)
            for (int x = 1; x + 1 < count; ++x)
                for (int axis = 0; axis < 3; ++axis)
                {
                    const std::array<int, 3> along{axis == 0, axis == 1, axis == 2};
                    const bool isInside = field[indexOf(x, y, z)] < 0;
                    if (isInside == (field[indexOf(x + along[0], y + along[1], z + along[2])] < 0)) continue;
                    const std::array<int, 3> u{axis == 1, axis == 2, axis == 0}, v{axis == 2, axis == 0, axis == 1};
                    const auto cube4 = [&](int du, int dv)
                    {
                        return uint32_t(cornerOf[indexOf(x - du * u[0] - dv * v[0], y - du * u[1] - dv * v[1], z - du * u[2] - dv * v[2])]);
                    };
                    // The order goes round the edge, not across it, so that the quad does not
                    // fold.
                    std::array<uint32_t, 4> quad{cube4(0, 0), cube4(1, 0), cube4(1, 1), cube4(0, 1)};
                    // Turned round where the edge leads inwards, so that all triangles wind the
                    // same way as seen from outside.
                    if (!isInside) std::reverse(quad.begin(), quad.end());
                    for (const int corner : {0, 1, 2, 0, 2, 3}) surface.triangles.push_back(quad[size_t(corner)]);
                }
    surface.labels.assign(surface.points.size(), 0);
    return surface;
}

namespace
{

/// The sum of squared distances to planes, as a function of the point.
struct Quadric
{
    double xx = 0, xy = 0, xz = 0, yy = 0, yz = 0, zz = 0, x = 0, y = 0, z = 0, one = 0;

    // Adds weight * (n·p + d)² multiplied out, which is why quadrics can be summed. For the plane
    // y = 2, yy is 1, y is -2 and one is 4; at y = 5 that makes 25 - 20 + 4 = 9, the square of 3.
    // The normal must have length 1.
    void AddPlane(Vector3 n, Vector3 point, double weight)
    {
        const double d = -Dot(n, point);
        xx += weight * n.x * n.x, xy += weight * n.x * n.y, xz += weight * n.x * n.z, yy += weight * n.y * n.y, yz += weight * n.y * n.z;
        zz += weight * n.z * n.z, x += weight * n.x * d, y += weight * n.y * d, z += weight * n.z * d, one += weight * d * d;
    }
    void Add(const Quadric& q)
    {
        xx += q.xx, xy += q.xy, xz += q.xz, yy += q.yy, yz += q.yz, zz += q.zz, x += q.x, y += q.y, z += q.z, one += q.one;
    }
    double At(Vector3 p) const
    {
        return xx * p.x * p.x + yy * p.y * p.y + zz * p.z * p.z +
               2 * (xy * p.x * p.y + xz * p.x * p.z + yz * p.y * p.z + x * p.x + y * p.y + z * p.z) + one;
    }
};

struct Join
{
    double cost;
    uint32_t from, to;
    int age; // of both corners; an older one is out of date
    Vector3 point;
    // Reversed, because a priority queue hands out the greatest first and the cheapest is wanted.
    bool operator<(const Join& other) const { return cost > other.cost; }
};

}

// Stops early when no allowed join is left, so more triangles than wanted can remain. A join on a
// closed surface removes two at once, so it can also end one below an odd number. Corners are
// numbered anew, and indices from before no longer hold.
void Surface::Simplify(size_t wanted)
{
    const size_t count = points.size();
    std::vector<std::set<uint32_t>> around(count); // the triangles of a corner
    std::vector<Quadric> quadrics(count);
    std::vector<int> ages(count, 0);
    std::vector<bool> isGone(triangles.size() / 3, false);
    const auto normalOf = [&](Vector3 a, Vector3 b, Vector3 c) { return Cross(b - a, c - a); };

    for (uint32_t t = 0; t < triangles.size() / 3; ++t)
    {
        const uint32_t* const corner = &triangles[t * 3];
        const Vector3 a = points[corner[0]], b = points[corner[1]], c = points[corner[2]], turned = normalOf(a, b, c),
                      normal = turned.Normalized();
        const double area = turned.Length() / 2;
        for (int i = 0; i < 3; ++i)
        {
            around[corner[i]].insert(t);
            // Weighting by area keeps many small triangles from counting for more than one large
            // one of the same extent.
            quadrics[corner[i]].AddPlane(normal, a, area);
        }
        for (int i = 0; i < 3; ++i) // a wall along the border of a label keeps it in its place
        {
            const uint32_t p = corner[i], q = corner[(i + 1) % 3], other = corner[(i + 2) % 3];
            // Only an edge whose ends share a label while the third corner has another runs along
            // a border.
            if (labels[p] != labels[q] || labels[p] == labels[other]) continue;
            const Vector3 wall = Cross(normal, points[q] - points[p]).Normalized();
            const double weight = Dot(points[q] - points[p], points[q] - points[p]) * 0.7;
            quadrics[p].AddPlane(wall, points[p], weight);
            quadrics[q].AddPlane(wall, points[p], weight);
        }
    }

    std::priority_queue<Join> joins;
    const auto offer = [&](uint32_t a, uint32_t b)
    {
        // Corners of different labels are never joined, so a label cannot spread over its border.
        if (labels[a] != labels[b]) return;
        Quadric both = quadrics[a];
        both.Add(quadrics[b]);
        Join best{1e30, a, b, ages[a] + ages[b], {}};
        // Tries just the two ends and the middle, which needs no system of equations that has no
        // single solution on flat ground.
        for (const Vector3 point : {points[a], points[b], (points[a] + points[b]) / 2})
            if (const double cost = both.At(point); cost < best.cost)
            {
                best.cost = cost;
                best.point = point;
            }
        best.cost += 1e-4 * Dot(points[a] - points[b], points[a] - points[b]); // even triangles where it is flat
        joins.push(best);
    };
    for (size_t i = 0; i < triangles.size(); i += 3)
        for (size_t j = 0; j < 3; ++j)
            if (const uint32_t a = triangles[i + j], b = triangles[i + (j + 1) % 3]; a < b) offer(a, b);

    const auto neighboursOf = [&](uint32_t corner)
    {
        std::set<uint32_t> found;
        for (const uint32_t t : around[corner]) found.insert(&triangles[t * 3], &triangles[t * 3] + 3);
        found.erase(corner);
        return found;
    };
    size_t left = triangles.size() / 3;
    while (left > wanted && !joins.empty())
    {
        const Join join = joins.top();
        joins.pop();
        // Ages only grow, so an equal sum means that neither corner has changed since the offer. A
        // corner that was merged away keeps its age and is known by having no triangles.
        if (join.age != ages[join.from] + ages[join.to] || around[join.from].empty() || around[join.to].empty()) continue;
        const std::set<uint32_t> a = neighboursOf(join.from), b = neighboursOf(join.to);
        std::vector<uint32_t> shared;
        std::ranges::set_intersection(a, b, std::back_inserter(shared));
        // The ends of an edge on a closed surface share just the two corners opposite it. A
        // refused join is not put back; the pair is offered again once one of its corners has
        // taken in another.
        if (shared.size() != 2) continue; // it would pinch the surface
        const auto turnsOver = [&](uint32_t moved, uint32_t other)
        {
            return std::ranges::any_of(around[moved], [&](uint32_t t)
            {
                const uint32_t* const corner = &triangles[t * 3];
                // Triangles with both corners vanish in the join, so their direction does not
                // matter.
                if (std::find(corner, corner + 3, other) != corner + 3) return false;
                std::array<Vector3, 3> before, after;
                for (size_t i = 0; i < 3; ++i)
                {
                    before[i] = points[corner[i]];
                    after[i] = corner[i] == moved ? join.point : before[i];
                }
                const Vector3 now = normalOf(after[0], after[1], after[2]);
                // Refuses a turn of more than about 73 degrees, which would fold the surface over.
                return Dot(normalOf(before[0], before[1], before[2]).Normalized(), now.Normalized()) < 0.3f;
            });
        };
        if (turnsOver(join.from, join.to) || turnsOver(join.to, join.from)) continue;

        points[join.to] = join.point;
        quadrics[join.to].Add(quadrics[join.from]);
        // Goes through a copy, because the loop erases from this very set.
        for (const uint32_t t : std::set(around[join.from]))
        {
            uint32_t* const corner = &triangles[t * 3];
            const bool isFlat = std::find(corner, corner + 3, join.to) != corner + 3;
            if (isFlat)
            {
                // The third corner must forget the triangle too, or neighboursOf would still find
                // corners through it.
                for (int i = 0; i < 3; ++i) around[corner[i]].erase(t);
                isGone[t] = true;
                --left;
                continue;
            }
            std::replace(corner, corner + 3, join.from, join.to);
            around[join.to].insert(t);
        }
        around[join.from].clear();
        // Must come before the new offers, so that they carry the new age and all older joins of
        // this corner lapse.
        ++ages[join.to];
        for (const uint32_t other : neighboursOf(join.to)) offer(std::min(other, join.to), std::max(other, join.to));
    }

    Surface result;
    // Corners get new numbers in the order of first use, and those without a remaining triangle
    // are left out.
    std::vector<int> numbers(count, -1);
    for (size_t t = 0; t < isGone.size(); ++t)
        for (size_t i = t * 3; !isGone[t] && i < t * 3 + 3; ++i)
        {
            const uint32_t corner = triangles[i];
            if (numbers[corner] < 0)
            {
                numbers[corner] = int(result.points.size());
                result.points.push_back(points[corner]);
                result.labels.push_back(labels[corner]);
            }
            result.triangles.push_back(uint32_t(numbers[corner]));
        }
    *this = std::move(result);
}
