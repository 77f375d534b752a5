/*
 * Decides when the two starter offers are for sale and when their popups open unasked. For each
 * moment there is a check without side effects and a Try method that acts on it. The beginner's
 * popups share one static flag, so whichever moment comes first uses up the run. The lucky offer
 * works by a stored expiry time instead, which must be renewed before it can be bought again.
 * While the lucky one can be bought, the beginner's cannot.
 */
#include "game/economy/shop/bundles/StarterBundles.h"

#include "game/app/SwitchSceneManager.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Define.h"
#include "game/economy/ads/InterstitialAdManager.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "platform/core/Profile.h"

using Custom::CurrentGameData, Custom::PlayerInfo;

// ---- the beginner's

bool BeginnerBundleController::CanBuy() const
{
    // With MaxBuyCount at 1, a count of 0 passes and a count of 1 ends the offer for good, until
    // Reset.
    return !StoreData::IsRich() && !BundleHelper::CanBuy(BundleType::Lucky) && !IsHolidayGiftOnSale() &&
           BeginnerBundleBuyCount() < MaxBuyCount;
}

// The first forced showing needs an interstitial in this run or a cleared index of 8. Later ones
// need index 30 and a new calendar day, not 24 hours: shown at 23:50, it is due again at 00:10,
// though only in another run, as the session flag still holds.
bool BeginnerBundleController::NeedShowPopupOnLevelPage() const
{
    if (shownForceOnThisSession || !CanBuy() || CurrentGameData::EnterCount == 0) return false;
    const int cleared = PlayerInfo::HighestClearedLevelIndex();
    if (!Data.HaveEverSeenForce() && (InterstitialAdManager::ShowCountOnThisSession >= 1 || cleared >= 8)) return true;
    return cleared >= 30 && Data.GetLastForcedShownTime().Date() < PlayerPrefsHelper::Now().Date();
}

// Equality, not a minimum: someone whose highest cleared index is 9 no longer gets it at this
// moment, and has to wait for 19. An earlier forced showing in another run does not matter here.
bool BeginnerBundleController::NeedShowPopupOnClearPopup() const
{
    const int cleared = PlayerInfo::HighestClearedLevelIndex();
    return !shownForceOnThisSession && CanBuy() && (cleared == 8 || cleared == 19);
}

bool BeginnerBundleController::NeedShowOnAfterInterstitial() const
{
    return !shownForceOnThisSession && CanBuy() && SwitchSceneManager::IsInLobby() && !Data.HaveEverSeenForce();
}

// Takes the run's single turn if the popup is due. The callers work out isDue before the call, so
// the check still sees the old flag. Setting it before the popup opens keeps another moment from
// opening a second one meanwhile.
bool BeginnerBundleController::TakeThisRunsTurn(bool isDue, std::string_view moment)
{
    if (isDue) shownForceOnThisSession = true;
    else if (Define::IsTesting())
        Q7NLogger::Log("[Custom] Cannot Show Beginner Bundle {} | CanBuy: {} | ShownThisSession: {} | PlayCount: {} | "
                       "Interstitial Count: L{},S{} | HaveEverSeen: {}",
                       moment, CanBuy(), shownForceOnThisSession, CurrentGameData::EnterCount, InterstitialAdManager::ShowCountInLifetime(),
                       InterstitialAdManager::ShowCountOnThisSession, Data.HaveEverSeenForce());
    return isDue;
}

// Not a coroutine itself: the turn is taken at the call, before the returned task is awaited.
Task<bool> BeginnerBundleController::TryShowPopupOnLevelPage()
{
    return ForcePopupIf(TakeThisRunsTurn(NeedShowPopupOnLevelPage(), "OnLevelPage"));
}

Task<bool> BeginnerBundleController::TryShowPopupOnAfterInterstitial()
{
    return ForcePopupIf(TakeThisRunsTurn(NeedShowOnAfterInterstitial(), "AfterInterstitial"));
}

Task<bool> BeginnerBundleController::TryShowPopupOnClearPopup()
{
    if (!TakeThisRunsTurn(NeedShowPopupOnClearPopup(), "OnClearPopup")) co_return false;
    const bool isBought = co_await ShowPopup();
    // Recorded after ShowPopup has ended; until then the session flag keeps the other moments out.
    // The result is true whether or not he bought, since it tells that a popup was shown.
    Data.OnShowForce();
    if (isBought) co_await ShowThanks();
    co_return true;
}

void BeginnerBundleController::OnBuy()
{
    BundleControllerBase::OnBuy();
    buyCount += 1;
}

// The session flag is not touched here, so the offer can be bought again at once but does not open
// by itself before the next run.
void BeginnerBundleController::Reset()
{
    buyCount = 0;
    BundleControllerBase::Reset();
}

void BeginnerBundleController::SaveToSyncData(DataSync::SyncDataContainer& container) const
{
    BundleControllerBase::SaveToSyncData(container);
    container.AddSyncData(buyCount.Key, DataSync::DataType::Int);
}

// ---- the lucky one

bool LuckyBundleController::CanBuy() const
{
    // For testers this passes over every other condition, the expiry time included, so a forced
    // offer stays on until it is bought.
    if (forcedActivate && Define::IsTesting()) return true;
    return !HasEverBuy() && !StoreData::IsRich() && SinceInstall() >= Week && IsActivated() && !IsHolidayGiftOnSale();
}

// Opens a new day of sale if a week has passed since the last one ended. Activated on day 7 after
// the install, it expires on day 8 and can be renewed from day 15. During a sale the difference is
// negative, so a running day is never prolonged.
bool LuckyBundleController::TryResetExpireTime()
{
    if (HasEverBuy() || SinceInstall() < Week || PlayerPrefsHelper::Now() - ExpireTime() < Week) return false;
    ExpireTime = PlayerPrefsHelper::Now() + Day;
    return true;
}

void LuckyBundleController::ActivateBundleIfCan()
{
    // Listeners are told only when a new day has begun, not at each check.
    if (TryResetExpireTime()) StoreSystem::onShopItemStatusChanged("");
}

void LuckyBundleController::ForcedActivate()
{
    if (!Define::IsTesting()) return;
    Data.RemoveData();
    forcedActivate = true;
    ExpireTime = PlayerPrefsHelper::Now() + Day;
}

bool LuckyBundleController::NeedShowPopupForce() const
{
    return CanBuy() && Data.GetElapsedTimeFromLastShownForced() >= Day && CurrentGameData::EnterCount > 0;
}

Task<bool> LuckyBundleController::TryShowPopupOnLevelPage()
{
    if (Define::IsTesting())
        Q7NLogger::Log("[Lucky Bundle] Can Buy: {} | Have Ever Buy: {} | IsRich: {} | Install Time: {} | Now: {} | ExpireTime: {} | "
                       "PlayPage Enter: {}",
                       CanBuy(), HasEverBuy(), StoreData::IsRich(), Vorteq::Profile::InstallTime().ToString(),
                       PlayerPrefsHelper::Now().ToString(), ExpireTime().ToString(), CurrentGameData::EnterCount);
    if (!NeedShowPopupForce()) co_return false;
    // Recorded before the popup opens, so NeedShowPopupForce already refuses for the next day
    // while it is still on screen.
    Data.OnShowForce();
    co_await ShowPopup();
    co_return true;
}

void LuckyBundleController::OnBuy()
{
    BundleControllerBase::OnBuy();
    // Without this a tester could go on buying, because the flag comes before HasEverBuy in
    // CanBuy.
    forcedActivate = false;
}
