/*
 * Reads the table of episodes and answers which run, episode and place a level number belongs to.
 * The look-ups walk the runs in order and rely on the starts that CalculateMaxLevel fills in, so
 * it has to run again after the runs change.
 */
#include "game/levels/ThemeInfo.h"

#include "game/Prelude.h"

namespace Custom
{

ThemeInfo ThemeInfo::Read(std::string_view json)
{
    ThemeInfo info;
    FromJson(info, ParseJson(json));
    const int covered = info.CalculateMaxLevel();
    if (covered <= 0) throw std::runtime_error("the table of episodes has no levels");
    // With runs that hold 60 levels, a MaxLevel of 50 stays, while 0 or 70 becomes 60.
    if (info.MaxLevel <= 0 || info.MaxLevel > covered) info.MaxLevel = covered;
    return info;
}

int ThemeInfo::CalculateMaxLevel()
{
    int total = 0, index = 0;
    for (ThemeDrawInfo& theme : DrawInfos)
    {
        // Runs of 20 and 30 levels start at 0 and 20, and so end with levels 20 and 50.
        theme.StartLevelZeroBasedIndex = total;
        theme.ZeroBasedEpisodeIndex = index++;
        total += theme.LevelCount;
    }
    return total;
}

const ThemeDrawInfo* ThemeInfo::GetDrawInfoFromLevelIndex(int level) const
{
    for (const ThemeDrawInfo& theme : DrawInfos)
        if (theme.LastLevel() >= level) return &theme;
    if (!DrawInfos.empty()) return &DrawInfos.back();
    Q7NLogger::LogWarning("ThemeInfo: no theme holds level {}", level);
    return nullptr;
}

int ThemeInfo::GetEpisodeNumber(int level) const
{
    std::string_view lastName;
    int number = 0;
    for (const ThemeDrawInfo& theme : DrawInfos)
    {
        // Compared with the last name only: runs named A, A, none, B give episodes 1, 1, 1, 2.
        if (theme.DisplayName && *theme.DisplayName != lastName)
        {
            lastName = *theme.DisplayName;
            ++number;
        }
        if (theme.LastLevel() >= level) break;
    }
    return number;
}

int ThemeInfo::GetOneBasedLevelIndexInTheme(int level) const
{
    const ThemeDrawInfo* const theme = GetDrawInfoFromLevelIndex(level);
    return theme ? level - theme->StartLevelZeroBasedIndex : Neutral<int>::Value();
}

}
