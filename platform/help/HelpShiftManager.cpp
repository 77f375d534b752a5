/*
 * Connects Help, Firebase messaging and the Helpshift SDK. Create hooks the manager up to their
 * callbacks and events before the first scene, and Initialize later installs the SDK and hands
 * over what was collected meanwhile. From then on metadata gathers in one JSON object, which Open
 * completes and passes to the SDK's screen.
 */
#include "platform/help/HelpShiftManager.h"

#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "platform/help/Help.h"

namespace Q7NPlatform::HelpHelpshift
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Engine::HelpshiftSdk, Engine::JsonObject;

static const Engine::AtStart addsTheHelpDesk(Engine::StartStage::BeforeFirstScene, []
{ Vorteq::Module::AddModuleContext(*HelpShiftManager::Create()); }, Vorteq::Module::HelpDesk);

void HSEventsListener::HandleHelpshiftEvent(const std::string& eventName, const JsonObject& eventData)
{
    if (eventName != "receivedUnreadMessageCount") return;
    Engine::Guard([&]
    {
        const Engine::Json& count = eventData.at("count");
        // The count may come as a JSON string or as a number. A string is taken as it is, because
        // writing it as JSON would put quotes round it; the number 3 becomes "3".
        const std::string text = count.is_string() ? std::string(count.get_string()) : Engine::WriteJson(count);
        // Announced before "fromCache" is read, so an event without that field still updates the
        // count.
        OnUnreadMessageCountReceived(text);
        Q7NLogger::Log("Unread count: {}", text);
        Q7NLogger::Log("Is Unread count from cache: {}", Engine::WriteJson(eventData.at("fromCache")));
    });
}

void HSEventsListener::AuthenticationFailedForUser(const std::string& reason)
{
    Q7NLogger::Log("Helpshift - Authentication Failed for reason {}", reason);
}

Engine::Ref<HelpShiftManager> HelpShiftManager::Create()
{
    const auto manager = Engine::New<HelpShiftManager>();
    FirebaseInitializer::OnTokenReceived.Add(*manager, &HelpShiftManager::RegisterToken);
    FirebaseInitializer::OnMessageReceived.Add(*manager, &HelpShiftManager::OnMessageReceived);
    Help::OnShowHelp = [] { Instance()->ShowHelp(); };
    Help::OnShowContact = [] { Instance()->ShowContact(); };
    Help::OnSetCustomMetaData = SetCustomMetaDataWithInitSafety;
    HSEventsListener::OnUnreadMessageCountReceived.Add(*manager, [self = manager.Get()](std::string count)
    { self->UnreadMessageCount = std::move(count); });
    return manager;
}

void HelpShiftManager::Initialize()
{
    Q7NLogger::Log("q7nplatform.helpshift :: HelpShift.Initialize Start");
    // From here on SetCustomMetaDataWithInitSafety writes directly to this manager instead of the
    // waiting list.
    instance = this;
    // Replayed in the order of arrival, so the last value set for a key wins, as it would have
    // with direct calls.
    for (const auto& [key, value] : SetCustomMetaDataAfterInit) SetCustomMetaData(key, value);

    // Has to be set before RegisterToken is called below, which otherwise would only store the
    // token again.
    hasSdk = Core::ApplicationUtil::IsRuntimeAndroid() || Core::ApplicationUtil::IsRuntimeIOS();
    if (hasSdk)
    {
        HelpshiftSdk& sdk = HelpshiftSdk::GetInstance();
        const Core::ConfigurationTable& table = Vorteq::PlatformContext::ConfigurationTable();
        sdk.Install(table.helpshift_appid, table.helpshift_domain, {{"enableLogging", "YES"}});
        // The listener is in place before the unread count is requested, so that the answer finds
        // it.
        sdk.SetEventsListener(std::make_shared<HSEventsListener>());
        if (!Engine::IsBlank(receivedToken)) RegisterToken(receivedToken);
        sdk.RequestUnreadMessageCount(true);
    }
    else if (!Q7NModule::Utility::Define::IS_EDITOR) Q7NLogger::LogWarning("q7nplatform.helpshift :: helpshiftSdk is not initialized");
    Q7NLogger::Log("q7nplatform.helpshift :: HelpShift.Initialize End");
}

void HelpShiftManager::SetCustomMetaDataWithInitSafety(const std::string& metaKey, const std::string& metaValue)
{
    if (instance) instance->SetCustomMetaData(metaKey, metaValue);
    else SetCustomMetaDataAfterInit.emplace_back(metaKey, metaValue);
}

void HelpShiftManager::SetCustomMetaData(const std::string& metaKey, const std::string& metaValue)
{
    if (!Assertion::Check(!metaKey.empty(), "HelpShiftManager.SetCustomMetaData metaKey is empty")) return;
    Q7NLogger::Log("{} {}'s Value -> {}", customMetaData.contains(metaKey) ? "edit" : "add", metaKey, metaValue);
    customMetaData[metaKey] = metaValue;
}

JsonObject HelpShiftManager::CreateConfigMap()
{
    // These two are read anew at each opening, so the configuration carries the values of that
    // moment, over any set earlier under the same keys.
    SetCustomMetaData("vid", Vorteq::Profile::VID());
    SetCustomMetaData("agreed_ad_targeting_time", Vorteq::Platform::GetTargetingAdsAgreedTime());
    return {{"customMetadata", customMetaData}};
}

// The member pointer picks the screen, so the questions and the conversation share the same
// preparation. The recover point and the metadata are set even without the SDK; only the last step
// depends on it.
void HelpShiftManager::Open(void (HelpshiftSdk::*show)(const JsonObject&))
{
    Vorteq::Platform::SetRecoverPoint("helpshift");
    const JsonObject configMap = CreateConfigMap();
    if (hasSdk) (HelpshiftSdk::GetInstance().*show)(configMap);
}

void HelpShiftManager::RegisterToken(std::string token)
{
    // Without the SDK the token is kept, a newer one replacing it, and Initialize registers it
    // once the SDK is installed.
    if (hasSdk) HelpshiftSdk::GetInstance().RegisterPushToken(token);
    else receivedToken = std::move(token);
}

void HelpShiftManager::OnMessageReceived(const FirebaseMessageArgs& e)
{
    // Presence is tested first because at() throws on a missing key; pushes from other origins are
    // ignored.
    if (e.Data.contains("origin") && e.Data.at("origin") == "helpshift")
        HelpshiftSdk::GetInstance().HandlePushNotification(Engine::ToJson(e.Data).as_object());
}

}
