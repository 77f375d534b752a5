#pragma once

#include "game/data/TimeHelper.h"
#include "game/levels/PlayerInfo.h"

/// When the game may ask to be rated: after levels 21, 41, 61…, at most once in three days of the device's clock, until it was rated.
class RateHandler
{
public:
    static bool DidRate() { return isRated(); }
    static void SetDidRate(bool value) { isRated = value; }

    static bool CanShowRatePopup()
    {
        const int cleared = Custom::PlayerInfo::HighestClearedLevelIndex();
        return !DidRate() && cleared > 20 && cleared % 20 == 1 &&
               ServerTimeManager::GetLocalTime(false) - LastShowRateTime() >= TimeSpan::FromDays(3);
    }
    static void SetShowRate() { LastShowRateTime = ServerTimeManager::GetLocalTime(false); }

private:
    static inline SavedValue<bool> isRated{"DID_RATED", OnPhone};
    static inline SavedValue<DateTime> LastShowRateTime{"DAILY_RATE_LAST_SHOW_DATE", OnPhone};
};
