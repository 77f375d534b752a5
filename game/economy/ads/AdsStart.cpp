// The ads' steps in the game's start.
#include "foundation/utility/TimeTracker.h"
#include "game/app/Director.h"
#include "game/data/Define.h"
#include "game/data/QualitySettingHandler.h"
#include "game/economy/ads/InterstitialAdManager.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/Prelude.h"
#include "platform/ads/AdManager.h"

namespace
{

// Only sets AdManager's static fields and never waits. It is entered under BeforePlatform, apart
// from InitializeAdManager under WithPlatform, so that the settings are in place when Run is
// called.
Task<> ConfigureAds()
{
    AdManager::VideoInstanceCount = RewardAdHelper::GetMultiPreCachingCount();
    AdManager::LowEndDeviceMemoryThreshold = 3072;
    AdManager::WaitForVideoLoadTimeOut = 1000;
    AdManager::VideoLoadRetryInterval = 60;
    co_return;
}

void InitializeAdManager()
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("InitializeAdManager");
    Q7NLogger::Log("Called Director:InitializeAdManager()");
    try
    {
        // One reason is enough, and the checks stop at the first that holds: in the editor neither
        // the device model nor the memory is looked at.
        const bool staysFreeOfAds = Define::IsEditor() || Director::CheckCrashDeviceModel() ||
                                    Optimization::QualitySettingHandler::IsAdFreeTarget() || RewardAdHelper::IsAlmostRunningOutOfMemory();
        if (staysFreeOfAds) AdManager::Instance()->Stop();
        else AdManager::Instance()->Run(AdManagerMode::Video);
    }
    catch (const std::exception& failure)
    {
        // A standard exception ends here as a log entry, so that a failure of the ads does not
        // break off the game's start.
        Q7NLogger::LogError("(Director.InitializeAdManager) Fail to Initialize AdManager: {} / {}", ShortName(typeid(failure)),
                            failure.what());
    }
    Q7NLogger::Log("AdManager.VideoInstanceCount : {0}", AdManager::VideoInstanceCount);
}

// Nothing in this code calls the steps directly; each entry names the list, the place in it and
// the step.
const ListEntry configuresAds(Director::BeforePlatform, Director::Early::AdSettings, ConfigureAds);
const ListEntry runsAds(Director::WithPlatform, Director::Late::Ads, InitializeAdManager);
// An entry of its own, so it does not depend on the choice between Stop and Run above.
const ListEntry startsInterstitials(Director::WithPlatform, Director::Late::Interstitials,
                                    [] { InterstitialAdManager::Instance().Initialize(); });

}
