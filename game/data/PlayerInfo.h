#pragma once

#include "engine/store/Store.h"

#include <string>

namespace Custom
{

/// How far the player has come, as his store has it. Levels count from 1; 0 is none.
struct PlayerInfo
{
    static int HighestEnteredLevelIndex() { return Read("HIGHEST_ENTERED_LEVEL"); }
    static int HighestAttemptedLevelIndex() { return Read("HIGHEST_TRIED_LEVEL"); } // cleared or failed
    static int HighestClearedLevelIndex() { return Read("HIGHEST_CLEARED_LEVEL"); }

    /// Levels that were cleared for the first time one after another, without a continue.
    static int WinStreakWithoutContinue() { return Read(WinStreakKey); }
    static void SetWinStreakWithoutContinue(int value) { Engine::Store::Main().SetInt(WinStreakKey, value); }

    static bool IsFirstAttempt(int levelIndex) { return HighestAttemptedLevelIndex() < levelIndex; }
    static bool IsLevelFirstTryCleared(int levelIndex) { return Engine::Store::Main().HasKey(FirstTryKey(levelIndex)); }

    static void SetHighestEnter(int levelIndex)
    {
        if (Raise("HIGHEST_ENTERED_LEVEL", levelIndex)) Engine::Store::Main().SetInt("LAST_OPENED_READYPOPUP_LEVEL", levelIndex);
    }

    /// At the end of a level.
    static void UpdateFirstTryObject(int levelIndex, bool isClear)
    {
        const bool isFirst = IsFirstAttempt(levelIndex);
        SetHighestEnter(levelIndex);
        Raise("HIGHEST_TRIED_LEVEL", levelIndex);
        if (!isClear) return;
        Raise("HIGHEST_CLEARED_LEVEL", levelIndex);
        if (isFirst) Engine::Store::Main().SetInt(FirstTryKey(levelIndex), 1);
    }

private:
    static constexpr const char* WinStreakKey = "PLAYER_INFO_CURRENT_WIN_STREAK_WITHOUT_CONTINUE";
    static std::string FirstTryKey(int levelIndex) { return "FIRST_TRY_CLEARED_LEVEL_" + std::to_string(levelIndex); }
    static int Read(const char* key) { return Engine::Store::Main().GetInt(key); }
    static bool Raise(const char* key, int levelIndex)
    {
        if (levelIndex <= Read(key)) return false;
        Engine::Store::Main().SetInt(key, levelIndex);
        return true;
    }
};

}
