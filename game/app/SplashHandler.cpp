/*
 * Leads the first scene from session start to the loaded switcher scene. On a phone the consent
 * dialogs come first, then the director's early steps begin, the platform starts and the scene
 * "Loading" is fetched while the progress bar fills. Standalone runs and those with a handler skip
 * consent and platform checks and take LoadSceneStandalone. Both ways end by setting
 * Director::IsSplashLoadingEnd, for which the switcher waits before it enters its first page.
 */
#include "game/app/SplashHandler.h"

#include "engine/core/Clock.h"
#include "engine/core/Patience.h"
#include "engine/device/Phone.h"
#include "engine/drawing/Fades.h"
#include "engine/drawing/Quality.h"
#include "foundation/config/Configuration.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "foundation/utility/TimeTracker.h"
#include "foundation/utility/Watchdog.h"
#include "game/analytics/LogHelper.h"
#include "game/app/AppUpdateAssistant.h"
#include "game/app/diagnostics/ANRLogger.h"
#include "game/app/Director.h"
#include "game/data/Define.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/Prelude.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"
#include "platform/asset_bundles/AssetBundleHelper.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "platform/consent/VQConsentHelper.h"
#include "platform/core/Platform.h"
#include "platform/core/tasks/TaskManager.h"
#include "platform/network/NetworkChecker.h"

using Q7NModule::Utility::ANRLoggingTimeTracker;
using Q7NModule::VQConsent::VQConsentHelper;

REGISTER(SplashHandler)

void SplashHandler::OnCreated()
{
    Q7NLogger::Log("Called SplashHandler.Awake :: Session start");
    LogHelper::SendConnectionLog("session_start");
    ANRLoggingTimeTracker::listeners.push_back(std::make_unique<ANRLogListener>());
    Quality::TargetFrameRate = 60;
    const auto entryUrl = Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("NetworkChecker_EntryUrl", "");
    Q7NModule::Network::GlobalNetworkChecker::SetCheckerWithHttpHead(entryUrl, 5, 2, 600);
    Q7NLogger::Log("SplashHandler.Awake :: End");
}

void SplashHandler::OnStarted()
{
    Q7NLogger::Log("SplashHandler.Start :: Check Watchdog Complete");
    Guard([]
    {
        std::string stacktrace;
        if (!Orlath::Watchdog::TryGetStacktrace(stacktrace)) return;
        Q7NLogger::Log("[timeout : {}]{}", Orlath::Watchdog::Timeout(), stacktrace);
        // The check cannot hold; it is there for its report, so that a run which the watchdog
        // ended shows up among the failed assertions.
        Assertion::Check(false, "Watchdog Exit");
    });
    StartGameAsync().Start();
}

Task<> SplashHandler::StartGameAsync()
{
    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 1 - Wait 1 Frame");
    co_await Frame.Next(FramePhase::Late);
    Vorteq::TaskManager::DoNextFrame([] {});
    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 2 - Start");
    if (Define::IsStandAlone() || EnvironmentArgumentHelper::HasValidHandler())
    {
        // The early steps are begun without waiting. InitializeWithPlatform waits for them itself,
        // so awaiting the second call covers both.
        Director::InitializeBeforePlatform().Start();
        co_await Director::InitializeWithPlatform();
        co_return LoadSceneStandalone().Start();
    }

    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 3 - VQConsent Start");
    co_await VQConsentHelper::BeginAsyncWithSystemAlert();
    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 4 - VQConsent End");
    UpdateProgressBar("VQConsent", 0.1f);
    LogHelper::SendConnectionLog("TOS_Agreed");
    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 5 - BeginCmpAsync Start");
    co_await VQConsentHelper::BeginCmpAsync();
    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 6 - BeginCmpAsync End");
    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 7 - Wait Seconds with Before Init");
    co_await ShowLogoAnimationAndWaitDummySeconds();
    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 8 - End Waiting");
    if (Define::IsIOS()) co_await VQConsentHelper::BeginATTAsync();
    Q7NLogger::Log("Called SplashHandler.StartGameAsync :: 9 - Start Platform Init");
    // On iOS the rest is posted to the main thread and this task ends without waiting for it. The
    // closure holds a Ref, so the handler stays referenced until it has run.
    if (Define::IsIOS())
        Vorteq::TaskManager::ExecuteOnMainThread([self = Ref<SplashHandler>(this)] { self->StartPlatformAndLoadScene().Start(); });
    else co_await StartPlatformAndLoadScene();
}

Task<> SplashHandler::ShowLogoAnimationAndWaitDummySeconds()
{
    if (!Define::IsEditor()) co_await Frame.Delay(0.5);
    // Not awaited, so the early steps go on while the tracking question or the platform start
    // follows.
    Director::InitializeBeforePlatform().Start();
}

Task<> SplashHandler::StartPlatformAndLoadScene()
{
    // The director may report progress after this scene has gone; the weak reference turns such
    // calls into nothing.
    co_await Director::InitializeWithPlatform([self = Weak<SplashHandler>(this)](const std::string& key, float value)
    {
        if (self) self->UpdateProgressBar(key, value);
    });
    LoadScene().Start();
}

static Ref<SceneLoad> BeginLoadingTheSwitcher()
{
    const Ref<SceneLoad> load = Scenes::Load("Loading");
    // The new scene may load but not take over yet. LoadScene allows that once the Firebase wait
    // and the update steps are behind it.
    load->SetActivationAllowed(false);
    return load;
}

static Task<> WaitForFirebase()
{
    // Without a network the check is not waited for, and with one the wait is bounded, so a silent
    // service cannot hold the splash for good.
    if (Define::IsEditor() || Phone::Get().InternetReachability() == NetworkReachability::NotReachable) co_return;
    co_await AtMost(3, Q7NPlatform::FirebaseInitializer::FinishedCheckFirebase);
}

static Task<> WaitForCloudSave()
{
    // A player who is not logged in has no sync to wait for.
    if (Define::IsEditor() || !Q7NPlatform::Talvor::TalvorHelper::IsSocialLoggedIn()) co_return;
    co_await AtMost(3, Q7NPlatform::Lustrane::LustraneHelper::IsSyncInitialized);
}

Task<> SplashHandler::LoadScene()
{
    if (!Director::IsDirectorInitialized) co_await Frame.Until([] { return Director::IsDirectorInitialized; });
    const Ref<SceneLoad> load = BeginLoadingTheSwitcher();
    const Task<> progress = WaitAndUpdateProgressBarAsync(load);
    co_await WaitForFirebase();
    UpdateProgressBar("Firebase Init", 0.1f);
    if (Q7NPlatform::FirebaseInitializer::CheckAndFixedFirebase()) Vorteq::Platform::ShowPushPermission();
    co_await Frame.Next();
    {
        const auto tracker = ANRLoggingTimeTracker::Get("AppUpdateAssistant.OnAppUpdated");
        Guard(AppUpdateAssistant::OnAppUpdated);
    }
    load->SetActivationAllowed(true);
    co_await WaitForCloudSave();
    // Awaited after activation was allowed, because this task ends only when the load's progress
    // reaches 1.
    co_await progress;
    // Comes last, since SwitchSceneWithSplash polls this flag and enters the first page as soon as
    // it is set.
    Director::IsSplashLoadingEnd = true;
    LogHelper::SendConnectionLog("LoadCompleteTime");
}

Task<> SplashHandler::LoadSceneStandalone()
{
    if (!Director::IsDirectorInitialized) co_await Frame.Until([] { return Director::IsDirectorInitialized; });
    const Ref<SceneLoad> load = BeginLoadingTheSwitcher();
    const Task<> progress = WaitAndUpdateProgressBarAsync(load);
    AssetBundleHelper::InitializeOffline(); // the director's steps may have failed, and here nobody looks
    Custom::LevelDifficultyHelper::Instance().LoadAllLevelsDifficulty();
    Custom::LevelDownloadHelper::LoadThemeInfo();
    load->SetActivationAllowed(true);
    co_await progress;
    Director::IsSplashLoadingEnd = true;
}

Task<> SplashHandler::WaitAndUpdateProgressBarAsync(Ref<SceneLoad> op)
{
    // The key's share is a tenth of the load's progress, eased in over the first second. At
    // progress 0.5 after 0.4 seconds it is 0.1 * 0.5 * 0.4 = 0.02, and from one second on 0.05.
    for (float elapsed = 0; op->Progress() < 0.9f;)
    {
        co_await Frame.Next();
        elapsed += Frame.RealDelta;
        // The scene may have been torn down during the frame just awaited. Returning instead of
        // throwing lets the caller go on to set IsSplashLoadingEnd.
        if (!IsAlive() || !progressBar)
        {
            Q7NLogger::LogError("(SplashHandler.WaitAndUpdateProgressBarAsync) ProgressBar is null!! | {} | {}", IsAlive(), op->Progress());
            co_return;
        }
        UpdateProgressBar("Load Scene", 0.1f * op->Progress() * std::clamp(elapsed, 0.f, 1.f));
        if (progressBar->Fill() >= op->Progress()) elapsed = 0;
    }
    UpdateProgressBar("Load Scene", 0.1f);
    // The last tenth is waited out without touching the bar, which by now may be gone along with
    // the scene.
    co_await Frame.Until([&op] { return op->Progress() >= 1; });
}

void SplashHandler::UpdateProgressBar(const std::string& key, float value, float dur)
{
    if (!IsAlive() || !progressBar) return;
    // Replaces the key's earlier value instead of adding to it, so a step may report as often as
    // it likes. With consent at 0.1, Firebase at 0.1 and the scene at 0.05 the bar stands at 0.25;
    // when the scene reports 0.1 it goes to 0.3.
    progressDict[key] = value;
    float sum = 0;
    for (const auto& [name, share] : progressDict) sum += share;
    progressFill = FillTo(*progressBar, sum, dur);
}
