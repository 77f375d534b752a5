/*
 * Counts failed videos for each zone and decides whether the player is owed a reward without one.
 * The counts live in static memory, while the time of the last such reward is kept in the player's
 * preferences. After giving the reward, the caller must call RecordAfterFailRewardGranted, or
 * IsRewardNeed keeps asking for it.
 */
#include "platform/spare/VideoShowFailHandleGuide.h"

#include "foundation/logging/Q7NLogger.h"
#include "foundation/records/PlayerPrefsRecorder.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/time/ServerTime.h"

namespace Q7NPlatform::Promotion::Guidelines
{

using namespace Engine;
using Q7NModule::Recorder::PlayerPrefsRecorder, Q7NModule::TimeUtility::ClientTime;
using Vorteq::Promotion::VideoResult;

static constexpr const char* lastTimeRewardGrantedKey = "PromotionGuidelines_VideoShowFailHandleGuide_LastTimeRewardGranted";

void VideoShowFailHandleGuide::RecordVideoShowResult(VideoResult result, const std::string& zone)
{
    // One completed video clears the counts of all zones; a cancelled one changes nothing.
    if (result == VideoResult::COMPLETE_SHOW) return ResetFailCount();
    if (result == VideoResult::USER_CANCELED) return;
    AddFailCount(zone);
    AnalyticsBase::AnalyticsHelper::LogEvent("VideoShowFail", {zone, failCount});
}

void VideoShowFailHandleGuide::ResetFailCount()
{
    FailCountWithZone.clear();
    failCount = 0;
}

void VideoShowFailHandleGuide::AddFailCount(const std::string& zone)
{
    // Without a zone the count is negative, and nothing is changed. Otherwise a zone at 1 goes to
    // 2, and so does failCount.
    if (const int count = GetFailCount(zone); count >= 0) failCount = FailCountWithZone[zone] = count + 1;
}

int VideoShowFailHandleGuide::GetFailCount(const std::string& zone)
{
    // A zone not seen before is entered with 0.
    if (!zone.empty()) return FailCountWithZone[zone];
    Diagnostics::Q7NLogger::LogWarning("VideoShowFailHandleGuide: zone is null");
    return Neutral<int>::Value();
}

bool VideoShowFailHandleGuide::IsRewardNeed()
{
    return failCount >= MaxFailCountOnThisTry && Guard([]
    {
        const DateTime granted = New<PlayerPrefsRecorder>()->Get(lastTimeRewardGrantedKey, DateTime());
        // Calendar days in local time are compared, not 24 hours: a reward at 23:50 allows another
        // at 00:10.
        return granted.Date() != ClientTime::GetClientTime().ToLocalTime().Date();
    });
}

void VideoShowFailHandleGuide::RecordAfterFailRewardGranted()
{
    New<PlayerPrefsRecorder>()->Set(lastTimeRewardGrantedKey, ClientTime::GetClientTime().ToLocalTime());
}

}
