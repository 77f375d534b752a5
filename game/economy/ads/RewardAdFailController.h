#pragma once

#include "game/data/RewardInfo.h"
#include "game/data/SavedValue.h"

/// Tells the player of a video that has failed, and once a day makes up for two in a row.
class RewardAdFailController
{
public:
    static constexpr int AdFailRewardPopupOpenCount = 2;
    static RewardInfo AdFailSorryReward() { return RewardInfo::HeartInfinite(15); }

    void ShowAdFailPopup(const std::string& zone);
    void ResetFailCount() { rewardAdFailedCount = 0; }
    bool IsRewardAdDisabled() const { return rewardAdFailedCount > 1; }

    static inline SavedValue<DateTime> LastRewardAdFailDate{"LastRewardAdFailDate", InCloud};
    static bool IsRewarded(); // today
    static void SetRewardedToday();

private:
    void SendAdFailLog(const std::string& zone) const;

    int rewardAdFailedCount = 0; // since the last success or offer
};
