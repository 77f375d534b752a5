#pragma once

#include "engine/core/DateTime.h"

namespace Toolkit
{

/// Counts the days of a reward that is had once a day. It gives nothing itself: ask IsRewardDay, give what GetRewardDay's day brings, and
/// mark it in the same frame.
class DailyReward
{
public:
    enum class TIME_TYPE { HOUR_24, DAY_1 }; // a day after the last one, or on the next date

    static inline bool isRepeatDailyReward = false; // begins again after the last day
    static inline bool isProgressive = false; // who stays away misses no day
    static inline TIME_TYPE timeType = TIME_TYPE::HOUR_24;
    static inline int limit = 7;

    static bool IsRewardDay();
    static int GetRewardDay(); // from 1; -1 after the last day
    static bool MarkTodayReward(); // false when there is no day left to be had
    static bool HasRecivedReward(int rewardDay);
    static void ResetRewardDays();

private:
    static std::optional<Engine::DateTime> LastTime();
    static int GetProgressiveTypeRewardDay();
    static int GetNotProgressiveTypeRewardDay();
    static int BeginAgain();
};

}
