/*
 * Starts Firebase when the platform raises InitBAAS and releases the work that was held back for
 * it. Two flags carry the state: finishedCheckFirebase says that the start has ended,
 * checkAndFixedFirebase that it ended well. Until the first is set, actions collect in two queues;
 * afterwards they run at once or, after a failed start, are dropped. Consent changes, push
 * registration and the reporting of the device token hang on the same start, and Dispose releases
 * the app at the end.
 */
#include "platform/analytics/sdk/FirebaseInitializer.h"

#include "engine/core/Patience.h"
#include "engine/core/Program.h"
#include "engine/core/Threads.h"
#include "engine/device/AndroidBridge.h"
#include "engine/sdk/FirebaseDataSdk.h"
#include "engine/store/Store.h"
#include "foundation/logging/CrashlyticsInitializer.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/Platform.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "platform/core/Profile.h"

namespace Q7NPlatform
{

using Core::ApplicationUtil;
using Diagnostics::Q7NLogger;
using Engine::FirebaseAnalytics, Engine::FirebaseMessaging, Engine::Frame, Engine::Guard, Engine::Task;
using Vorteq::Platform;

namespace
{

// These keys and the date pattern outlive a run: under a changed key the token would be registered
// or the permission asked for again, and the pattern has to read what it wrote before.
constexpr const char *tokenRegisteredKey = "registered_fbm_token", *tokenSendDateKey = "firebase_devicetoken_senddate",
                     *notificationsAskedKey = "checked_noti_permission", *sendDatePattern = "yyyy-MM-dd HH:mm:ss";

/// Any thread logs, also while the program ends.
void ReportToCrashlytics(Diagnostics::CrashlyticsInitializer::Action action)
{
    using Crashlytics = Engine::Service<Diagnostics::ICrashlytics>;
    // The queues behind InvokeWithInitSafety have no lock, so a call from another thread is posted
    // to the main one and begins anew there.
    if (!Engine::Threads::IsMain()) return Engine::Threads::Post([action] { ReportToCrashlytics(action); });
    FirebaseInitializer::InvokeWithInitSafety([action]
    {
        // Asked when the action runs, not when it is queued, because the service may be installed
        // in between.
        if (Crashlytics::IsInstalled()) action(Crashlytics::Get());
    });
}

// Hooked up as early as the code is loaded, so that an answer to the form is not missed.
// SetConsent itself waits for the start to end.
const Engine::AtStart followsTheConsentForm(Engine::StartStage::CodeLoaded,
                                            [] { Ump::UmpHelper::OnChangeConsent.Add(FirebaseInitializer::OnChangeConsent); });
const Engine::AtStart bindsFirebase(Engine::StartStage::BeforeFirstScene, FirebaseInitializer::BindEvents, -10);

}

// ---- the start

void FirebaseInitializer::BindEvents()
{
    if (!Engine::FromText(type, FirebaseHelper::ImplementationType))
        Q7NLogger::LogError("FirebaseInitializer. {}를 FirebaseType으로 파싱이 실패했습니다.", FirebaseHelper::ImplementationType);
    Platform::InitBAAS.Add([] { Init().Start(); });
    Platform::OnShowPushPermission.Add(Platform_OnShowPushPermission);
    Diagnostics::CrashlyticsInitializer::InvokeWithInitSafety = ReportToCrashlytics;
}

// Ends with finishedCheckFirebase set, whichever way it goes. OnSuccessInitialize sets it near its
// end; if that is not called, or breaks off before that point, OnFailInitialize takes over. Work
// in the queues would otherwise wait for ever.
Task<> FirebaseInitializer::Init()
{
    co_await Frame.Frames(5);
    const bool needsCheck = ApplicationUtil::IsGoogleStore() || ApplicationUtil::IsAmazonStore();
    // Google and Amazon builds have to pass the dependency check, Apple builds go straight on, and
    // a build for none of the three counts as failed.
    if (needsCheck ? co_await CheckDependencies().OrThrow() : ApplicationUtil::IsAppleStore()) Guard(OnSuccessInitialize);
    if (!finishedCheckFirebase) OnFailInitialize();
}

Task<bool> FirebaseInitializer::CheckDependencies()
{
    // Still empty in the log when the request itself throws, which tells that case from a failure
    // or timeout while waiting.
    const char* kind = "";
    try
    {
        const Task<std::string> check = Engine::FirebaseDataSdk::Get().CheckAndFixDependencies();
        kind = "(not invalid)"; // it could be asked
        if (!co_await EndsWithin(DependencyCheckSeconds, check).OrThrow())
            throw std::runtime_error("the check of its dependencies does not end");
        // Any answer other than this exact text counts as a failure, though the check itself has
        // ended.
        co_return co_await check.OrThrow() == "Available";
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("Firebase Initialize Exception{}: {}", kind, failure.what());
    }
    co_return false;
}

void FirebaseInitializer::OnSuccessInitialize()
{
    Q7NLogger::Log("FirebaseInitializer.OnSuccessInitialize::");
    // Comes first, since the calls below use the default app. If it throws, neither flag is set
    // and Init takes the failure path.
    Engine::FirebaseApp::Get().CreateDefaultInstance();
    InitAnalyticsCollectionEnabled();
    if (Platform::AutoPushPermission)
    {
        // Guarded on its own, so that trouble with messages does not keep the flags below from
        // being set.
        Guard(RegisterForMessages);
        SendDeviceTokenDaily().Start();
    }
    // Has to precede the publishing below: SafeInvoke skips each action while
    // checkAndFixedFirebase is false, and the queues would be emptied without effect.
    checkAndFixedFirebase = finishedCheckFirebase = true;
    Guard([] { FirebaseAnalytics::Get().SetUserId(Vorteq::Profile::VID()); });
    PublishOnFinishInitEvents();
    Q7NLogger::Log("q7nplatform.firebase :: Init End");
}

void FirebaseInitializer::OnFailInitialize()
{
    Q7NLogger::Log("FirebaseInitializer.OnFailInitialize::");
    // checkAndFixedFirebase stays false here, so the publishing below empties both queues without
    // running what is in them.
    finishedCheckFirebase = true;
    PublishOnFinishInitEvents();
    SendDeviceTokenDaily().Start();
    Q7NLogger::Log("q7nplatform.firebase :: Init End");
}

void FirebaseInitializer::Dispose()
{
    // After a failed or unfinished start there is no app to release.
    if (!checkAndFixedFirebase) return;
    if (messagingSubscriber) FirebaseMessaging::Get().TokenReceived.Remove(*messagingSubscriber);
    Engine::FirebaseApp::Get().Dispose();
}

// ---- consent

void FirebaseInitializer::InitAnalyticsCollectionEnabled()
{
    // Where no consent to targeted ads is needed, the SDK's own setting for collection is left as
    // it is.
    if (!Platform::IsNeedTargetingAdsAgree()) return;
    FirebaseAnalytics::Get().SetAnalyticsCollectionEnabled(Platform::MayCollectData());
    // Who has agreed to targeted ads, but not to the terms, has not agreed to this.
    Platform::OnChangeConsentAgree.Add("Q7NPlatform.FirebaseInitializer.InitAnalyticsCollectionEnabled", [](Vorteq::CONSENT, bool isAgreed)
    { FirebaseAnalytics::Get().SetAnalyticsCollectionEnabled(isAgreed && Platform::MayCollectData()); });
}

void FirebaseInitializer::OnChangeConsent(const Ump::UmpResult& result)
{
    using enum Ump::UmpStatusType;
    Q7NLogger::Log("---------- Firebase :: OnChangeConsent : {}", Engine::NameOf(result.status));
    // These two states leave the consent as it was. Of the rest, Agreed grants all four kinds and
    // any other status denies them.
    if (result.status == NotRequired || result.status == Obtained) return;
    SetConsent(result.status == Agreed ? ConsentStatus::Granted : ConsentStatus::Denied).Start();
}

Task<> FirebaseInitializer::SetConsent(ConsentStatus status)
{
    using Kind = FirebaseAnalytics::ConsentType;
    // The form can be answered before Firebase is up; the answer is then held until the start has
    // ended.
    if (!finishedCheckFirebase) co_await Frame.Until(FinishedCheckFirebase);
    Q7NLogger::Log("---------- Firebase :: SetConsent : {}", status == ConsentStatus::Granted ? "Granted" : "Denied");
    FirebaseAnalytics::Get().SetConsent(
        {{Kind::AdStorage, status}, {Kind::AdUserData, status}, {Kind::AdPersonalization, status}, {Kind::AnalyticsStorage, status}});
}

// ---- work that waits

void FirebaseInitializer::InvokeWithInitSafety(std::function<void()> action)
{
    // Once the start has ended nothing is queued any more: the action runs before this call
    // returns, or is dropped if the start failed.
    if (finishedCheckFirebase) SafeInvoke(action);
    else OnFinishInitialize.push_back(std::move(action));
}

void FirebaseInitializer::SetUserPropertyWithInitSafety(std::string key, std::string value)
{
    // Key and value are captured as copies, because the lambda can run long after this call has
    // returned.
    const auto set = [key, value]
    {
        Q7NLogger::Log("FirebaseInitializer.SetUserPropertyWithInitSafety::key: {}, value: {}", key, value);
        FirebaseAnalytics::Get().SetUserProperty(key, value);
    };
    if (finishedCheckFirebase) SafeInvoke(set);
    else SetUserPropertyAfterInit.emplace_back(set);
}

void FirebaseInitializer::SafeInvoke(const std::function<void()>& action)
{
    if (action && checkAndFixedFirebase) Guard(action);
}

void FirebaseInitializer::PublishOnFinishInitEvents()
{
    // Each queue is moved out before its actions run, so the loop walks a list that no action can
    // alter. Properties go first so that the events waiting in the other queue are logged with
    // them already set. An action that asks for more work here gets it run at once, since
    // finishedCheckFirebase is already true.
    for (Actions* queue : {&SetUserPropertyAfterInit, &OnFinishInitialize})
        for (const auto& action : std::exchange(*queue, {})) SafeInvoke(action);
}

// Mock and Amazon builds get neither an instance ID nor a token request.
static bool HasFirebaseIds() { return FirebaseInitializer::Type() != FirebaseType::Mock && !ApplicationUtil::IsAmazonStore(); }

Task<std::string> FirebaseInitializer::GetAnalyticsInstanceIdAsync()
{
    if (!HasFirebaseIds()) co_return "";
    Q7NLogger::Log("FirebaseInitializer.GetAnalyticsInstanceIdAsync: Try Instance ID asynchronously");
    try
    {
        const Task<std::string> asked = FirebaseAnalytics::Get().GetAnalyticsInstanceId();
        // Waits at most DependencyCheckSeconds. A timeout throws into the same handler as an SDK
        // failure, so the caller sees an empty string for both.
        if (!co_await EndsWithin(DependencyCheckSeconds, asked).OrThrow()) throw std::runtime_error("no answer");
        const std::string id = co_await asked.OrThrow();
        Q7NLogger::Log("FirebaseInitializer.GetAnalyticsInstanceIdAsync: ID : " + id);
        co_return id;
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogWarning("FirebaseAnalytics.GetAnalyticsInstanceIdAsync failed {0}", failure.what());
    }
    co_return "";
}

// ---- messages and their token

void FirebaseInitializer::Platform_OnShowPushPermission()
{
    // A request that comes before a successful start is logged and dropped, not queued.
    if (checkAndFixedFirebase) RegisterForMessages();
    else Q7NLogger::LogError("파이어베이스 초기화 전에 이 로직이 실행된 상황입니다. 함수 실행 타이밍을 체크해주세요");
}

void FirebaseInitializer::RegisterForMessages()
{
    if (!ApplicationUtil::IsGoogleStore() && !ApplicationUtil::IsAppleStore()) return;
    if (!messagingSubscriber) // the splash asks again, and each message would come twice
    {
        messagingSubscriber = Engine::New<Engine::Object>();
        FirebaseMessaging::Get().TokenReceived.Add(*messagingSubscriber, OnFIRTokenReceived);
        FirebaseMessaging::Get().MessageReceived.Add(*messagingSubscriber, OnFIRMessageReceived);
    }
    if (ApplicationUtil::IsGoogleStore()) AskForNotificationsOnce();
    RegisterTokenIfNotExists();
}

void FirebaseInitializer::AskForNotificationsOnce()
{
    using Vorteq::NativeInterface;
    const std::string permission = "android.permission.POST_NOTIFICATIONS";
    // Android asks for this permission at run time only from API level 33 on; below that there is
    // nothing to show.
    if (Engine::Store::Main().HasKey(notificationsAskedKey) || NativeInterface::GetAndroidAPILevel() < 33) return;
    // Leaves without writing the key, so a player who withdraws the permission later can still be
    // asked once.
    if (NativeInterface::HasPermission(permission) == Engine::AndroidPlugin::PermissionGranted) return;
    NativeInterface::GrantPermission(permission, [](auto) {});
    // Written whatever the answer is, as the callback ignores it. The player is thus asked a
    // single time.
    Engine::Store::Main().SetInt(notificationsAskedKey, 1);
}

void FirebaseInitializer::RegisterTokenIfNotExists()
{
    if (Engine::Store::Main().HasKey(tokenRegisteredKey)) return;
    Engine::Store::Main().SetInt(tokenRegisteredKey, 1);
    FirebaseMessaging::Get().SetTokenRegistrationOnInitEnabled(true);
}

Task<> FirebaseInitializer::SendDeviceTokenDaily()
{
    if (!HasFirebaseIds()) co_return;
    if (Engine::Store::Main().HasKey(tokenSendDateKey))
    {
        const Engine::DateTime sent =
            Core::SafeConvertUtil::StringToDateTime(Engine::Store::Main().GetString(tokenSendDateKey), sendDatePattern);
        Q7NLogger::Log("FirebaseInitializer.SendDeviceTokenDaily: senddate: {0}", sent.ToString());
        // Both sides are midnights, so the difference is in whole days. Sent on the 3rd, the token
        // is skipped for the rest of the 3rd (0 days) and goes out again on the 4th (1 day).
        if ((Engine::DateTime::Today() - sent).Days() == 0) co_return;
    }
    Q7NLogger::Log("FirebaseInitializer.SendDeviceTokenDaily: GetTokenAsync");
    const char* step = "";
    try
    {
        const Task<std::string> request = FirebaseMessaging::Get().GetToken();
        step = ".GetTokenAsync"; // it could be asked
        const std::string token = co_await request.OrThrow();
        Q7NLogger::Log("FirebaseInitializer.SendDeviceTokenDaily: GetTokenAsync complete");
        if (token.empty()) Q7NLogger::LogWarning("FirebaseInitializer.SendDeviceTokenDaily.GetTokenAsync failed result null");
        else ReportToken(token);
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogWarning("FirebaseInitializer.SendDeviceTokenDaily{} failed {}", step, failure.what());
    }
}

void FirebaseInitializer::OnFIRTokenReceived(std::string token)
{
    Q7NLogger::Log("FirebaseInitializer.OnFIRTokenReceived::devicetoken:({} characters)", token.size()); // who has it can send pushes
    firebaseDeviceToken = token;
    ReportToken(token);
}

// Both the daily request and the SDK's own token event end here. The token is logged as one event
// whose values are its parts, and then passed on whole to the listeners.
void FirebaseInitializer::ReportToken(const std::string& token)
{
    const std::vector<std::string> parts = AnalyticsBase::AnalyticsUtils::SplitStrByPartLen(token, 64);
    AnalyticsBase::AnalyticsHelper::LogEvent("devicetoken", AnalyticsBase::EventValues(parts.begin(), parts.end()));
    OnTokenReceived(token);
    // Written last, so an attempt that fails before this leaves the old date and the next start
    // tries again. A token that came through the SDK's event counts for the day as well.
    Engine::Store::Main().SetString(tokenSendDateKey, Engine::DateTime::Today().ToString(sendDatePattern));
}

void FirebaseInitializer::OnFIRMessageReceived(const FirebaseMessaging::Message& message)
{
    Q7NLogger::Log("FirebaseInitializer.OnFIRMessageReceived::");
    // A message may carry data alone; title and body are then empty and the listeners still get
    // the data.
    const auto notification = message.notification.value_or(FirebaseMessaging::Message::Notification());
    OnMessageReceived({notification.Title, notification.Body, message.Data});
}

}
