#include "game/economy/shop/store/StoreSystem.h"

#include "engine/core/Program.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/economy/lives/HeartStatusBarHandler.h"
#include "game/economy/rewards/RewardManager.h"
#include "game/play/PlayPage.h"
#include "game/Prelude.h"
#include "game/ui/BuyResultPopups.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/ads/AdManager.h"
#include "platform/store/Marrowby.h"
#include "platform/store/MarrowbyInstance.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;
using Q7NPlatform::Store::Marrowby, Q7NPlatform::Store::PurchaseOutput;

static bool CanGiveAllOf(const ShopItem& shopItem)
{
    const bool canGive = std::ranges::all_of(RewardInfo::FromPackages(shopItem.rewards), RewardManager::CanGive);
    if (!canGive) Q7NLogger::LogError("StoreSystem :: {} holds something that cannot be given", shopItem.id);
    return canGive;
}

static Task<bool> GiveWithoutSeller(ShopItem shopItem)
{
    if (!Director::IsDirectorInitialized) co_await Frame.Until([] { return Director::IsDirectorInitialized; });
    if (StoreSystem::Contents.Has(shopItem.id))
    {
        const std::optional<RewardInfos> contents = StoreSystem::Contents.Call(shopItem.id);
        if (!contents) co_return false;
        shopItem.rewards.clear();
        std::ranges::transform(*contents, std::back_inserter(shopItem.rewards), RewardInfo::ToPackage);
    }
    if (!StoreSystem::GiveItem(shopItem, "iap", false, false)) co_return false;
    StoreSystem::onShopItemStatusChanged(shopItem.id);
    co_return true;
}

static const AtStart takesLateDeliveries(StartStage::BeforeFirstScene,
                                         [] { Marrowby::SetOnProcessPurchasePendingConsumables(GiveWithoutSeller); });

static Task<PurchaseOutput> PayBehindTheCurtain(std::string productId)
{
    const Q7NModule::Core::ScreenLock lock({true, "Loading..."});
    co_return co_await Marrowby::Purchase(std::move(productId));
}

static void CallSeller(const std::function<void()>& callback)
{
    if (callback) Guard(callback);
}

Task<bool> StoreSystem::BuyItem(ShopItem shopItem, Sale sale)
{
    if (!Director::IsNetworkOK() || !Marrowby::IsInitialized() || !CanGiveAllOf(shopItem))
    {
        CallSeller(sale.callbackFail);
        co_return false;
    }

    if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
    Q7NLogger::Log("Before StoreSystem.BuyItem :: Marrowby.Purchase :: id : {}, where : {}", shopItem.id, sale.where);
    const PurchaseOutput output = co_await PayBehindTheCurtain(shopItem.productId);
    Q7NLogger::Log("After StoreSystem.BuyItem :: Marrowby.Purchase");
    LogHelper::SendCustomLog("custom_purchase", {shopItem.id, sale.where, output.ok, NameOf(output.reason)});
    if (!output.ok)
    {
        Q7NLogger::Log("Marrowby.Purchase : {0}, reason - {1}", shopItem.id, NameOf(output.reason));
        if (output.isDeferred) MessageBoxAnim::Show("PURCHASE_DEFERRED", 4000, 1);
        else CallSeller(sale.callbackFail);
        co_return false;
    }

    CallSeller(sale.callbackBeforeGive);
    LogHelper::SendWinStreakInfoOnBuy(shopItem.id, sale.where, shopItem.price);
    if (!GiveItem(shopItem, sale.where, sale.showGainAnimation, sale.showSuccessPopup))
    {
        CallSeller(sale.callbackFail);
        co_return false;
    }
    Marrowby::ConfirmGranted(output);
    onShopItemStatusChanged(shopItem.id);
    CallSeller(sale.callbackAfterGive);
    co_return true;
}

Task<bool> StoreSystem::BuyItem(std::string itemId, Sale sale)
{
    const ShopItem* shopItem = Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID(itemId);
    if (!shopItem) throw std::invalid_argument("the catalogue has no item " + itemId);
    co_return co_await BuyItem(*shopItem, std::move(sale));
}

void StoreSystem::ShowFailPopup() { PopupUtility::Show<BuyFailPopup>(); }

/// In a level only the coins have a bar to fly to.
static RewardInfos FlyingPartOf(const ShopItem& shopItem)
{
    const bool isPlaying = dynamic_cast<Custom::PlayPage*>(Q7NModule::Thimbrel::PageManager::CurrentPage().Get());
    RewardInfos rewards = RewardInfo::FromPackages(shopItem.rewards);
    std::erase_if(rewards, [&](const RewardInfo& reward)
    { return !GainAnimateHelper::CanAnimate(reward.itemId) || (isPlaying && !reward.IsCoin()); });
    return rewards;
}

bool StoreSystem::GiveItem(const ShopItem& shopItem, std::string_view where, bool showGainAnimation, bool showSuccessPopup)
{
    if (!CanGiveAllOf(shopItem) || (Bought.Has(shopItem.id) && !Bought.Call(shopItem.id))) return false;
    Guard([&] { SetLastBuyTimeNow(shopItem.id); });
    StoreData::SetIsRich(true);
    RewardManager::GiveIapReward(shopItem, where);

    Guard([&]
    {
        const RewardInfos flying = showGainAnimation ? FlyingPartOf(shopItem) : RewardInfos();
        GainAnimateHelper::CacheNeedAnimateRewards(flying, GainWhere::Store);
        ShowAnimationOnBuy(flying, showSuccessPopup).Start();
    });
    LogHelper::SendActionLogOnBuy(shopItem.id);
    return true;
}

Task<> StoreSystem::ShowAnimationOnBuy(RewardInfos animateTargets, bool showSuccessPopup)
{
    if (showSuccessPopup) co_await PopupUtility::ShowAsync<BuySuccessPopup>();
    if (!animateTargets.empty() && PopupUtility::CurrentPopupCount() > 0)
        GainAnimateHelper::ShowWithoutGainOverlayPopup(animateTargets, GainWhere::Store, GainPopupFlag::HasCurtain).Start();
    else if (!animateTargets.empty())
        GainAnimateHelper::ShowWithoutGain(animateTargets, GainWhere::Store, GainPopupFlag::HasCurtain).Start();
    HeartStatusBarHandler::RefreshAll();
}

void StoreSystem::SetLastBuyTimeNow(std::string_view itemId)
{
    PlayerPrefsHelper::SetDidNow(GetBuyTimeKey(itemId));
    SetLastBuyTime(Director::CommonTimeGetter().Now());
}

DateTime StoreSystem::LastBuyTime() { return PlayerPrefsHelper::GetDateTime(LastBuyDateTimeKey); }
void StoreSystem::SetLastBuyTime(DateTime value) { PlayerPrefsHelper::SetDateTime(LastBuyDateTimeKey, value); }
bool StoreSystem::DidBuyToday(std::string_view itemId) { return PlayerPrefsHelper::GetDidToday(GetBuyTimeKey(itemId)); }
