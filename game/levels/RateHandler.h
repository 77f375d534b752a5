#pragma once

#include "game/data/TimeHelper.h"
#include "game/levels/PlayerInfo.h"

/// When the game may ask to be rated: after levels 21, 41, 61…, at most once in three days of the device's clock, until it was rated.
class RateHandler
{
public:
    static bool DidRate() { return PlayerPrefsHelper::GetBool(RatedKey); }
    static void SetDidRate(bool value) { PlayerPrefsHelper::SetBool(RatedKey, value); }

    static bool CanShowRatePopup()
    {
        const int cleared = Custom::PlayerInfo::HighestClearedLevelIndex();
        return !DidRate() && cleared > 20 && cleared % 20 == 1 &&
               ServerTimeManager::GetLocalTime(false) - LastShowRateTime() >= Engine::TimeSpan::FromDays(3);
    }
    static void SetShowRate() { PlayerPrefsHelper::SetDateTime(ShownKey, ServerTimeManager::GetLocalTime(false)); }

private:
    static constexpr std::string_view RatedKey = "DID_RATED", ShownKey = "DAILY_RATE_LAST_SHOW_DATE";
    static Engine::DateTime LastShowRateTime() { return PlayerPrefsHelper::GetDateTime(ShownKey); }
};
