#pragma once

#include "engine/core/Event.h"
#include "platform/ads/AdTypes.h"

namespace Vorteq::Promotion
{

/// Counts the rewarded videos of a day, which ends at midnight UTC of the trusted clock. All units share the one stored count.
class VideoLimitManager
{
public:
    static constexpr std::string_view TodayVideoExposureCountKey = "AdLimitManager_TodayVideoExposureCount",
                                      LastVideoWatchedDateKey = "AdLimitManager_LastVideoWatchedDate";

    Engine::Event<std::string, std::string> OnVideoShowSuccess; // today's count and the limit

    static int DailyAdViewLimit();
    static int TodayVideoExposureCount(); // no more than the limit

    /// Only this begins a new day's count.
    static bool IsAdExposureLimitReached();
    static void IncrementVideoExposureCount();
    void RaiseOnVideoShowSuccess();

    static Engine::TimeSpan GetTimeRemainingUntilMidnight();
    static void ShowDefaultAdLimitReachedDialog(const AdShowStatusResult& result);

private:
    static Engine::DateTime GetTodayDateUtc();
    static std::string LastVideoWatchedDateUtc();
    static void ResetTodayVideoExposureCount(const std::string& today);
};

}
