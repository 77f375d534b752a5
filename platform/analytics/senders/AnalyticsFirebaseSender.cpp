/*
 * Passes a fixed set of events, and all user properties, on to Firebase Analytics. SendLog drops
 * an event whose name is not in the set, converts the parameters of the others at once, and leaves
 * the sending to FirebaseInitializer, which holds it until the start has succeeded. User
 * properties take a queue of their own there. The end of the application is forwarded too, so that
 * Firebase is released.
 */
#include "platform/analytics/senders/AnalyticsFirebaseSender.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"

namespace Q7NPlatform::AnalyticsFirebase
{

using namespace AnalyticsBase;
using Diagnostics::Q7NLogger;
using Engine::FirebaseAnalytics;

// Decides which events reach Firebase at all: SendLog drops a name that is missing here without a
// log line, so a new event has to be added to this list. The comparison is exact and heeds case;
// "login" passes, "Login" does not.
bool AnalyticsFirebaseSender::IsRecommendedEventName(std::string_view eventName)
{
    static constexpr std::string_view recommendedEvents[] = {"AEO_SKAN",
                                                             "AEO_PTIME",
                                                             "AEO_SESS",
                                                             "AEO_LEVEL",
                                                             "AEO_CONT",
                                                             "AEO_INADS",
                                                             "AEO_RVADS",
                                                             "AEO_PURCHASE",
                                                             "AEO_GETC",
                                                             "AEO_USEC",
                                                             "AEO_PTIME_CV30",
                                                             "AEO_SESS_CV30",
                                                             "AEO_LEVEL_CV30",
                                                             "AEO_CONT_CV30",
                                                             "AEO_INADS_CV30",
                                                             "AEO_RVADS_CV30",
                                                             "AEO_PURCHASE_CV30",
                                                             "AEO_GETC_CV30",
                                                             "AEO_USEC_CV30",
                                                             "ad_impression",
                                                             "earn_virtual_currency",
                                                             "join_group",
                                                             "login",
                                                             "purchase",
                                                             "refund",
                                                             "search",
                                                             "select_content",
                                                             "share",
                                                             "sign_up",
                                                             "spend_virtual_currency",
                                                             "tutorial_begin",
                                                             "tutorial_complete",
                                                             "level_end",
                                                             "level_start",
                                                             "level_up",
                                                             "post_score",
                                                             "unlock_achievement"};
    return std::ranges::find(recommendedEvents, eventName) != std::end(recommendedEvents);
}

// Only a floating-point value stays a number; integers, booleans and the rest are sent as text.
// The length limit applies to strings alone, so the text of any other kind goes out whole.
static FirebaseAnalytics::Parameter ConvertEntryToParameter(std::string key, const Engine::Json& obj, std::string_view eventName)
{
    // Firebase Analytics takes string values of up to 100 characters.
    constexpr size_t longest = 100;
    if (obj.is_double()) return {key, obj.get_double()};
    const std::string text = EventValue(obj).ToString();
    if (!obj.is_string() || AnalyticsUtils::Length(text) <= longest) return {key, text};
    // The warning shows just a short piece of the value, enough to find the event without filling
    // the log.
    Q7NLogger::LogWarning("String parameter values can be up to {0} characters long.: ({1}, {2}, {3})", longest, eventName, key,
                          AnalyticsUtils::TruncateText(text, 10));
    // A text that is too long is shortened, not dropped, so the event keeps this parameter. One of
    // exactly 100 characters has already been returned whole above.
    return {key, AnalyticsUtils::TruncateText(text, longest, "___")};
}

std::vector<FirebaseAnalytics::Parameter> AnalyticsFirebaseSender::CreateFirebaseLogData(std::string_view eventName,
                                                                                         const Engine::JsonObject& paramDict)
{
    std::vector<FirebaseAnalytics::Parameter> data;
    for (const auto& entry : paramDict)
    {
        const std::string key(entry.key());
        // A null costs the event this one entry only; the other parameters are still sent. An
        // event without parameters gives an empty list, which is sent as well.
        if (entry.value().is_null()) Q7NLogger::LogError("AnalyticsFirebaseSender: {} of {} has no value", key, eventName);
        else data.push_back(ConvertEntryToParameter(key, entry.value(), eventName));
    }
    return data;
}

void AnalyticsFirebaseSender::SendLog(const std::string& eventName, EventParameters eventParameters, ANALYTICS_TYPE)
{
    if (!IsRecommendedEventName(eventName)) return;
    // The action may run much later, so it owns copies of all it needs. The conversion happens
    // now, while the lambda is built, so warnings about null or long values appear at the time of
    // the event, even if Firebase never starts. The parameters themselves are kept just for the
    // log line.
    FirebaseInitializer::InvokeWithInitSafety([eventName, eventParameters, data = CreateFirebaseLogData(eventName, eventParameters.dict)]
    {
        Q7NLogger::Log("AnalyticsFirebaseSender.SendLog::eventName: {}, data: {}", eventName, eventParameters.ToJson());
        FirebaseAnalytics::Get().LogEvent(eventName, data);
    });
}

void AnalyticsFirebaseSender::OnSetUserProperty(const std::string& key, const std::string& value)
{
    Q7NLogger::Log("AnalyticsFirebaseSender.SetUserProperty::key: {}, value: {}", key, value);
    // No list of names applies here, unlike for events. A property set before the start has ended
    // is applied ahead of the events that wait, even if it was set after them.
    FirebaseInitializer::SetUserPropertyWithInitSafety(key, value);
}

// Has no effect unless Firebase has started successfully, as Dispose checks that itself.
void AnalyticsFirebaseSender::OnApplicationQuit() { FirebaseInitializer::Dispose(); }

}
