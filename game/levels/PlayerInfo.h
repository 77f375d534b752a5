#pragma once

#include "game/data/SavedValue.h"

namespace Custom
{

/// How far the player has come, as his store has it. Levels count from 1; 0 is none.
class PlayerInfo
{
    using Level = SavedValue<int>;
    static constexpr auto Sound = Within<0, INT_MAX - 1>; // there is always a next number

public:
    static inline Level HighestAttemptedLevelIndex{"HIGHEST_TRIED_LEVEL", InCloud, 0, Sound}; // cleared or failed
    static inline Level HighestClearedLevelIndex{"HIGHEST_CLEARED_LEVEL", InCloud, 0, Sound}; // may lie beyond the last level there is
    static inline Level HighestEnteredLevelIndex{"HIGHEST_ENTERED_LEVEL", InCloud, 0, Sound};
    static inline Level LastOpenedLevelIndexOnReadyPopup{"LAST_OPENED_READYPOPUP_LEVEL", InCloud, 0, Sound};

    // These only ever raise their level, unless they are forced.
    static void SetHighestEnter(int levelIndex);
    static void SetHighestAttempt(int levelIndex);
    static void SetHighestClear(int levelIndex, bool isForced = false);
    static inline OrderedList<void()> AfterSetHighestClear; // whether or not it has changed

    /// At the end of a level.
    static void UpdateFirstTryObject(int levelIndex, bool isClear);
    static bool IsFirstAttempt(int levelIndex) { return HighestAttemptedLevelIndex() < levelIndex; }
    static bool IsLevelFirstTryCleared(int levelIndex) { return ClearedAtFirstTry(levelIndex).IsStored(); }
    static void SetLevelFirstTryClear(int levelIndex) { ClearedAtFirstTry(levelIndex) = 1; }
    static bool IsClearedMaxLevel();

    /// Levels that were cleared for the first time one after another, without a continue.
    static inline SavedValue<int> WinStreakWithoutContinue{"PLAYER_INFO_CURRENT_WIN_STREAK_WITHOUT_CONTINUE", InCloud};

    /// Set while the game is in the background in the middle of an ordinary level. Whoever ends it there loses his streak at the next
    /// start.
    static inline SavedValue<bool> LastSessionQuitOnNormalLevelPlaying{"LAST_SESSION_QUIT_FORCE_ON_NORMAL_PLAYING", OnPhone};
    static void CheckQuitApplicationOnPlaying();

    static inline SavedValue<DateTime> LastOnlineLoginDate{"LAST_ONLINE_LOGIN_DATE", OnPhone};
    static void UpdateLastOnlineLoginDate(); // only while the server's time is known

    /// A developer's switch.
    static inline SavedValue<bool> AlwaysDisableTutorial{"AlwaysDisableTutorial", OnPhone};

private:
    static ValueAt<int> ClearedAtFirstTry(int levelIndex) { return ValueAt<int>(fmt::format("FIRST_TRY_CLEARED_LEVEL_{}", levelIndex)); }
};

}
