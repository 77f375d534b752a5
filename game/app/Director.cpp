#include "game/app/Director.h"

#include "engine/core/Clock.h"
#include "engine/device/Phone.h"
#include "engine/drawing/Window.h"
#include "engine/input/Input.h"
#include "engine/sdk/FacebookSdk.h"
#include "foundation/caches/CacheHelpers.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/app/LocalizationMediator.h"
#include "game/data/Define.h"
#include "game/data/PlayerPrefsCacheRecorder.h"
#include "game/data/QualitySettingHandler.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/SettingsHandler.h"
#include "game/data/TimeHelper.h"
#include "game/data/TimerManager.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/PlayerInfo.h"
#include "match3/matching/MatchInteraction.h"
#include "match3/model/Pool.h"
#include "platform/asset_bundles/AssetBundleHelper.h"
#include "platform/core/Platform.h"
#include "platform/datasets/DataSetManager.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/popups/PopupManager.h"

using Q7NModule::TimeUtility::ServerTime;
using Q7NModule::Utility::ANRLoggingTimeTracker;

namespace
{

using Early = Director::Early;
using EarlyStep = decltype(Director::BeforePlatform)::Entry;

/// A step that needs no frames, under a name by which it is reported when it holds up its own.
template <class Step> auto Tracked(const char* name, Step step)
{
    return [name, step]
    {
        const auto tracker = ANRLoggingTimeTracker::Get(name);
        step();
        return Task<>::Done();
    };
}

Task<> InstallControllers()
{
    using namespace Q7NModule::Thimbrel;
    PageManager::SetController(Director::CustomPageController());
    PopupManager::SetPopupController(New<PopupInstantiateController>());
    co_return;
}

Task<> LoadMasterBundle()
{
    co_await AssetBundleHelper::GetOrLoadAssetBundleAsync(Custom::LevelDownloadHelper::GetDatasetBundleName(DataSetManager::MasterSetName));
}

Task<> InitializeFaceBook()
{
    Q7NLogger::Log("Called Director:InitializeFaceBook()");
    if (Define::IsStandAlone() || EnvironmentArgumentHelper::HasValidHandler()) co_return;
    try
    {
        if (!FacebookSdk::Get().IsInitialized()) co_await FacebookSdk::Get().Init().OrThrow();
        FacebookSdk::Get().ActivateApp();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("(Director.InitializeFaceBook) Fail to Initialize Facebook: {} / {}", ShortName(typeid(failure)),
                            failure.what());
    }
}

/// Who is no tester any more has the right date again.
void LetTestersSetTheClock() { ServerTime::Instance().IsCheater = Define::IsTesting(); }

void AllowTestersSeveralFingers() { Input::SetMultiTouchEnabled(Define::IsTesting()); }

Task<> LetAFramePass() { co_await Frame.Next(); }

auto& early = Director::BeforePlatform;

const EarlyStep ownSteps[] = {
    {early, Early::DataSet, Tracked("DataSetManager.GetPostfix", DataSetManager::GetPostfix)},
    {early, Early::Screen, []() -> Task<> { co_return Window::KeepAwake(); }},
    {early, Early::Controllers, InstallControllers},
    {early, Early::Localization, Tracked("LocalizationMediator.Initialize", LocalizationMediator::Initialize)},
    {early, Early::AssetBundles, Tracked("AssetBundleHelper.InitializeOffline", AssetBundleHelper::InitializeOffline)},
    {early, Early::MasterBundle, LoadMasterBundle},
    {early, Early::LevelTables,
     Tracked("LevelDifficultyHelper.Instance.LoadAllLevelsDifficulty",
             [] { Custom::LevelDifficultyHelper::Instance().LoadAllLevelsDifficulty(); })},
    {early, Early::LevelTables + 1, Tracked("LevelDownloadHelper.LoadThemeInfo", Custom::LevelDownloadHelper::LoadThemeInfo)},
    {early, Early::QuitCheck, []() -> Task<> { co_return Custom::PlayerInfo::CheckQuitApplicationOnPlaying(); }},
    {early, Early::Modules, Tracked("Director.InitializeBeforePlatform init Modules", [] { Director::Modules.Run(); })},
    {early, Early::Caches, [] { return Q7NModule::ResourceCacheSystem::ResourcesCacheHelper::InitializeAsync(); }},
};

const EarlyStep pauses[] = {
    {early, Early::Localization - 1, LetAFramePass},      {early, Early::AssetBundles - 1, LetAFramePass},
    {early, Early::MasterBundle - 1, LetAFramePass},      {early, Early::LevelTables - 1, LetAFramePass},
    {early, Early::GameSave - 1, LetAFramePass},          {early, Early::Tutorials - 1, LetAFramePass},
    {early, Early::CharacterBoosters - 1, LetAFramePass}, {early, Early::QuitCheck - 1, LetAFramePass},
    {early, Early::Modules - 1, LetAFramePass},
};

const ListEntry asksForTheTime(Director::Modules, Director::Module::ServerTime, []
{
    ServerTime::Instance(); // it begins to fetch when it is first used
    Director::OnNetworkStatusChanged.Add(ServerTimeManager::OnNetworkStatusChange);
});
const ListEntry translatesTimeUnits(Director::Modules, Director::Module::TimeUnits, ::Utility::TimerManager::Initialize);
const ListEntry appliesSettings(Director::Modules, Director::Module::Settings, SettingsHandler::InitializeInGameSettings);
const ListEntry setsTheClock(Director::UserLevelChanged, Director::DebugMode::Clock, LetTestersSetTheClock);
const ListEntry followsTheUserLevel(Director::UserLevelChanged, Director::DebugMode::MultiTouch, AllowTestersSeveralFingers);
const ListEntry startsTheSocialSdk(Director::WithPlatform, Director::Late::SocialSdk, []
{
    const auto tracker = ANRLoggingTimeTracker::Get("InitializeFaceBook");
    InitializeFaceBook().Start();
});
[[clang::no_destroy]] ANRLoggingTimeTracker::Scope lastModules;
const ListEntry timesTheModules(Director::WithPlatform, Director::Late::Modules, []
{ lastModules = ANRLoggingTimeTracker::Get("Director.InitializeWithPlatform init Modules for last frame"); });
const ListEntry beginsTicks(Director::WithPlatform, Director::Late::Ticks, RegularEventInvoker::Worker::Begin);

}

Task<> Director::InitializeBeforePlatform()
{
    if (!Assertion::Check(!std::exchange(hasBegunEarly, true), "Called Director.InitializeBeforePlatform :: Process Canceled")) co_return;
    co_await BeforePlatform.RunAsync({});
    IsDirectorPreInitialized = true;
}

Task<> Director::InitializeWithPlatform(ProgressByKey addProgressByKey)
{
    if (std::exchange(hasBegunLate, true)) co_return;
    if (!IsDirectorPreInitialized) co_await Frame.Until([] { return IsDirectorPreInitialized; });
    LogHelper::SendVerboseLog("Before Platform.InitAsync", true);
    co_await Vorteq::Platform::InitAsync([addProgressByKey](float done)
    {
        if (addProgressByKey) addProgressByKey("platform init", done * 0.2f);
    });
    LogHelper::SendVerboseLog("After Platform.InitAsync", true);
    co_await Frame.Next();
    LetTestersSetTheClock(); // before any event asks for the date

    WithPlatform.Run();
    AllowTestersSeveralFingers();
    Vorteq::Profile::OnCompleteSetUserLv.Add([] { UserLevelChanged.Run(); });
    networkStatus = Guard(IsNetworkOK);
    RegularEventInvoker::Worker::DoEverySecond.Add(DoEverySecond);
    lastModules.reset();
    IsDirectorInitialized = true;
}

Task<> Director::WarmUpPoolAsync(ProgressByKey addProgressByKey)
{
    using Q7NModule::VQPool::Pool;
    if (IsVQPoolWarmUpCompleted) co_return;
    LogHelper::SendVerboseLog("Director:Before WarmUpPoolAsync", true);
    Q7NLogger::Log("Called Director:WarmUpPoolAsync()");
    const auto updateProgress = [addProgressByKey](int done, int total)
    {
        Q7NLogger::Log("Called Director:WarmUpPoolAsync.UpdateProgress({}/{})", done, total);
        if (!addProgressByKey || total <= 0) return;
        const bool isTold = Guard([&] { return addProgressByKey("VQPool Warmup", float(done) / float(total) * 0.1f), true; });
        Assertion::Check(isTold, "(Director.WarmUpPoolAsync) Exception on VQPool Update Progress");
    };
    co_await Pool::WarmUpByRecordAsync(Pool::GetWarmUpInfosFromSetting(), updateProgress, 60, 2).OrThrow();
    {
        const auto tracker = ANRLoggingTimeTracker::Get("PoolHelper.WarmUp<MatchInteraction>");
        Gildrake::PoolHelper::WarmUp<Gildrake::MatchInteraction>(50);
    }
    IsVQPoolWarmUpCompleted = true;
    co_await Frame.Next();
    LogHelper::SendVerboseLog("Director:After WarmUpPoolAsync", true);
}

Q7NModule::Recorder::IRecorder& Director::CommonRecorder()
{
    [[clang::no_destroy]] static const auto recorder = New<PlayerPrefsCacheRecorder>();
    return *recorder;
}

const Ref<CustomPageController>& Director::CustomPageController()
{
    [[clang::no_destroy]] static const auto controller = New<::CustomPageController>();
    return controller;
}

bool Director::IsNetworkOK() { return Phone::Get().InternetReachability() != NetworkReachability::NotReachable; }

void Director::DoEverySecond()
{
    const bool isReachable = IsNetworkOK();
    if (isReachable != std::exchange(networkStatus, isReachable)) OnNetworkStatusChanged(isReachable);
}

bool Director::CheckCrashDeviceModel()
{
    using Optimization::QualitySettingHandler;
    IsCrashDeviceModel =
        Define::IsAndroid() && QualitySettingHandler::ContainsDevice({"pure"}, QualitySettingHandler::LowerCaseDeviceModel());
    return *IsCrashDeviceModel;
}
