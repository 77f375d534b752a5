#pragma once

#include <algorithm>
#include <fmt/format.h>

/// The picture that a team has chosen, from 0 to 44; beyond these it is the nearest.
struct TeamBadge
{
    static constexpr int Count = 45;

    static std::string SpriteName(int index) { return fmt::format("img_teamBadge_{:02}", std::clamp(index, 0, Count - 1) + 1); }
};
