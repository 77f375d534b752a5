#pragma once

#include <filesystem>

namespace Engine
{

/// Where the program finds and keeps its files.
struct Folders
{
    /// The player's own data: the store, saves, downloads. MARZIPAN_DATA moves it, for tests and for several players on one machine.
    static std::filesystem::path Data();

    /// What makers make in the running game: levels, pictures, tables. It lies with the player's data, unless it was set apart.
    static std::filesystem::path Works();

    /// What holds assets/: share/marzipan-meadow of an installed game, else the nearest folder above the executable that does.
    static std::filesystem::path Program();

    /// What ships with the program: assets/ as written and what the build made of it.
    static std::filesystem::path Assets();
    static std::filesystem::path BuiltAssets();

    static void SetData(std::filesystem::path folder);
    static void SetWorks(std::filesystem::path folder);
};

/// Replaces a file so that either the old or the new one is there, whatever happens in between. Throws std::system_error.
void WriteFile(const std::filesystem::path& path, std::string_view bytes);

/// Throws std::system_error when the file cannot be read.
std::string ReadFile(const std::filesystem::path& path);

}
