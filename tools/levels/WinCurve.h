#pragma once

#include "game/levels/Difficulty.h"

/// How often the two players win, level by level, as a picture.
struct WinCurve
{
    struct Point
    {
        int level = 0;
        Custom::Difficulty difficulty{};
        int careful = 0, careless = 0; // in percent
    };

    /// A hundred levels to a row.
    static std::string ToSvg(const std::vector<Point>& points, int plays);
};
