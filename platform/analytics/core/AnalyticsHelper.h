#pragma once

#include "platform/analytics/core/Constants.h"
#include "platform/analytics/core/EventParameters.h"

namespace Q7NPlatform::AnalyticsBase
{

class IAnalyticsSender;
struct AdEventSchema;

/// The door to analytics. Nothing here throws.
///     AnalyticsHelper::LogEvent("team_joined", {teamId, memberCount}); // arrives as v1 and v2
struct AnalyticsHelper
{
    /// False when the player's consent is missing. Any thread may log; then the event is looked at in the next frame, since the program may
    /// end before the next pause.
    static bool LogEvent(std::string_view eventName, ANALYTICS_TYPE analyticsType, const EventParameters& eventParameters);
    static bool LogEvent(std::string_view eventName, ANALYTICS_TYPE analyticsType, EventValues ps = {});
    static bool LogEvent(std::string_view eventName, ANALYTICS_TYPE analyticsType, const StringMap& ps);
    static bool LogEvent(std::string_view eventName, EventValues ps = {}); // to the log server and Firebase

    static std::optional<std::string> GetUserProperty(const std::string& key);
    static void SetUserProperty(const std::string& key, const std::string& value);

    // Revenue goes to whichever sender reports it.
    static void SendPurchaseEventRequest(const EventParameters& purchaseEventParam);
    static void SendPurchaseEventRequest(const Engine::JsonObject& purchaseDict); // in the shape of a PurchaseEventSchema
    static void SendAdEventRequest(const EventParameters& adEventParam);
    static void SendAdEventRequest(const AdEventSchema& adEventSchema);

    static bool LogItemUse(std::string_view item, int count, int total, std::string_view where, float unitPrice);
    static bool LogItemBuy(std::string_view item, int count, int total, std::string_view where, float unitPrice);
    static bool LogItemEarn(std::string_view item, int count, int total, std::string_view where, float unitPrice);

    /// One stage at a time, and it ends with the level with which it began. No event carries the stars or the narrowness.
    static bool StartStageEvent(const std::string& stage, int level);
    static bool EndStageEvent(bool state, int starCount, float narrowness, int level);

    static bool LogAccountDeleteSucceed();
    static bool LogAccountDeleteFailed(std::string_view reason);

    /// A channel has one sender: a second is refused, and any of its type removes the one that is there.
    static bool AddSender(IAnalyticsSender& sender);
    static bool RemoveSender(const IAnalyticsSender& sender);
    static int SenderCount();
    static void SetLogInterval(int millisecond);
    static void SetLogCountAtOnce(int count);

    /// Part of the start, before the first scene.
    static void BindEvents();

private:
    static bool LogAccountDeletionWithTokens(std::string_view status, std::vector<std::string> pieces);
};

}
