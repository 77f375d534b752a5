/*
 * Fills a rectangle with random points that lie more than a minimum distance apart. An accepted
 * point goes into the result, into the active points around which more are tried, and into a grid
 * that limits the distance checks to nearby cells. The search ends when no active point is left.
 */
#include "foundation/spare/PoissonDiskSampling.h"

#include "engine/core/Random.h"

#include <optional>
#include <stdexcept>

namespace Q7NModule::Utility
{

using Engine::Random, Engine::Vector2;

/// Bridson's way, but a point keeps all the good places that are found around it, not only the first.
std::vector<Vector2> PoissonDiskSampling::Sampling(Vector2 bottomLeft, Vector2 topRight, float minimumDistance, int iterationPerPoint)
{
    if (minimumDistance <= 0) throw std::invalid_argument("points without a distance would never end");
    if (iterationPerPoint < 1) iterationPerPoint = DefaultIterationPerPoint;

    const Vector2 size = topRight - bottomLeft;
    // The cell's diagonal equals the distance: for 60 the side is about 42.4. Two points in one
    // cell would be too near to each other, so one optional per cell is enough.
    const float cell = minimumDistance * 0.70710677f; // so that it has room for one point
    const int columns = int(std::ceil(size.x / cell)) + 1, rows = int(std::ceil(size.y / cell)) + 1;
    std::vector<std::optional<Vector2>> grid(size_t(columns) * size_t(rows));
    std::vector<Vector2> samples, active;

    const auto columnOf = [&](Vector2 point) { return int((point.x - bottomLeft.x) / cell); };
    const auto rowOf = [&](Vector2 point) { return int((point.y - bottomLeft.y) / cell); };
    const auto add = [&](Vector2 point)
    {
        grid[size_t(rowOf(point) * columns + columnOf(point))] = point;
        samples.push_back(point);
        active.push_back(point);
    };
    const auto hasRoom = [&](Vector2 point)
    {
        if (point.x < bottomLeft.x || point.y < bottomLeft.y || point.x >= topRight.x || point.y >= topRight.y) return false;
        // Two cells to each side suffice, as a point beyond them is at least 2 * 0.707 = 1.41
        // distances away.
        for (int row = std::max(rowOf(point) - 2, 0); row <= std::min(rowOf(point) + 2, rows - 1); ++row)
            for (int column = std::max(columnOf(point) - 2, 0); column <= std::min(columnOf(point) + 2, columns - 1); ++column)
                if (const auto& other = grid[size_t(row * columns + column)]; other && (*other - point).Length() <= minimumDistance)
                    return false;
        return true;
    };

    add({Random::Range(bottomLeft.x, topRight.x), Random::Range(bottomLeft.y, topRight.y)});
    while (!active.empty())
    {
        const int number = Random::Range(0, int(active.size()));
        // A copy, because add appends to active and may move its elements.
        const Vector2 center = active[size_t(number)];
        bool isAlone = true;
        for (int i = 0; i < iterationPerPoint; ++i)
        {
            const float angle = Random::Value() * 2 * Engine::Pi, square = minimumDistance * minimumDistance;
            // The square of the radius is drawn, not the radius, so that the ring is covered
            // evenly by area: for 60 it runs from 3600 to 14400, a radius of 60 to 120.
            const Vector2 point = center + Vector2(std::cos(angle), std::sin(angle)) * std::sqrt(Random::Range(square, 4 * square));
            if (!hasRoom(point)) continue;
            add(point);
            isAlone = false;
        }
        // Only a point whose tries all failed is given up; another stays active and can be drawn
        // again.
        if (isAlone) active.erase(active.begin() + number);
    }
    return samples;
}

}
