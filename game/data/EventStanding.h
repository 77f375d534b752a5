#pragma once

#include "game/data/SavedValue.h"

/// How the player stands in the events that reach into ordinary levels. While there is no such event, he has no part in it.
struct EventStanding
{
    static inline bool IsMaster = false; // he may play the master character,
    static inline int WinStreakCountAfterActivated = 0; // and has won so many levels since
    static inline bool CanBecomeMaster = false; // the event that makes masters is on

    // New levels won in a row, now and at best. See game/events/win_streak/.
    static inline SavedValue<int> WinStreak{"CURRENT_WIN_STREAK_COUNT", InCloud, 0, Within<0, INT_MAX - 1>};
    static inline SavedValue<int> HighestWinStreak{"HIGHEST_WIN_STREAK_COUNT", InCloud, 0, Within<0, INT_MAX - 1>};
    /// Who has cleared too few levels has no streak yet, whatever he was given.
    static constexpr int WinStreakUnlockLevel = 31;
    static int WinStreakAfter(int clearedLevels) { return clearedLevels >= WinStreakUnlockLevel ? WinStreak() : 0; }

    static inline bool HasTrophies = false; // yellow pieces are the trophies of a cup
    static inline int ClearedInCups = 0; // levels, in all his cups
};
