/*
 * Passes static calls on to one shared AnalyticsManager, which is made at first use. BindEvents
 * runs before the first scene and ties that manager to the application, platform and profile
 * events. The overloads of LogEvent turn their arguments into EventParameters and meet in the
 * first one, which runs at once on the main thread and is posted there from any other. Most of the
 * remaining calls go to the manager inside a Guard.
 */
#include "platform/analytics/core/AnalyticsHelper.h"

#include "engine/core/Program.h"
#include "engine/core/Threads.h"
#include "platform/analytics/core/AnalyticsManager.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/analytics/core/BackupHandler.h"
#include "platform/analytics/core/EventSchemas.h"
#include "platform/core/Profile.h"

namespace Q7NPlatform::AnalyticsBase
{

using Engine::Guard;

static AnalyticsManager& Manager()
{
    // The static is made on the first call, whichever comes first, and its destructor never runs.
    // Code that logs while the program is being torn down therefore still finds the manager.
    [[clang::no_destroy]] static const Engine::Ref<AnalyticsManager> analyticsManager = Engine::New<AnalyticsManager>();
    return *analyticsManager;
}

static const Engine::AtStart bindsAnalytics(Engine::StartStage::BeforeFirstScene, AnalyticsHelper::BindEvents, -20);

void AnalyticsHelper::BindEvents()
{
    using Vorteq::Platform;
    Base::ApplicationEventHelper::AddListener(Manager());
    BackupHandler::BindEvents();
    Platform::InitBAAS.Add(Manager(), &AnalyticsManager::InitUserProperty);
    // The two handlers bound by name hold a bare pointer to the manager, which is sound only
    // because the manager is never destroyed.
    Platform::OnChangeConsentAgree.Add("Q7NPlatform.AnalyticsBase.AnalyticsManager.OnChangeConsentAgreeEvent",
                                       std::bind_front(&AnalyticsManager::OnChangeConsentAgreeEvent, &Manager()));
    Platform::OnCompleteInitialize.Add("Q7NPlatform.AnalyticsBase.AnalyticsManager.OnCompleteInitializeEvent",
                                       std::bind_front(&AnalyticsManager::OnCompleteInitializeEvent, &Manager()));
    Vorteq::Profile::OnSetPrefix.Add(Manager(), &AnalyticsManager::OnProfileSetPrefix);
}

bool AnalyticsHelper::LogEvent(std::string_view eventName, ANALYTICS_TYPE analyticsType, const EventParameters& eventParameters)
{
    if (Engine::Threads::IsMain()) return Guard([&] { return Manager().LogEvent(std::string(eventName), analyticsType, eventParameters); });
    // The name and the parameters are copied into the task, since the caller's string view may be
    // dead when the main thread gets to it. The task calls this same overload again and then takes
    // the direct branch above.
    Engine::Threads::Post([name = std::string(eventName), analyticsType, eventParameters]
    { LogEvent(name, analyticsType, eventParameters); });
    // Here true means only that the event was posted; a later refusal for missing consent does not
    // reach the caller.
    return true;
}

bool AnalyticsHelper::LogEvent(std::string_view eventName, ANALYTICS_TYPE analyticsType, EventValues ps)
{
    return LogEvent(eventName, analyticsType, EventParameters().SetValues(std::move(ps)));
}

bool AnalyticsHelper::LogEvent(std::string_view eventName, ANALYTICS_TYPE analyticsType, const StringMap& ps)
{
    return LogEvent(eventName, analyticsType, EventParameters::CreateFromStringDict(ps));
}

bool AnalyticsHelper::LogEvent(std::string_view eventName, EventValues ps)
{
    return LogEvent(eventName, Constants::DEFAULT_ANALYTICS_TYPE, std::move(ps));
}

std::optional<std::string> AnalyticsHelper::GetUserProperty(const std::string& key)
{
    // Reads the shared table without going through the manager, and takes the key as it is given.
    // SetUserProperty stores under the converted key, so a value set as "my key" is found as
    // "my_key".
    const std::string* value = IUserPropertyHolder::UserProperty.Find(key);
    return value ? std::optional(*value) : std::nullopt;
}

void AnalyticsHelper::SetUserProperty(const std::string& key, const std::string& value)
{
    Guard([&] { Manager().SetUserProperty(key, value); });
}

void AnalyticsHelper::SendPurchaseEventRequest(const EventParameters& purchaseEventParam)
{
    Guard([&] { Manager().SendPurchaseEventRequest(purchaseEventParam); });
}

void AnalyticsHelper::SendPurchaseEventRequest(const Engine::JsonObject& purchaseDict)
{
    SendPurchaseEventRequest(EventParameters().AddDict(purchaseDict));
}

void AnalyticsHelper::SendAdEventRequest(const EventParameters& adEventParam)
{
    Guard([&] { Manager().SendAdEventRequest(adEventParam); });
}

void AnalyticsHelper::SendAdEventRequest(const AdEventSchema& adEventSchema)
{
    // The schema is turned into a JSON object first, so that both overloads end in the same
    // guarded call.
    SendAdEventRequest(EventParameters().AddDict(Engine::ToJson(adEventSchema).as_object()));
}

bool AnalyticsHelper::LogItemUse(std::string_view item, int count, int total, std::string_view where, float unitPrice)
{
    return Guard([&] { return Manager().LogItemUse(item, count, total, where, unitPrice); });
}

bool AnalyticsHelper::LogItemBuy(std::string_view item, int count, int total, std::string_view where, float unitPrice)
{
    return Guard([&] { return Manager().LogItemBuy(item, count, total, where, unitPrice); });
}

bool AnalyticsHelper::LogItemEarn(std::string_view item, int count, int total, std::string_view where, float unitPrice)
{
    return Guard([&] { return Manager().LogItemEarn(item, count, total, where, unitPrice); });
}

bool AnalyticsHelper::StartStageEvent(const std::string& stage, int level)
{
    return Guard([&] { return Manager().StartStageEvent(stage, level); });
}

bool AnalyticsHelper::EndStageEvent(bool state, int, float, int level)
{
    return Guard([&] { return Manager().EndStageEvent(state, level); });
}

bool AnalyticsHelper::LogAccountDeleteSucceed() { return LogAccountDeletionWithTokens("success", {}); }

bool AnalyticsHelper::LogAccountDeleteFailed(std::string_view reason)
{
    // The reason is cut into pieces of at most 64 units, because it travels as separate values:
    // 150 units give pieces of 64, 64 and 22.
    return LogAccountDeletionWithTokens("fail", AnalyticsUtils::SplitStrByPartLen(reason, 64));
}

bool AnalyticsHelper::LogAccountDeletionWithTokens(std::string_view status, std::vector<std::string> pieces)
{
    // There must be exactly three pieces for the indexing below. Missing ones become empty texts,
    // as all three do on success, and further ones are dropped, so no more than 192 units of a
    // reason are sent.
    pieces.resize(3);
    return LogEvent(Constants::ACCOUNT_DELETION, ANALYTICS_TYPE::FIREBASE,
                    EventParameters::CreateDictFromValues({status, pieces[0], pieces[1], pieces[2]}));
}

bool AnalyticsHelper::AddSender(IAnalyticsSender& sender) { return Manager().AddSender(sender); }
bool AnalyticsHelper::RemoveSender(const IAnalyticsSender& sender) { return Manager().RemoveSender(sender); }
int AnalyticsHelper::SenderCount() { return Manager().SenderCount(); }
void AnalyticsHelper::SetLogInterval(int millisecond) { Manager().SetLogInterval(millisecond); }
void AnalyticsHelper::SetLogCountAtOnce(int count) { Manager().SetLogCountAtOnce(count); }

}
