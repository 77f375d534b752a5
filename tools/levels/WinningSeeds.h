#pragma once

#include <filesystem>
#include <map>
#include <string>

/// For each level of a book (LevelBook::Read) a seed with which the careful player wins it: the proof that it can be won. `levels seeds`
/// brings them up to date.
struct WinningSeeds
{
    static std::map<int, int> Read(const std::filesystem::path& assets, const std::string& set = "");
    static void Write(const std::filesystem::path& assets, const std::map<int, int>& seeds, const std::string& set = "");
};
