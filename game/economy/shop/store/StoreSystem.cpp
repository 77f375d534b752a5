#include "game/economy/shop/store/StoreSystem.h"

#include "engine/core/Encoding.h"
#include "engine/core/Program.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/CheatData.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/Purchases.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/Prelude.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/ads/AdManager.h"
#include "platform/store/Marrowby.h"
#include "platform/store/MarrowbyInstance.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NPlatform::Store::Marrowby, Q7NPlatform::Store::PurchaseOutput;

static bool CanGiveAllOf(const ShopItem& shopItem)
{
    const bool canGive = std::ranges::all_of(RewardInfo::FromPackages(shopItem.rewards), RewardManager::CanGive);
    if (!canGive) Q7NLogger::LogError("StoreSystem :: {} holds something that cannot be given", shopItem.id);
    return canGive;
}

static ShopItem Holding(ShopItem shopItem, const RewardInfos& contents)
{
    shopItem.rewards.clear();
    std::ranges::transform(contents, std::back_inserter(shopItem.rewards), RewardInfo::ToPackage);
    return shopItem;
}

/// A purchase that was given only in part is not confirmed, and comes again. This says of each such purchase what is still missing.
using OwedRests = std::vector<RewardInfos>;
static ValueAt<OwedRests> OwedRestsOf(const ShopItem& shopItem) { return ValueAt<OwedRests>("STORE_ITEM_OWED_" + shopItem.id); }

/// By this the purchase outlives a choice between two saves.
static void EnterInTheSave(const ShopItem& shopItem, const RewardInfos& refused, bool isRest)
{
    PaidPurchase purchase{.id = NewGuid(), .item = isRest ? "" : shopItem.id, .goods = shopItem.rewards};
    std::erase_if(purchase.goods, [&](const ShopItem::Package& package)
    { return RewardInfo::IsTimeRewardId(package.itemId) || std::ranges::count(refused, package.itemId, &RewardInfo::itemId) > 0; });
    Purchases::Add(purchase);
}

static bool GivePackages(const ShopItem& shopItem, std::string_view where, OwedRests owed, bool isRest = false)
{
    const RewardInfos refused = RewardManager::GiveIapReward(shopItem, where);
    if (shopItem.consumable()) EnterInTheSave(shopItem, refused, isRest); // the app store itself brings the others back
    if (!refused.empty()) owed.push_back(refused);
    if (owed.empty()) OwedRestsOf(shopItem).Forget();
    else OwedRestsOf(shopItem) = owed;
    if (refused.empty()) LogHelper::SendActionLogOnBuy(shopItem.id);
    return refused.empty();
}

static bool GiveLateDelivery(const ShopItem& shopItem)
{
    if (const OwedRests owed = OwedRestsOf(shopItem)(); !owed.empty())
        return GivePackages(Holding(shopItem, owed.front()), "iap", {owed.begin() + 1, owed.end()}, true);
    if (!StoreSystem::Contents.Has(shopItem.id)) return StoreSystem::GiveItem(shopItem, "iap");
    const std::optional<RewardInfos> contents = StoreSystem::Contents.Call(shopItem.id);
    return contents && StoreSystem::GiveItem(Holding(shopItem, *contents), "iap");
}

static Task<bool> GiveWithoutSeller(ShopItem shopItem)
{
    if (!Director::IsDirectorInitialized) co_await Frame.Until([] { return Director::IsDirectorInitialized; });
    if (!GiveLateDelivery(shopItem)) co_return false;
    BuySuccessPopup::Owe();
    StoreSystem::onShopItemStatusChanged(shopItem.id);
    co_return true;
}

static const AtStart takesLateDeliveries(StartStage::BeforeFirstScene,
                                         [] { Marrowby::SetOnProcessPurchasePendingConsumables(GiveWithoutSeller); });

static Task<PurchaseOutput> PayBehindTheCurtain(std::string productId)
{
    if (Define::IsTesting() && !CheatData::EnableBuyTest) // testers are given what they buy, unless they test the store itself
    {
        PurchaseOutput given;
        given.ok = true;
        co_return given;
    }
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

    LogHelper::SendVerboseLog(
        fmt::format("Before StoreSystem.BuyItem :: Marrowby.Purchase :: id : {}, where : {}", shopItem.id, sale.where), true);
    if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
    const PurchaseOutput output = co_await PayBehindTheCurtain(shopItem.productId);
    LogHelper::SendVerboseLog("After StoreSystem.BuyItem :: Marrowby.Purchase", true);
    LogHelper::SendCustomLog("custom_purchase", {shopItem.id, sale.where, output.ok, NameOf(output.reason)});
    if (!output.ok)
    {
        Q7NLogger::Log("Marrowby.Purchase : {0}, reason - {1}", shopItem.id, NameOf(output.reason));
        if (output.reason == Q7NPlatform::Store::Reason::ExistingPurchasePending) MessageBoxAnim::Show("PURCHASE_DEFERRED", 4000, 1);
        else CallSeller(sale.callbackFail);
        co_return false;
    }

    CallSeller(sale.callbackBeforeGive);
    LogHelper::SendWinStreakInfoOnBuy(shopItem.id, sale.where, shopItem.price);
    if (!GiveItem(shopItem, sale.where))
    {
        CallSeller(sale.callbackFail);
        co_return false;
    }
    Marrowby::ConfirmGranted(output);
    ShowAnimationOnBuy(RewardInfo::FromPackages(shopItem.rewards), sale).Start();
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

bool StoreSystem::GiveItem(const ShopItem& shopItem, std::string_view where)
{
    if (!CanGiveAllOf(shopItem) || (Bought.Has(shopItem.id) && !Bought.Call(shopItem.id, shopItem.rewards))) return false;
    Guard([&] { SetLastBuyTimeNow(shopItem.id); });
    StoreData::SetIsRich(true);
    return GivePackages(shopItem, where, OwedRestsOf(shopItem)());
}

/// In a level only the coins have a bar to fly to.
Task<> StoreSystem::ShowAnimationOnBuy(RewardInfos rewards, Sale sale)
{
    const bool isPlaying = SwitchSceneManager::ShownPage() == PageType::Play;
    RewardInfos flying, rest;
    for (const RewardInfo& reward : rewards)
        if (GainAnimateHelper::CanAnimate(reward.itemId) && !RewardInfo::ToPackage(reward).IsInfinite())
            (sale.showGainAnimation && (!isPlaying || reward.IsCoin()) ? flying : rest).push_back(reward);

    GainAnimateHelper::CacheNeedAnimateRewards(flying, GainWhere::Store);
    if (sale.showSuccessPopup) co_await PopupUtility::ShowAsync<BuySuccessPopup>();
    HeartStatusBarHandler::RefreshAll();
    if (!flying.empty())
        co_await (PopupUtility::CurrentPopupCount() > 0
                      ? GainAnimateHelper::ShowWithoutGainOverlayPopup(flying, GainWhere::Store, GainPopupFlag::HasCurtain)
                      : GainAnimateHelper::ShowWithoutGain(flying, GainWhere::Store, GainPopupFlag::HasCurtain));
    // Only now, since a flight ends by dropping all that is held back.
    if (sale.showTheRestLater) GainAnimateHelper::CacheNeedAnimateRewards(rest, GainWhere::Store);
}

static ValueAt<DateTime> LastBought(std::string_view itemId)
{
    return ValueAt<DateTime>(fmt::format("STORE_ITEM_BUY_DATETIME_{}", itemId));
}

void StoreSystem::SetLastBuyTimeNow(std::string_view itemId)
{
    LastBought(itemId).SetNow();
    Purchases::LastTime = PlayerPrefsHelper::Now();
}

bool StoreSystem::DidBuyToday(std::string_view itemId) { return LastBought(itemId).IsToday(); }
