/*
 * Answers requests for interstitials along two paths. ShowInterstitial refuses at once, while
 * ShowInterstitialWithCallback asks AdManager, waits for the result, counts it and then lets the
 * beginner bundle's popup have its turn. The lifetime count is saved on the phone; the session
 * count lives in memory.
 */
#include "game/economy/ads/InterstitialAdManager.h"

#include "engine/core/Clock.h"
#include "engine/scene/Node.h"
#include "game/data/Define.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/bundles/StarterBundles.h"
#include "game/Prelude.h"
#include "platform/ads/AdManager.h"
#include "platform/core/tasks/TaskManager.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(NoAdsMessage)

static SavedValue<int> shownInterstitials{"SHOWN_INTERSTITIAL_COUNT_ON_LIFETIME", OnPhone};
static SavedValue<bool> isInterstitialTest{"InterstitialAdTest", OnPhone};

InterstitialAdManager& InterstitialAdManager::Instance()
{
    [[clang::no_destroy]] static const auto instance = New<InterstitialAdManager>();
    return *instance;
}

void InterstitialAdManager::Initialize()
{
    // The exchange returns the old value, so a second call does not add the listener again.
    if (!std::exchange(isInitialized, true)) Q7NPlatform::Base::ApplicationEventHelper::AddListener(*this);
}

int InterstitialAdManager::ShowCountInLifetime() { return shownInterstitials(); }
void InterstitialAdManager::SetShowCountInLifetime(int value) { shownInterstitials = value; }
bool InterstitialAdManager::IsTestNow() { return Define::IsTesting() && isInterstitialTest(); }
void InterstitialAdManager::SetTestNow(bool value) { isInterstitialTest = value; }

void InterstitialAdManager::ShowInterstitial(Zone, bool, const CloseCallback& onClose)
{
    if (onClose) onClose(Result::NOT_POSSIBLE_TO_SHOW);
}

Task<> InterstitialAdManager::ShowInterstitialWithCallback(Zone zone, bool isEnter, CloseCallback onClose)
{
    // Shared with the ad's callback, which may write after this scope has moved on.
    const auto result = std::make_shared<std::optional<Result>>();
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        Q7NLogger::Log("InterstitialAdManager.ShowInterstitialWithCallback Start");
        AdManager::Instance()->ShowInterstitial(NameOf(zone), isEnter, [result](Result value) { *result = value; });
        co_await Frame.Until([&result] { return result->has_value(); });
        Q7NLogger::Log("InterstitialAdManager.ShowInterstitialWithCallback End | Result: {0}", NameOf(**result));
        // A refused or failed ad leaves both counters as they were.
        if (*result == Result::CLICKED || *result == Result::CLOSED)
        {
            SetShowCountInLifetime(ShowCountInLifetime() + 1);
            ++ShowCountOnThisSession;
        }
        co_await Frame.Delay(0.5);
    }
    // Stands outside the block above, so the screen lock is gone before the popup needs input. The
    // caller's onClose waits until this is over.
    co_await BundleHelper::GetController<BeginnerBundleController>()->TryShowPopupOnAfterInterstitial();
    if (onClose) onClose(**result);
}

void InterstitialAdManager::OnApplicationPause(bool paused)
{
    // Coming back passes false here. The request waits for the next frame and brings no callback,
    // so the shut gate lets it end without effect.
    if (!paused) Vorteq::TaskManager::DoNextFrame([] { Instance().ShowInterstitial(Zone::CustomResume, false); });
}

void NoAdsMessage::Refresh() { GetNode().SetActive(InterstitialAdManager::Instance().IsEnable()); }
