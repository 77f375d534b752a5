/*
 * Keeps a table of level difficulties for each data set it has read, and answers lookups and theme
 * changes from these tables. LoadAllLevelsDifficulty fills them from JSON text. Until a table is
 * there, lookups give NORMAL.
 */
#include "game/levels/LevelDifficultyHelper.h"

#include "foundation/utility/TimeTracker.h"
#include "game/data/ABTest.h"
#include "game/levels/LevelDownloadHelper.h"

namespace Custom
{

LevelDifficultyHelper& LevelDifficultyHelper::Instance()
{
    [[clang::no_destroy]] static LevelDifficultyHelper instance;
    return instance;
}

void LevelDifficultyHelper::LoadAllLevelsDifficulty()
{
    Q7NLogger::Log("Called {}:LoadAllLevelsDifficulty()", FullName(typeid(*this)));
    const std::string master = DataSetManager::MasterSetName, own = ABTest::CurrentLevelSetName();
    LoadLevelsDifficulty(master);
    if (own != master) LoadLevelsDifficulty(own);
}

void LevelDifficultyHelper::LoadLevelsDifficulty(const std::string& dataSetName)
{
    Ref<TextAsset> file;
    {
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("LevelDownloadHelper.LoadLevelsDifficulty");
        file = LevelDownloadHelper::LoadLevelsDifficulty(dataSetName);
        // A set without a file of its own gets the master table, stored under its own name.
        if (!file.Get()) file = LevelDownloadHelper::LoadLevelsDifficulty(DataSetManager::MasterSetName);
    }
    if (!Assertion::Check(file.Get(), "(LevelDifficultyHelper) LevelDifficulty.txt 파일 로드에 실패했습니다.")) return;
    Guard([&]
    {
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("LevelDifficultyHelper.ParseLevelsDifficulty");
        // Parsed into a local first, so text that fails to parse leaves an earlier table as it
        // was.
        std::vector<Difficulty> levels;
        FromJson(levels, ParseJson(file->text));
        tracker->CheckPoint("Deserialize to int array");
        allLevelsDifficulty[dataSetName] = std::move(levels);
        tracker->CheckPoint("Serialize to Dictionary");
    });
}

Difficulty LevelDifficultyHelper::GetLevelDifficulty(int realLevelIndex) const
{
    // A table too short for the level falls through to the master set: if the first has 300
    // entries, level 301 is looked up in the second.
    for (const std::string& name : {LevelDownloadHelper::GetCurrentLevelPostfix(), std::string(DataSetManager::MasterSetName)})
    {
        const auto table = allLevelsDifficulty.find(name);
        // Level 3 is entry 2. The lower bound keeps level 0 from wrapping round to a huge index.
        if (table != allLevelsDifficulty.end() && realLevelIndex >= 1 && size_t(realLevelIndex) <= table->second.size())
            return table->second[size_t(realLevelIndex) - 1];
    }
    return Difficulty::NORMAL;
}

void LevelDifficultyHelper::SetThemeByDifficulty(int levelIndex) const
{
    DynamicThemeHelper::SetTheme(ConvertToTheme(GetLevelDifficulty(levelIndex)));
}

}
