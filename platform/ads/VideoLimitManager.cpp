/*
 * Holds the stored count of today's rewarded videos against the daily limit that AdManager gives.
 * IsAdExposureLimitReached compares the stored date with the server's and clears the count when
 * they differ, so it has to be asked before the other methods' numbers can be taken as today's.
 * IncrementVideoExposureCount then adds a video, and RaiseOnVideoShowSuccess tells the listeners
 * the new state.
 */
#include "platform/ads/VideoLimitManager.h"

#include "engine/store/Store.h"
#include "platform/ads/AdManager.h"
#include "platform/core/Platform.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Vorteq::Promotion
{

using namespace Engine;
using Q7NModule::TimeUtility::ServerTime;

int VideoLimitManager::DailyAdViewLimit() { return AdManager::Instance()->RewardDailyLimit(); }
// The stored number can exceed the limit, for instance after the limit was lowered: 8 stored under
// a limit of 5 reads as 5.
int VideoLimitManager::TodayVideoExposureCount() { return std::min(Store::Main().GetInt(TodayVideoExposureCountKey), DailyAdViewLimit()); }

DateTime VideoLimitManager::GetTodayDateUtc()
{
    return Guard([] { return ServerTime::Instance().GetServerTime(false).Date(); });
}

std::string VideoLimitManager::LastVideoWatchedDateUtc()
{
    const std::string date = Store::Main().GetString(LastVideoWatchedDateKey, "2024-07-03");
    Q7NLogger::Log("AdLimitManager :: Get LastVideoWatchedDate : " + date);
    return date;
}

void VideoLimitManager::ResetTodayVideoExposureCount(const std::string& today)
{
    // The date is written last. If the program stops in between, the old date remains and the
    // reset is simply done again.
    Store::Main().SetInt(TodayVideoExposureCountKey, 0);
    Q7NLogger::Log("AdLimitManager :: Set LastVideoWatchedDate to " + today);
    Store::Main().SetString(LastVideoWatchedDateKey, today);
}

bool VideoLimitManager::IsAdExposureLimitReached()
{
    return Guard([]
    {
        const std::string today = GetTodayDateUtc().ToString("yyyy-MM-dd");
        // The test is for a different date, not a later one, so a clock that went back also starts
        // a new count.
        if (LastVideoWatchedDateUtc() != today) ResetTodayVideoExposureCount(today);
        return TodayVideoExposureCount() >= DailyAdViewLimit();
    });
}

void VideoLimitManager::IncrementVideoExposureCount()
{
    // Adds to the capped number: under a limit of 5, a stored 5 becomes 6, which still reads as 5.
    Guard([] { Store::Main().SetInt(TodayVideoExposureCountKey, TodayVideoExposureCount() + 1); });
}

void VideoLimitManager::RaiseOnVideoShowSuccess()
{
    Guard([this] { OnVideoShowSuccess(std::to_string(TodayVideoExposureCount()), std::to_string(DailyAdViewLimit())); });
}

TimeSpan VideoLimitManager::GetTimeRemainingUntilMidnight()
{
    return Guard([]
    {
        const DateTime now = ServerTime::Instance().GetServerTime(false);
        // At 22:30 this gives 1 hour and 30 minutes.
        return now.Date().AddDays(1) - now;
    });
}

void VideoLimitManager::ShowDefaultAdLimitReachedDialog(const AdShowStatusResult& result)
{
    std::optional<Q7NModule::Core::ScreenLock> lock;
    // Adds a lock only when there is none yet; it ends with this method.
    if (!Q7NModule::Core::ScreenLock::IsLock()) lock.emplace(true);
    const std::string description = fmt::format("Unable to watch more reward ads today due to daily limit restrictions. \n"
                                                "You have watched {2} out of {3} ads today.\n"
                                                "Please wait for {0} hours and {1} minutes until tomorrow.",
                                                result.timeToNextAdReset.Hours(), result.timeToNextAdReset.Minutes(),
                                                result.todayAdExposureCount, result.maxAdExposureCount);
    Platform::SystemAlert("Reward Ad Limit Reached Today", description, "OK", "", [](bool) {});
}

}
