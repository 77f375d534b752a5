/*
 * Builds the complete query when an event happens and sets only its date when it is sent. The
 * fixed pairs from the profile, the platform and the SDKs come first, then the event's own
 * parameters. The builder's only state is the flag that tells the dispatcher whether the server's
 * time can be used.
 */
#include "platform/analytics/senders/SkiverlogDataBuilder.h"

#include "engine/core/Encoding.h"
#include "engine/sdk/AppsFlyerSdk.h"
#include "foundation/logging/AppFacts.h"
#include "foundation/logging/LogQuery.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Platform.h"
#include "platform/core/PlatformContext.h"
#include "platform/core/Profile.h"
#include "platform/time/ServerTime.h"

namespace Q7NPlatform::AnalyticsStrannic
{

using namespace AnalyticsBase;
using Diagnostics::LogQuery, Diagnostics::Q7NLogger;
using Q7NModule::TimeUtility::ServerTime, Q7NModule::TimeUtility::ServerTimeState;

SkiverlogDataBuilder::SkiverlogDataBuilder()
{
    // The last notified state counts: anything but Valid clears the flag again, and the dispatcher
    // holds its batches until it is set.
    ServerTime::onServerTimeStateChangedHandler.Add(*this,
                                                    [this](ServerTimeState state) { isValidServerTime = state == ServerTimeState::Valid; });
}

bool SkiverlogDataBuilder::HasFinishedInit() { return bool(Vorteq::PlatformContext::Instance()); }

StringMap SkiverlogDataBuilder::CreateStrannicLogData(const LogSchema& record)
{
    using Vorteq::Platform, Vorteq::Profile;
    StringMap query = LogQuery::Begin(record.EventName, record.TimeStamp, Profile::VID(), Profile::Prefix());
    const auto set = [&](const char* key, const EventValue& value) { query[key] = Engine::EscapeUrl(value.ToString()); };
    set("a", Vorteq::PlatformContext::AppID());
    query["it"] = Profile::InstallTimeStr(); // comes escaped
    set("iv", Profile::InstallVersion() + Profile::InstallPrefix());
    set("talvor_id", AnalyticsHelper::GetUserProperty(TalvorId_Key));
    set("tpc", Platform::TotalPurchaseCount());
    set("tpa", Platform::TotalPurchaseAmount());
    set("ltv", Platform::LTV());
    set("iaa_revenue", Platform::IAARevenue());
    set("iaa_reward_revenue", Platform::IAARewardRevenue());
    set("iaa_reward_imp", Platform::IAARewardImp());
    set("af_id", Engine::AppsFlyerSdk::Get().GetAppsFlyerId());
    set("c", Profile::Campaign());
    set("af_siteid", Profile::AFSiteID());
    set("media_source", Profile::MediaSource());
    set("af_keywords", Profile::AFKeywords());
    set("agreed_ad_targeting", Platform::IsTargetingAdsAgreed());
    set("agreed_tos", Platform::IsTOSAgreed());
    set("log_guid", record.LogSchemaId);
    set("platform", AppFacts::Platform());
    return query;
}

std::optional<LogSchema> SkiverlogDataBuilder::TryCreateStrannicLogSavingData(const std::string& eventName, const StringMap& eventParam)
{
    // Id, time and name have to be filled in first, since CreateStrannicLogData reads all three
    // from the record.
    LogSchema record{Engine::NewGuid(), Engine::DateTime::UtcNow(), eventName};
    record.Log = CreateStrannicLogData(record);
    for (const auto& [key, value] : eventParam)
    {
        // One clash drops the whole event, not just the parameter: one called "c" or "platform"
        // would otherwise replace the fixed value.
        if (record.Log.Contains(key))
        {
            Q7NLogger::LogError("SkiverlogDataBuilder.CreateStrannicLogData: {} has a parameter \"{}\", which is a fixed key", eventName,
                                key);
            Q7NLogger::LogWarning("AnalyticsStrannicSender.CreateStrannicLogData:: Error - logdata is null");
            return std::nullopt;
        }
        record.Log[key] = Engine::EscapeUrl(value);
    }
    return record;
}

StringMap SkiverlogDataBuilder::CreateStrannicLogLoadingData(const LogSchema& queriedLog)
{
    // A copy, since the session event is sent while its record still waits in the queue, to be
    // dated afresh with its batch.
    StringMap query = queriedLog.Log;
    // The shift is the server's time minus the device's at the moment of sending. If the device
    // shows 12:00 when the server has 12:05, an event stamped 10:00 is dated 10:05.
    query["logdate"] = LogQuery::Date(queriedLog.TimeStamp + (ServerTime::Instance().GetServerTime(true) - Engine::DateTime::UtcNow()));
    return query;
}

}
