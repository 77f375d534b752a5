/*
 * Keeps the seeds in a text file in the folder of the set's sketches, one line such as "12 345"
 * for level 12 and seed 345, and reads the same form back into a map.
 */
#include "tools/levels/WinningSeeds.h"

#include "engine/store/Folders.h"
#include "tools/levels/LevelBook.h"

static std::filesystem::path FileOf(const std::filesystem::path& assets, const std::string& set)
{
    return assets / LevelBook::SketchesPath / set / "winning.seeds";
}

std::map<int, int> WinningSeeds::Read(const std::filesystem::path& assets, const std::string& set)
{
    std::map<int, int> seeds;
    const std::filesystem::path file = FileOf(assets, set);
    // A missing file reads as no seeds. Lines that do not begin with two numbers are skipped, and
    // the last line for a level counts.
    std::istringstream lines(std::filesystem::exists(file) ? Engine::ReadFile(file) : "");
    for (std::string line; std::getline(lines, line);)
        if (int level = 0, seed = 0; std::istringstream(line) >> level >> seed) seeds[level] = seed;
    return seeds;
}

void WinningSeeds::Write(const std::filesystem::path& assets, const std::map<int, int>& seeds, const std::string& set)
{
    std::string text;
    for (const auto& [level, seed] : seeds) text += fmt::format("{} {}\n", level, seed);
    Engine::WriteFile(FileOf(assets, set), text);
}
