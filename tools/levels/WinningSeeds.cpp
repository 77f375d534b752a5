#include "tools/levels/WinningSeeds.h"

#include "engine/store/Folders.h"

static constexpr const char* SeedsPath = "levels/sketches/winning.seeds";

std::map<int, int> WinningSeeds::Read(const std::filesystem::path& assets)
{
    std::map<int, int> seeds;
    std::istringstream lines(std::filesystem::exists(assets / SeedsPath) ? Engine::ReadFile(assets / SeedsPath) : "");
    for (std::string line; std::getline(lines, line);)
        if (int level = 0, seed = 0; std::istringstream(line) >> level >> seed) seeds[level] = seed;
    return seeds;
}

void WinningSeeds::Write(const std::filesystem::path& assets, const std::map<int, int>& seeds)
{
    std::string text;
    for (const auto& [level, seed] : seeds) text += fmt::format("{} {}\n", level, seed);
    Engine::WriteFile(assets / SeedsPath, text);
}
