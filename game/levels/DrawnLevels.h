#pragma once

#include <filesystem>

/// The levels as they were drawn, for editors and links: the game itself plays what the build has packed.
struct DrawnLevels
{
    static constexpr const char* PackName = "drawn_levels.pack";

    /// By a path below assets/levels; empty when there is none. An installed game has them all in one small file, and lays out with the
    /// player's data those that are asked for.
    static std::filesystem::path FileOf(const std::string& path);
};
