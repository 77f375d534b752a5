/*
 * Checks, cleans and hands out events to the registered senders, and turns stages, items, consent
 * changes and sessions into such events. LogEvent is the centre: it asks for consent, diverts the
 * event to the backup when the program is quitting on iOS, makes the name safe and then offers the
 * event to each sender whose channel overlaps the wanted ones. Stage events depend on order, as
 * EndStageEvent checks what StartStageEvent left behind. Purchase and ad events skip LogEvent and
 * go to the senders that implement the matching interface.
 */
#include "platform/analytics/core/AnalyticsManager.h"

#include "engine/core/Calendar.h"
#include "engine/core/Calls.h"
#include "engine/device/AndroidBridge.h"
#include "engine/drawing/Quality.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/action_events/ActionEventManager.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/analytics/core/BackupHandler.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Profile.h"

namespace Q7NPlatform::AnalyticsBase
{

using Diagnostics::Q7NLogger;
using Engine::Frame;
using Vorteq::Platform, Vorteq::Profile;

// ---- senders

bool AnalyticsManager::AddSender(IAnalyticsSender& sender)
{
    // Types are compared for equality here, while LogEvent selects by overlap. A second sender
    // with the very same type is refused and the list stays as it was.
    if (std::ranges::any_of(Senders, [&](const auto& known) { return known->AnalyticsType() == sender.AnalyticsType(); })) return false;
    Senders.emplace_back(&sender);
    return true;
}

bool AnalyticsManager::RemoveSender(const IAnalyticsSender& sender)
{
    return std::erase_if(Senders, [type = sender.AnalyticsType()](const auto& known) { return known->AnalyticsType() == type; }) > 0;
}

void AnalyticsManager::SetLogInterval(int milliseconds)
{
    // Reaches only the senders that are in the list now; one added later is not told, so set this
    // after adding them.
    for (auto* sender : SendersThatAre<IAnalyticsRequestableSender>()) sender->SetInterval(milliseconds);
}

void AnalyticsManager::SetLogCountAtOnce(int count)
{
    for (auto* sender : SendersThatAre<IAnalyticsRequestableSender>()) sender->SetRequestCountAtOnce(count);
}

// ---- events

bool AnalyticsManager::IsOkToSendLogEvent(const std::string& eventName, ANALYTICS_TYPE analyticsType,
                                          const EventParameters& eventParameters)
{
    // Consent comes before the backup, so an event refused for want of it is never written to the
    // store.
    if (!Platform::MayCollectData())
    {
        Q7NLogger::Log("AnalyticsManager.LogEvent:: {} is not sent: the terms are not agreed", eventName);
        return false;
    }
    if (!BackupHandler::CanOccurCrash()) return true;
    Q7NLogger::Log("AnalyticsManager.LogEvent::Stop to send a log due to a crash and backup log for Retry SendLog when restart app");
    BackupHandler::BackupLogEvent(eventName, analyticsType, eventParameters);
    // The answer is false although the event is not lost: it waits in the store and is tried again
    // at the next start.
    return false;
}

bool AnalyticsManager::TryValidateOrConvertKey(std::string& key)
{
    if (AnalyticsUtils::IsAlphanumericOrUnderscore(key)) return true;
    Q7NLogger::LogWarning(
        "AnalyticsManager.TryValidateOrConvertKey:: key({}) should be alphanumeric or underscore, the spaces will be replaced with underscore",
        key);
    // The key is changed in place, and false tells that it was changed, not that it is unusable.
    // "team joined" becomes "team_joined", and the callers go on with that.
    key = AnalyticsUtils::Convert2AlphanumericOrUnderscore(key);
    return false;
}

bool AnalyticsManager::LogEvent(std::string eventName, ANALYTICS_TYPE analyticsType, EventParameters eventParameters)
{
    // The event is dropped here, not queued, and true tells only that nothing refused it.
    if (Senders.empty()) return true; // before the start there is no channel, nor a phone to ask for its country
    if (!IsOkToSendLogEvent(eventName, analyticsType, eventParameters)) return false;
    Q7NLogger::Log("AnalyticsManager.LogEvent: START {0}, {1}", eventName, format_as(analyticsType));
    // The original name is kept aside because the call overwrites eventName, and the message
    // should show what the caller wrote.
    if (const std::string given = eventName; !TryValidateOrConvertKey(eventName))
        Q7NLogger::LogError("eventName must contain only alphanumeric or underscore, eventName : " + given);
    eventParameters.SafeDictToAlphaNumericOrUnderscore();

    // The loop runs over a copy, so a sender that adds or removes senders while it is sending does
    // not upset the iteration.
    for (const Engine::Ref<IAnalyticsSender>& sender : std::vector(Senders))
    {
        if (!Overlap(sender->AnalyticsType(), analyticsType)) continue;
        // The try stands inside the loop, so that one failing sender does not keep the event from
        // the others. The result stays true even then.
        try
        {
            // The parameters are built anew for each sender, and a sender for which Build gives
            // nothing is passed over.
            if (auto built = eventParameters.Build(*sender)) sender->SendLog(eventName, std::move(*built), analyticsType);
        }
        catch (const std::exception& failure)
        {
            Q7NLogger::LogError("AnalyticsManager.LogEvent:: sender.{0} failed. {1}, {2}", format_as(sender->AnalyticsType()),
                                failure.what(), Engine::CallStack(failure));
        }
    }
    return true;
}

bool AnalyticsManager::LogEvent(std::string eventName, EventValues values)
{
    return LogEvent(std::move(eventName), Constants::DEFAULT_ANALYTICS_TYPE, EventParameters().SetValues(std::move(values)));
}

void AnalyticsManager::SendPurchaseEventRequest(const EventParameters& eventParameters)
{
    for (auto* sender : SendersThatAre<IPurchaseEventSender>()) sender->SendPurchaseEventRequest(eventParameters);
}

void AnalyticsManager::SendAdEventRequest(const EventParameters& eventParameters)
{
    const auto senders = SendersThatAre<IAdEventSender>();
    for (auto* sender : senders) sender->SendAdEventRequest(eventParameters);
    if (senders.empty())
        Q7NLogger::LogWarning(
            "AnalyticsManager.SendAdEventRequest: None of the Senders have been sent. Please check if any Senders have inherited from IAdEventSender");
}

// ---- user properties

void AnalyticsManager::SetUserProperty(std::string key, const std::string& value)
{
    if (const std::string given = key; !TryValidateOrConvertKey(key))
        Q7NLogger::LogWarning("UserProperty Key must contain only alphanumeric or underscore, key : " + given);
    // Stored before the checks below, so GetUserProperty finds the value even when there is no
    // sender or no consent. The listeners are not told later by this method unless the property is
    // set again.
    IUserPropertyHolder::UserProperty[key] = value;
    if (Senders.empty()) return;
    if (!Platform::MayCollectData())
        return Q7NLogger::Log("AnalyticsManager.SetUserProperty:: EU/US users who don't consent can not use SetUserProperty");
    for (auto* listener : SendersThatAre<IUserPropertyListener>()) listener->OnSetUserProperty(key, value);
}

void AnalyticsManager::InitUserProperty()
{
    SetUserProperty(Constants::VID, Profile::VID());
    SetUserProperty(Constants::IV, Profile::InstallVersion() + Profile::InstallPrefix());
    SetUserProperty(Constants::IT, Profile::InstallTimeStr());
    SetUserProperty(Constants::V, Engine::Phone::Get().AppVersion() + Profile::Prefix());
}

void AnalyticsManager::OnProfileSetPrefix()
{
    // Only the two properties that contain a prefix are set again; the others from
    // InitUserProperty do not depend on it.
    SetUserProperty(Constants::IV, Profile::InstallVersion() + Profile::InstallPrefix());
    SetUserProperty(Constants::V, Engine::Phone::Get().AppVersion() + Profile::Prefix());
}

void AnalyticsManager::OnChangeConsentAgreeEvent(Vorteq::CONSENT type, bool isAgreed)
{
    // Every kind of consent other than TOS_Agreed is recorded under the ad targeting property, so
    // a new kind would need its own case.
    SetUserProperty(type == Vorteq::CONSENT::TOS_Agreed ? Constants::AGREED_TOS : Constants::AGREED_AD_TARGETING,
                    EventValue(isAgreed).ToString());
    // The name of the enum value serves as the event name, so renaming the value renames the
    // event. The event still has to pass the consent check in LogEvent.
    LogEvent(Engine::NameOf(type), {isAgreed ? 1 : 0});
}

Engine::Task<> AnalyticsManager::OnCompleteInitializeEvent(Vorteq::Progress progress)
{
    const double start = Engine::Monotonic::Seconds();
    // The plugin is asked only on Android, because the left side is tested first. A failed init is
    // merely reported as an event; the progress still reaches 1 and the start goes on.
    if (Core::ApplicationUtil::IsRuntimeAndroid() && !Engine::AndroidPlugin::Get().init()) LogEvent("TS_AsycTaskNotExist", {"", ""});
    Q7NLogger::Log("AnalyticsManager.OnCompleteInitializeEvent: END {0}",
                   Engine::TimeSpan::FromSeconds(Engine::Monotonic::Seconds() - start).ToString());
    progress.Report(1);
    co_return;
}

// ---- items

bool AnalyticsManager::LogItem(const char* eventName, std::string_view item, int count, int total, std::string_view where, float unitPrice)
{
    // The values are known by position alone: the item arrives as v1, the last stage name as v4
    // and the unit price as v6. Changing the order changes what each one means to the receiver.
    return LogEvent(eventName, {item, count, total, Profile::LastStageName(), where, unitPrice});
}

void AnalyticsManager::LogCurrency(const char* eventName, std::string_view item, int count)
{
    LogEvent(eventName, ANALYTICS_TYPE::FIREBASE, EventParameters().Add("virtual_currency_name", item).Add("value", double(count)));
}

bool AnalyticsManager::LogItemUse(std::string_view item, int count, int total, std::string_view where, float unitPrice)
{
    // Using and earning send an additional currency event to Firebase, which buying does not. Its
    // result is ignored; the caller gets that of LogItem.
    LogCurrency(Constants::FirRecommendEvents::SPEND_VIRTUAL_CURRENCY, item, count);
    return LogItem(Constants::IAP_Events::USE, item, count, total, where, unitPrice);
}

bool AnalyticsManager::LogItemBuy(std::string_view item, int count, int total, std::string_view where, float unitPrice)
{
    return LogItem(Constants::IAP_Events::BUY, item, count, total, where, unitPrice);
}

bool AnalyticsManager::LogItemEarn(std::string_view item, int count, int total, std::string_view where, float unitPrice)
{
    LogCurrency(Constants::FirRecommendEvents::EARN_VIRTUAL_CURRENCY, item, count);
    return LogItem(Constants::IAP_Events::EARN, item, count, total, where, unitPrice);
}

// ---- stages

void AnalyticsManager::LogFunnelLevel(const char* eventName, int level)
{
    // The level becomes part of the event name, so level 12 sends the given name followed by 12.
    // The upper limit keeps the number of different names bounded, and a level outside the range
    // sends nothing.
    if (level >= 1 && level <= Constants::MAX_FUNNEL_LEVEL) LogEvent(eventName + std::to_string(level), {1});
}

bool AnalyticsManager::StartStageEvent(const std::string& stage, int level)
{
    Q7NLogger::Log("AnalyticsManager.StartStageEvent: {0} T: {1}", stage, float(Frame.Time));
    // Sets the flag and learns its old state in one step; only a start from idle sends events.
    const bool wasIdle = !std::exchange(loggingStageEvent, true);
    if (wasIdle)
    {
        LogFunnelLevel(Constants::ENTER_LEVEL, level);
        LogEvent(Constants::FirRecommendEvents::LEVEL_START, ANALYTICS_TYPE::FIREBASE, EventParameters().Add("level_name", stage));
    }
    else
        Q7NLogger::LogWarning(
            "AnalyticsManager.StartStageEvent: exception stageEvent can only one at a time! : Profile.LastStageName : {},  stage : {}",
            Profile::LastStageName(), stage);

    // Done even when another stage was still running: the new one takes over the level, the name
    // and the time, and the next EndStageEvent is measured against it. Only the events are left
    // out, and the caller gets false.
    lastPlayedLevel = level;
    Profile::SetLastStageName(stage);
    startTime = float(Frame.Time);
    Q7NLogger::Log("AnalyticsManager.StartStageEvent::finally:: Profile.LastStageName : {0}, Time.time : {1}", stage, startTime);
    return wasIdle;
}

bool AnalyticsManager::EndStageEvent(bool state, int level)
{
    const std::string stage = Profile::LastStageName();
    Q7NLogger::Log("AnalyticsManager.EndStageEvent:: Profile.LastStageName : {0} Time.time:{1}, elapseTime:{2}", stage, float(Frame.Time),
                   float(Frame.Time) - startTime);
    const auto refuse = [](const std::string& warning, const char* reason)
    {
        Q7NLogger::LogWarning("AnalyticsManager.EndStageEvent:: " + warning);
        Q7NLogger::LogError("AnalyticsManager.EndStageEvent: exception {}", reason);
        return false;
    };
    // The flag is cleared before the level is compared, so a wrong level ends the stage too. After
    // a start with 5, an end with 6 is refused, and so is a following end with 5.
    if (!std::exchange(loggingStageEvent, false)) return refuse("First, you should call startStageEvent", "loggingStageEvent is null");
    if (level != lastPlayedLevel)
        return refuse(fmt::format("level:{0} Should be lastPlayedLevel:{1}!!!", level, lastPlayedLevel),
                      "lastPlayedLevel is NOT equal to level");

    // The funnel event is for a cleared stage only, whereas LEVEL_END is sent for a lost one as
    // well.
    if (state) LogFunnelLevel(Constants::CLEARED_LEVEL, level);
    LogEvent(Constants::FirRecommendEvents::LEVEL_END, ANALYTICS_TYPE::FIREBASE, EventParameters().Add("level_name", stage));
    return true;
}

// ---- sessions

void AnalyticsManager::OnApplicationPause(bool paused)
{
    isApplicationPaused = paused;
    if (paused) OnEndSession();
}

void AnalyticsManager::OnApplicationQuit()
{
    // A quit that follows a pause would count the same session twice, so it ends one only when the
    // application was not paused. After a resume the flag is false again and the quit counts.
    if (!isApplicationPaused) OnEndSession();
}

void AnalyticsManager::OnEndSession()
{
    Q7NLogger::Log("AnalyticsManager.OnEndSession");
    Profile::SetAccumSessionTime(Profile::AccumSessionTime()); // which is read with the running session in it
    // Both counts are raised before the action event below reads the daily one: with 2 sessions
    // stored for the day, it is given 3.
    Profile::SetAccumSessionCount(Profile::AccumSessionCount() + 1);
    Profile::SetDailySessionCount(Profile::DailySessionCount() + 1);
    LogEvent(Constants::SESSION_EVENT,
             {Profile::ElapseTime(), Profile::DailySessionTime(), Profile::UsedMemory(), Profile::FPS(), Engine::Quality::TargetFrameRate});
    ActionEventManager::SetValue(Constants::AEO_Events::SESSION, Profile::DailySessionCount());
}

}
