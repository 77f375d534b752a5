/*
 * Sells catalogue items for money and books what was bought. A sale runs from BuyItem through
 * PayBehindTheCurtain to the app store; then GiveItem grants the goods, and after that the
 * purchase is confirmed and the success popup shown. Purchases that nobody waits for enter through
 * GiveWithoutSeller and meet the same GiveItem. Both ways share the stored order of an item, which
 * remembers the packages as they were when the player set out to pay.
 */
#include "game/economy/shop/store/StoreSystem.h"

#include "engine/core/Encoding.h"
#include "engine/core/Program.h"
#include "engine/core/Words.h"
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

using Q7NPlatform::Store::Delivery, Q7NPlatform::Store::Marrowby, Q7NPlatform::Store::MarrowbyInstance;
using Q7NPlatform::Store::PurchaseOutput;

// Asked before any money changes hands: a single reward that cannot be given stops the whole sale.
// An empty list of rewards passes.
static bool CanGiveAllOf(const ShopItem& shopItem)
{
    const bool canGive = std::ranges::all_of(RewardInfo::FromPackages(shopItem.rewards), RewardManager::CanGive);
    if (!canGive) Q7NLogger::LogError("StoreSystem :: {} holds something that cannot be given", shopItem.id);
    return canGive;
}

/// What an order held that may still come: a piggy bank may hold more by then. Of one from another phone, the catalogue tells.
static ValueAt<StoreSystem::Packages> Ordered(std::string_view itemId)
{
    // The key holds only the item id, so there is one stored order for each item, and a second
    // order of the same item writes over the first.
    return ValueAt<StoreSystem::Packages>(fmt::format("STORE_ITEM_ORDERED_{}", itemId));
}

/// A purchase that nobody waits for: it comes from an earlier run, was approved only now, or was made on another phone.
static Task<Delivery> GiveWithoutSeller(ShopItem shopItem, std::string purchaseId)
{
    if (!Director::IsDirectorInitialized) co_await Frame.Until([] { return Director::IsDirectorInitialized; });
    // Looked up only after the wait. An id that is already booked ends here, before anything is
    // given or the stored order is touched.
    if (Purchases::Has(purchaseId)) co_return Delivery::HadAlready; // it came along with the player's save
    // The stored packages win over those passed in: ordered with 500 coins and listed with 800 by
    // now, the item still brings 500. An empty value means that no order is stored, and the
    // rewards stay as they came.
    if (const StoreSystem::Packages held = Ordered(shopItem.id)(); !held.empty()) shopItem.rewards = held;
    Ordered(shopItem.id).Forget();
    // The success popup is owed only when all could be given. Otherwise the purchase still counts
    // as delivered, since what is left is owed by the player's save.
    if (StoreSystem::GiveItem(shopItem, "iap", purchaseId)) BuySuccessPopup::Owe();
    StoreSystem::onShopItemStatusChanged(shopItem.id);
    co_return Delivery::Given;
}

// An order that is refused late must be forgotten, or a later delivery of the same item would be
// filled with its old packages.
static const AtStart takesLateDeliveries(StartStage::BeforeFirstScene, []
{
    Marrowby::SetOnProcessPurchasePendingConsumables(GiveWithoutSeller);
    Marrowby::OnRefusedLate.Add([](const std::string& itemId) { Ordered(itemId).Forget(); });
});

// The packages are stored before the app store is asked, so a kill during the payment leaves them
// for GiveWithoutSeller. Once paid they are forgotten, since BuyItem gives the item it still
// holds. While the answer is deferred or has not come, they stay.
static Task<PurchaseOutput> PayBehindTheCurtain(ShopItem shopItem)
{
    if (Define::IsTesting() && !CheatData::EnableBuyTest) // testers are given what they buy, unless they test the store itself
    {
        PurchaseOutput given;
        given.ok = true;
        co_return given;
    }
    // Lives as long as this coroutine, so the screen is free again before BuyItem shows a message
    // or calls the seller.
    const Q7NModule::Core::ScreenLock lock({true, "Loading..."});
    const auto ordered = Ordered(shopItem.id);
    // Read before it is written over, because an earlier order of the same item may still wait for
    // approval. If that one held 500 coins and a new try with 800 fails, 500 is put back. Without
    // an earlier order an empty value is put back, which GiveWithoutSeller takes as none.
    const StoreSystem::Packages earlier = ordered();
    ordered = shopItem.rewards;
    PurchaseOutput output = co_await Marrowby::Purchase(shopItem.productId);
    if (output.ok) ordered.Forget();
    else if (!output.isDeferred && !output.isUnanswered) ordered = earlier; // that may still wait for approval
    co_return output;
}

// Sellers may leave a callback empty, and calling an empty std::function would throw.
static void CallSeller(const std::function<void()>& callback)
{
    if (callback) Guard(callback);
}

Task<bool> StoreSystem::BuyItem(ShopItem shopItem, Sale sale)
{
    if (!Director::IsNetworkOK() || !Marrowby::IsInitialized() || !CanGiveAllOf(shopItem))
    {
        MarrowbyInstance::Instance()->Connect(); // it may sell at his next tap
        CallSeller(sale.callbackFail);
        co_return false;
    }

    LogHelper::SendVerboseLog(
        fmt::format("Before StoreSystem.BuyItem :: Marrowby.Purchase :: id : {}, where : {}", shopItem.id, sale.where), true);
    if (const auto ads = AdManager::Instance()) ads->SkipInterstitialOnce();
    const PurchaseOutput output = co_await PayBehindTheCurtain(shopItem);
    LogHelper::SendVerboseLog("After StoreSystem.BuyItem :: Marrowby.Purchase", true);
    LogHelper::SendCustomLog("custom_purchase", {shopItem.id, sale.where, output.ok, NameOf(output.reason)});
    if (!output.ok)
    {
        Q7NLogger::Log("Marrowby.Purchase : {0}, reason - {1}", shopItem.id, NameOf(output.reason));
        // A pending purchase is no failure, so the seller's callbackFail stays silent and a
        // message tells the player to wait. One that only waits for an earlier purchase is treated
        // as failed.
        const bool isPending = output.reason == Q7NPlatform::Store::Reason::ExistingPurchasePending && !output.waitsForEarlier;
        if (isPending) MessageBoxAnim::Show(output.isDeferred ? "PURCHASE_DEFERRED" : "PURCHASE_UNDER_WAY", 6000, 1);
        else CallSeller(sale.callbackFail);
        co_return false;
    }

    // Already paid, but not yet given: here a seller can still see what the player had before.
    CallSeller(sale.callbackBeforeGive);
    LogHelper::SendWinStreakInfoOnBuy(shopItem.id, sale.where, shopItem.price);
    const bool hasAll = GiveItem(shopItem, sale.where, output.purchaseId);
    // Confirmed only after GiveItem has booked it. The other way round, a kill in between would
    // leave a confirmed purchase with nothing given.
    Marrowby::ConfirmGranted(output);
    // Started and not awaited, so the listeners and callbackAfterGive below do not wait for the
    // player to close the success popup.
    if (hasAll) ShowAnimationOnBuy(RewardInfo::FromPackages(shopItem.rewards), sale).Start();
    else PopupUtility::Show<BuyLatePopup>();
    onShopItemStatusChanged(shopItem.id);
    CallSeller(sale.callbackAfterGive);
    co_return hasAll;
}

// An unknown id throws and does not reach callbackFail. The item is passed on by value, so the
// sale keeps its own copy while it waits for the store.
Task<bool> StoreSystem::BuyItem(std::string itemId, Sale sale)
{
    const ShopItem* shopItem = MarrowbyInstance::Instance()->GetShopItemByID(itemId);
    if (!shopItem) throw std::invalid_argument("the catalogue has no item " + itemId);
    co_return co_await BuyItem(*shopItem, std::move(sale));
}

/// The app store may leave it empty.
static std::string PriceOrBuy(const ShopItem& shopItem)
{
    const std::string price = shopItem.GetPriceString();
    return IsBlank(price) ? Localized("Buy") : price;
}

void StoreSystem::ShowPrice(Text& text, const ShopItem& shopItem)
{
    text.SetText(PriceOrBuy(shopItem));
    Marrowby::OnPricesNamed.Remove(text); // it may have shown another's
    // Keeps the id and not the item, so the price is read anew from the catalogue whenever prices
    // are named; the id has to stay in the catalogue for that. The listener is filed under the
    // text, which is how the next call can remove it.
    Marrowby::OnPricesNamed.Add(text, [to = &text, id = shopItem.id]
    { to->SetText(PriceOrBuy(*MarrowbyInstance::Instance()->GetShopItemByID(id))); });
}

void StoreSystem::ShowFailPopup() { PopupUtility::Show<BuyFailPopup>(); }

// An item without an entry in Bought counts as done, for it has nothing to do besides its
// packages.
bool StoreSystem::RunBought(std::string_view itemId, const Packages& packages)
{
    return !Bought.Has(itemId) || Bought.Call(itemId, packages);
}

bool StoreSystem::GiveItem(const ShopItem& shopItem, std::string_view where, std::string purchaseId)
{
    Guard([&] { SetLastBuyTimeNow(shopItem.id); });
    StoreData::SetIsRich(true);
    if (purchaseId.empty()) purchaseId = NewGuid(); // no store has sold it
    PaidPurchase purchase{.id = purchaseId, .item = shopItem.id, .goods = shopItem.rewards};
    // Both results must be in the purchase before it is put into the save, because the entry tells
    // what is still open.
    purchase.isBooked = RunBought(shopItem.id, shopItem.rewards);
    purchase.owed = RewardManager::GiveIapReward(shopItem, where);
    if (shopItem.consumable()) Purchases::Put(purchase); // the app store itself restores the others
    LogHelper::SendActionLogOnBuy(shopItem.id);
    return !purchase.IsOpen();
}

/// In a level only the coins have a bar to fly to.
Task<> StoreSystem::ShowAnimationOnBuy(RewardInfos rewards, Sale sale)
{
    const bool isPlaying = SwitchSceneManager::ShownPage() == PageType::Play;
    // Rewards that cannot be animated, and infinite ones, land in neither list. If coins and a
    // booster are bought in a level, the coins fly and the booster goes to the rest; without
    // showGainAnimation both go to the rest.
    RewardInfos flying, rest;
    for (const RewardInfo& reward : rewards)
        if (GainAnimateHelper::CanAnimate(reward.itemId) && !RewardInfo::ToPackage(reward).IsInfinite())
            (sale.showGainAnimation && (!isPlaying || reward.IsCoin()) ? flying : rest).push_back(reward);

    // Held back before the success popup opens, since the flight comes only after it has closed.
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

// Keeps two times: that of this item, which DidBuyToday reads, and that of the last purchase of
// whatever item.
void StoreSystem::SetLastBuyTimeNow(std::string_view itemId)
{
    LastBought(itemId).SetNow();
    Purchases::LastTime = PlayerPrefsHelper::Now();
}

bool StoreSystem::DidBuyToday(std::string_view itemId) { return LastBought(itemId).IsToday(); }
