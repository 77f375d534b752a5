#pragma once

#include "game/levels/Difficulty.h"

#include <map>

namespace Custom
{

/// Which levels are announced as hard. Each data set has a table of its levels: [0, 0, 1, 0, 2].
class LevelDifficultyHelper
{
public:
    static LevelDifficultyHelper& Instance();

    /// Reads the tables of the master set and of the player's own.
    void LoadAllLevelsDifficulty();
    void LoadLevelsDifficulty(const std::string& dataSetName); // the master set's when it has none

    /// From the data set of the last level, or else the master set. NORMAL for a level that neither knows.
    Difficulty GetLevelDifficulty(int realLevelIndex) const;

    /// Makes the screens look as the level is announced.
    void SetThemeByDifficulty(int levelIndex) const;

private:
    std::map<std::string, std::vector<Difficulty>> allLevelsDifficulty;
};

}
