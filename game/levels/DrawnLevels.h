#pragma once

#include <filesystem>
#include <string>

/// The levels as they were drawn, for editors and links: the game itself plays what the build has packed.
struct DrawnLevels
{
    static constexpr const char* PackName = "drawn_levels.pack";

    /// By a path below assets/levels; empty when there is none. An installed game has them all in one small file: then the path leads into
    /// that, and only Read can follow it.
    static std::filesystem::path FileOf(const std::string& path);
    static std::string Read(const std::filesystem::path& file); // any other file too
};
