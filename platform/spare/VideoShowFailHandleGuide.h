#pragma once

#include "platform/ads/AdTypes.h"

namespace Q7NPlatform::Promotion::Guidelines
{

/// Rules for a button whose videos keep failing: it is disabled, and once a day the reward is owed without a video.
class VideoShowFailHandleGuide
{
public:
    static constexpr int MaxFailCountOnThisTry = 2;

    static void RecordVideoShowResult(Vorteq::Promotion::VideoResult result, const std::string& zone);
    static bool IsVideoButtonEnabled(const std::string& zone) { return GetFailCount(zone) < MaxFailCountOnThisTry; }
    static bool IsRewardNeed();
    static void RecordAfterFailRewardGranted();

    static void ResetFailCount(); // of all zones
    static void AddFailCount(const std::string& zone);
    static int GetFailCount(const std::string& zone); // -999999999 without a zone

private:
    static inline std::map<std::string, int> FailCountWithZone;
    static inline int failCount = 0; // of the zone that failed last
};

}
