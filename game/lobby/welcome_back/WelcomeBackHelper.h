#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Task.h"
#include "game/data/RewardInfo.h"
#include "game/Prelude.h"

/// The gift for a player who comes back to the lobby after more than a week.
class WelcomeBackHelper
{
public:
    static constexpr std::string_view SaveKey = "PLAYER_LAST_PLAYED_TIME_FOR_WELCOME_BACK";

    static DateTime LastPlayedTime(); // now, when none is known
    static void SetLastPlayedTime(DateTime value);
    static void CheckWelcomeBack(); // notes that he is here, unless a gift is due
    static RewardInfos GetRewardInfos(TimeSpan elapsedTime);
    static Task<> ShowWelcomeBackIfCan();

    /// The gift's moves wait here for the next level.
    static int AdditionalMove();
    static void CacheAdditionalMove(int count);
    static bool CanAddMove() { return AdditionalMove() > 0; }
    static void OnAfterAddMove();
};
