/*
 * Starts the AppsFlyer SDK once data may be collected and passes consent, the push token and
 * retention events on to it. The manager makes an object from a template and fills in its keys;
 * the object's script then initializes and starts the SDK when it starts itself. The SDK's answers
 * come back by method name to a second script on the same node. The static instance links these
 * parts: it is set before the object is made, and the script does nothing without it.
 */
#include "platform/analytics/sdk/AppsFlyerManager.h"

#include "engine/core/Calls.h"
#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/sdk/AppsFlyerSdk.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"

using Engine::AppsFlyerSdk;
using Q7NPlatform::AnalyticsBase::AnalyticsHelper;
using Q7NPlatform::Diagnostics::Q7NLogger;

REGISTER(AppsFlyerObjectScript)
REGISTER(CustomAppsFlyerObjectScript)

static const Engine::AtStart addsAttribution(Engine::StartStage::BeforeFirstScene, []
{ Vorteq::Module::AddModuleContext(*Engine::New<AppsFlyerManager>()); }, Vorteq::Module::Attribution);

AppsFlyerManager::AppsFlyerManager()
{
    // Raised by AppsFlyerObjectScript::OnStarted between InitSdk and StartSdk, not by the manager
    // itself.
    OnAfterInitialize.Add(LogAFRetentionEvent);
    Vorteq::Platform::OnChangeConsentAgree.Add("AppsFlyerManager.TrackingONOFF", [](Vorteq::CONSENT, bool isAgreed)
    {
        // The sense is reversed: consent given means turnOff is false.
        if (instance) instance->TrackingONOFF(!isAgreed);
    });
    // AppsFlyer uses the push token to measure uninstalls.
    Q7NPlatform::FirebaseInitializer::OnTokenReceived.Add([](const std::string& token)
    { AppsFlyerSdk::Get().UpdateServerUninstallToken(token); });
}

Engine::Task<> AppsFlyerManager::InitializeIfAllowed()
{
    co_await Engine::Frame.Next();
    Q7NLogger::Log("q7nplatform.appsflyer :: AppsFlyerManager Start Start");
    // Without permission nothing is made here; a later consent reaches Initialize through
    // TrackingONOFF.
    if (Vorteq::Platform::MayCollectData() && !isInitialized) InitializeInternal();
    Q7NLogger::Log("q7nplatform.appsflyer :: AppsFlyerManager Start End");
}

void AppsFlyerManager::InitializeInternal()
{
    Q7NLogger::Log("AppsFlyer::Initialize()");
    // Must come before the object is made, because its script gives up when there is no instance.
    instance = this;
    Engine::Guard([&] { CreateAppsFlyerObject(); });
    isInitialized = true;
}

void AppsFlyerManager::CreateAppsFlyerObject()
{
    // A second object would initialize the SDK again.
    if (appsFlyerObject) return;
    Q7NLogger::Log("AppsFlyer::CreateAppsFlyerObject()");
    if (!Engine::Template::Exists("AppsFlyerObject")) return Q7NLogger::LogWarning("No AppsFlyerObject.prefab found in Resources folder!");

    appsFlyerObject = Engine::Template::Named("AppsFlyerObject")->Make(&Engine::Scenes::Kept().Root());
    const auto& table = Vorteq::PlatformContext::ConfigurationTable();
    AppsFlyerObjectScript& script = *appsFlyerObject->Get<AppsFlyerObjectScript>();
    // The dev key comes from the column appsflyer_appid, the app id from GetAppId. The script
    // reads these fields in OnStarted, so they have to be set before it runs.
    script.devKey = table.appsflyer_appid;
    script.appID = GetAppId(table);
    if (Q7NPlatform::Core::ApplicationUtil::IsRuntimeWindowsStore()) script.UWPAppID = script.appID;
    script.getConversionData = true;
}

// The Apple and Windows stores know an app by its store key, the others by its bundle name, as
// Google Play does with the package name.
std::string AppsFlyerManager::GetAppId(const Q7NPlatform::Core::ConfigurationTable& defaultTable)
{
    using Q7NPlatform::Core::StoreType;
    const bool hasKey = defaultTable.storeType == StoreType::AppleStore || defaultTable.storeType == StoreType::WindowsStore;
    return hasKey ? defaultTable.storekey : defaultTable.bundle;
}

void AppsFlyerManager::TrackingONOFF(bool turnOff)
{
    if (!turnOff && !isInitialized) Initialize();
    Q7NLogger::Log(turnOff ? "AppsFlyer off" : "AppsFlyer on");
    if (turnOff) AppsFlyerSdk::Get().StopSdk(true);
}

void AppsFlyerManager::LogAFRetentionEvent()
{
    using namespace Q7NPlatform::AnalyticsBase;
    const int days = (Engine::DateTime::Now() - Vorteq::Profile::InstallTime()).Days();
    Q7NLogger::Log("AnalyticsHelper dx sent{}", days);
    // Only these days count: day 7 sends "af_d7" to AppsFlyer and then "d7", while day 0 or day 5
    // sends nothing.
    if (!std::set{1, 2, 3, 7, 14, 28}.contains(days)) return;
    const std::string name = fmt::format("af_d{}", days);
    AnalyticsHelper::LogEvent(name, ANALYTICS_TYPE::APPSFLYER, EventParameters().Add(name, "1"));
    AnalyticsHelper::LogEvent(fmt::format("d{}", days), {"1"});
}

void AppsFlyerObjectScript::OnStarted()
{
    if (!AppsFlyerManager::Instance()) return; // only the manager has asked for consent
    AppsFlyerSdk& sdk = AppsFlyerSdk::Get();
    // Held weakly, because the SDK may answer after the node is gone; the answer is then dropped.
    const auto tell = [to = Engine::Weak<CustomAppsFlyerObjectScript>(GetNode().Get<CustomAppsFlyerObjectScript>())](
                          const std::string& callback, const std::string& text)
    {
        // The text from the SDK selects the method, so the handlers below must keep their exact
        // names, small first letter included.
        if (to) CallByName(*to, callback, std::span(&text, 1)).Start();
    };
    // UWPAppID is filled only for the Windows store and then takes precedence. Without
    // getConversionData the SDK gets an empty listener.
    sdk.InitSdk(devKey, UWPAppID.empty() ? appID : UWPAppID, getConversionData ? tell : AppsFlyerSdk::ConversionListener());
    AppsFlyerManager::OnAfterInitialize();
    // Has to precede StartSdk so that the first launch report already carries the consent data.
    sdk.EnableTcfDataCollection(true);
    sdk.StartSdk();
    const std::string id = sdk.GetAppsFlyerId();
    AnalyticsHelper::SetUserProperty("af_id", id);
    Q7NLogger::Log("AppsFlyerId : " + id);
    // Raised last, so listeners find the SDK started and "af_id" set.
    AppsFlyerManager::OnStarted();
}

// Reached through CallByName and not by a direct call, so a search for callers finds none. Like
// the three below, it only hands the text to the SDK's debug log.
void CustomAppsFlyerObjectScript::onConversionDataSuccess(std::string conversionData)
{
    AppsFlyerSdk::Get().DebugLog("didReceiveConversionData", conversionData);
}
void CustomAppsFlyerObjectScript::onConversionDataFail(std::string error)
{
    AppsFlyerSdk::Get().DebugLog("didReceiveConversionDataWithError", error);
}
void CustomAppsFlyerObjectScript::onAppOpenAttribution(std::string attributionData)
{
    AppsFlyerSdk::Get().DebugLog("onAppOpenAttribution", attributionData);
}
void CustomAppsFlyerObjectScript::onAppOpenAttributionFailure(std::string error)
{
    AppsFlyerSdk::Get().DebugLog("onAppOpenAttributionFailure", error);
}
