/*
 * Does the arithmetic on grid cells: differences, distances and compass directions.
 */
#pragma once

#include "engine/core/Describe.h"

namespace Toolkit
{

enum class CardinalDirection { None = -1, N, NE, E, SE, S, SW, W, NW };

/// A cell of a grid. Its directions are a map's: north is -y.
struct Point
{
    int x = 0, y = 0;

    static const Point Empty;

    constexpr Point() = default;
    constexpr Point(int x, int y) : x(x), y(y) {}
    // Holds each coordinate within min and max, both included.
    constexpr Point(int x, int y, int min, int max) : x(Held(x, min, max)), y(Held(y, min, max)) {}

    constexpr bool operator==(const Point&) const = default;
    constexpr Point operator-(Point from) const { return {x - from.x, y - from.y}; }
    constexpr int GetHashCode() const { return x ^ y; }
    std::string ToString() const { return fmt::format("[{},{}]", x, y); }

    constexpr void Set(int newX, int newY) { *this = {newX, newY}; }
    constexpr void SetFromOffset(Point a, Point b) { *this = a - b; }
    constexpr void SetFromOffset(Point a, Point b, int min, int max) { *this = {a.x - b.x, a.y - b.y, min, max}; }

    float DistanceTo(Point other) const
    {
        // Widened first, since the difference of two ints may not fit in an int.
        const int64_t across = int64_t(x) - other.x, up = int64_t(y) - other.y;
        return std::sqrt(float(across * across + up * up));
    }
    /// Side by side or one above the other.
    bool Adjacent(Point other) const { return DistanceTo(other) == 1; }
    /// Where this cell lies, seen from the other.
    constexpr CardinalDirection DirectionTo(Point other) const
    {
        using enum CardinalDirection;
        // Rows go by y and columns by x, each held to -1 to 1 and moved up by one, so only the
        // signs count: (9, 2) seen from (5, 5) gives (1, -1), which is row 0, column 2, NE.
        constexpr CardinalDirection directions[3][3] = {{NW, N, NE}, {W, None, E}, {SW, S, SE}};
        const Point way(x - other.x, y - other.y, -1, 1);
        return directions[way.y + 1][way.x + 1];
    }

private:
    static constexpr int Held(int value, int min, int max) { return value > max ? max : value < min ? min : value; }
};
// Defined after the struct, because Point is still incomplete inside its own body and can't have a
// constexpr member of its own type there.
inline constexpr Point Point::Empty{};

}
