#pragma once

#include "engine/core/Describe.h"

#include <map>

namespace Custom
{

/// What is kept of each level that the player has failed or cleared. The names of the members are those in the player's store.
struct UserLevelData
{
    DESCRIBE_RECORD(UserLevelData, levelOneBasedIndex, failCount)
    int levelOneBasedIndex = 0;
    int failCount = 0; // since the level was last cleared

    static std::string GetKey(int levelIndex) { return fmt::format("USER_LEVEL_DATA_CONTEXT_KEY_{}", levelIndex); }
    static UserLevelData Load(int levelOneBasedIndex);
    void Save() const;
};

/// The records in use: everybody has the same one of a level.
class LevelInfoWrapper
{
public:
    static UserLevelData& Get(int levelOneBasedIndex);
    static void ClearPool() { pool.clear(); }

private:
    [[clang::no_destroy]] static inline std::map<int, UserLevelData> pool;
};

/// How often the player has failed a level.
struct FailCount
{
    static int Get(int levelIndex) { return LevelInfoWrapper::Get(levelIndex).failCount; }
    static void Set(int levelIndex, int failCount)
    {
        UserLevelData& level = LevelInfoWrapper::Get(levelIndex);
        level.failCount = failCount;
        level.Save();
    }
    static void Add(int levelIndex) { Set(levelIndex, Get(levelIndex) + 1); }
    static void Reset(int levelIndex) { Set(levelIndex, 0); }
};

}
