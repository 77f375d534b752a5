#pragma once

#include "engine/core/Describe.h"

namespace Custom
{

NAMED_ENUM(EpisodeType, Type1, Type2, Type3, Type4, Type5, Type6, Type7, Type8)

/// A run of levels that ends with a chest.
struct ThemeDrawInfo
{
    DESCRIBE_RECORD(ThemeDrawInfo, EpisodeType, DisplayName, LevelCount)
    Custom::EpisodeType EpisodeType{};
    std::optional<std::string> DisplayName; // the key of its episode's name
    int LevelCount = 0;
    int StartLevelZeroBasedIndex = 0, ZeroBasedEpisodeIndex = 0; // the levels and the runs before it

    int LastLevel() const { return StartLevelZeroBasedIndex + LevelCount; }
    bool ContainsLevel(int level) const { return StartLevelZeroBasedIndex < level && level <= LastLevel(); }
};

/// How the numbered levels are cut into episodes. Levels count from 1.
struct ThemeInfo
{
    DESCRIBE_RECORD(ThemeInfo, MaxLevel, DrawInfos)
    int MaxLevel = 0; // the last level there is. A file names it only while its episodes reach further than its levels
    std::vector<ThemeDrawInfo> DrawInfos;

    static ThemeInfo Read(std::string_view json); // throws; without levels too, for then the player would have won all
    int CalculateMaxLevel(); // numbers the runs, and tells how many levels they hold

    /// The first or the last run for a level outside; null without any.
    const ThemeDrawInfo* GetDrawInfoFromLevelIndex(int level) const;
    /// From 1. A run without a name, or with that of the one before, goes on with its episode.
    int GetEpisodeNumber(int level) const;
    int GetOneBasedLevelIndexInTheme(int level) const;

    // For those who write the table.
    void AddData() { DrawInfos.push_back({.LevelCount = 20}); }
    void FillData() { DrawInfos = {{.LevelCount = 20}}; }
};

}
