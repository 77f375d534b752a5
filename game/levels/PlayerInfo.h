#pragma once

#include "game/data/PlayerPrefsHelper.h"

namespace Custom
{

/// How far the player has come, as his store has it. Levels count from 1; 0 is none.
class PlayerInfo
{
    using Prefs = PlayerPrefsHelper;

public:
    static constexpr std::string_view EnteredKey = "HIGHEST_ENTERED_LEVEL", AttemptedKey = "HIGHEST_TRIED_LEVEL",
                                      ClearedKey = "HIGHEST_CLEARED_LEVEL", ReadyPopupKey = "LAST_OPENED_READYPOPUP_LEVEL",
                                      FirstTryKey = "FIRST_TRY_CLEARED_LEVEL_",
                                      WinStreakKey = "PLAYER_INFO_CURRENT_WIN_STREAK_WITHOUT_CONTINUE";

    static int HighestEnteredLevelIndex() { return Level(EnteredKey); }
    static int HighestAttemptedLevelIndex() { return Level(AttemptedKey); } // cleared or failed
    static int HighestClearedLevelIndex() { return Level(ClearedKey); } // may lie beyond the last level there is
    static int LastOpenedLevelIndexOnReadyPopup() { return Level(ReadyPopupKey); }
    static void SetHighestEnteredLevelIndex(int value) { Prefs::SetInt(EnteredKey, value); }
    static void SetHighestAttemptedLevelIndex(int value) { Prefs::SetInt(AttemptedKey, value); }
    static void SetHighestClearedLevelIndex(int value) { Prefs::SetInt(ClearedKey, value); }
    static void SetLastOpenedLevelIndexOnReadyPopup(int value) { Prefs::SetInt(ReadyPopupKey, value); }

    // These only ever raise their level, unless they are forced.
    static void SetHighestEnter(int levelIndex);
    static void SetHighestAttempt(int levelIndex);
    static void SetHighestClear(int levelIndex, bool isForced = false);

    /// At the end of a level.
    static void UpdateFirstTryObject(int levelIndex, bool isClear);
    static bool IsFirstAttempt(int levelIndex) { return HighestAttemptedLevelIndex() < levelIndex; }
    static bool IsLevelFirstTryCleared(int levelIndex) { return Prefs::HasKey(FirstTryKeyOf(levelIndex)); }
    static void SetLevelFirstTryClear(int levelIndex) { Prefs::SetInt(FirstTryKeyOf(levelIndex), 1); }
    static bool IsClearedMaxLevel();

    /// Levels that were cleared for the first time one after another, without a continue.
    static int WinStreakWithoutContinue() { return Prefs::GetInt(WinStreakKey); }
    static void SetWinStreakWithoutContinue(int value) { Prefs::SetInt(WinStreakKey, value); }

    /// Set while the game is in the background in the middle of an ordinary level. Whoever ends it there loses his streak at the next
    /// start.
    static bool LastSessionQuitOnNormalLevelPlaying() { return Prefs::GetBool(QuitKey); }
    static void SetLastSessionQuitOnNormalLevelPlaying(bool value) { Prefs::SetBool(QuitKey, value); }
    static void CheckQuitApplicationOnPlaying();

    static Engine::DateTime LastOnlineLoginDate() { return Prefs::GetDateTime(LoginKey); }
    static void SetLastOnlineLoginDate(Engine::DateTime value) { Prefs::SetDateTime(LoginKey, value); }
    static void UpdateLastOnlineLoginDate(); // only while the server's time is known

    /// A developer's switch.
    static bool AlwaysDisableTutorial() { return Prefs::GetBool(NoTutorialKey); }
    static void SetAlwaysDisableTutorial(bool value) { Prefs::SetBool(NoTutorialKey, value); }

private:
    static constexpr std::string_view QuitKey = "LAST_SESSION_QUIT_FORCE_ON_NORMAL_PLAYING", LoginKey = "LAST_ONLINE_LOGIN_DATE",
                                      NoTutorialKey = "AlwaysDisableTutorial";
    static std::string FirstTryKeyOf(int levelIndex) { return fmt::format("{}{}", FirstTryKey, levelIndex); }
    static int Level(std::string_view key) { return std::clamp(Prefs::GetInt(key), 0, INT_MAX - 1); } // there is always a next number
};

}
