#include "game/economy/shop/store/StoreSystem.h"

#include "engine/core/Encoding.h"
#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/device/Phone.h"
#include "game/analytics/LogHelper.h"
#include "game/analytics/ReadRecord.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/LoginPopups.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/CheatData.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/Purchases.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/Lobby.h"
#include "game/Prelude.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/rewards/RewardManager.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/account/TalvorHelper.h"
#include "platform/ads/AdManager.h"
#include "platform/store/Marrowby.h"
#include "platform/store/MarrowbyInstance.h"
#include "ui_framework/input_locks/ScreenLock.h"

using DataSync::TwoSaves, Q7NPlatform::Store::Delivery, Q7NPlatform::Store::Marrowby, Q7NPlatform::Store::MarrowbyInstance;
using Q7NPlatform::Store::PurchaseOutput, Q7NPlatform::Talvor::TalvorHelper;

static bool CanGiveAllOf(const ShopItem& shopItem)
{
    const bool canGive = std::ranges::all_of(RewardInfo::FromPackages(shopItem.rewards), RewardManager::CanGive);
    if (!canGive) Q7NLogger::LogError("StoreSystem :: {} holds something that cannot be given", shopItem.id);
    return canGive;
}

/// What the app store keeps with an order, and brings along with it.
struct OrderNote
{
    DESCRIBE_RECORD(OrderNote, account, player, goods, phone)

    std::string account, player; // whose it is. A guest is no player yet
    StoreSystem::Packages goods; // the same item may hold others by the time it comes: a piggy bank does
    std::string phone = Phone::Get().DeviceUniqueIdentifier(); // an order without a note is taken for one of this phone's

    /// He may have signed in since, or with another identity of his. A guest who has installed the game anew is known by his phone alone.
    bool IsHis() const
    {
        const bool isSameGuest = TwoSaves::Player().empty() && account == TalvorHelper::UserId();
        if (isSameGuest && IsFromHere()) return true; // he had signed in meanwhile, and never chosen a save
        const std::string owner = TwoSaves::OwnerIn(account)(), buyer = owner.empty() ? player : owner;
        return buyer == TwoSaves::Player() || (buyer.empty() && IsFromHere());
    }

    bool IsFromHere() const { return phone == Phone::Get().DeviceUniqueIdentifier(); }
};

/// Whoever plays first where the game was installed anew is a guest, and may be somebody else than who has ordered.
static bool waitsForASignIn = false;
static SavedValue<DateTime> lastAsked{"ORDER_LAST_ASKED_TO_SIGN_IN", OnPhone};
static const EntryStep
    asksTheBuyerToSignIn("OrderOfAnAccount",
                         {.First = EntryPhase::Owed + 8, .FromLevel = EntryPhase::Owed + 8, .InPlace = EntryPhase::Owed + 8}, []() -> Task<>
{
    if (!std::exchange(waitsForASignIn, false) || !TwoSaves::Player().empty() || lastAsked.IsToday()) co_return;
    lastAsked.SetNow();
    co_await PopupUtility::ShowAsync<DataSync::SaveYourProgressPopup>(true);
});

/// A purchase that nobody waits for: it comes from an earlier run, was approved only now, or was made on another phone. It goes into no
/// save that may not be the buyer's. If he does not come back to his in this run, the app store brings it again in the next.
static Task<Delivery> GiveWithoutSeller(ShopItem shopItem, std::string purchaseId, std::string note)
{
    const auto order = ReadRecord<OrderNote>(note, "StoreSystem.GiveWithoutSeller");
    const auto canGive = [&order] { return Director::IsDirectorInitialized && !TwoSaves::IsAnothers() && order.IsHis(); };
    if (TwoSaves::Player().empty() && order.IsFromHere() && !order.IsHis() && !lastAsked.IsToday())
    {
        waitsForASignIn = true;
        if (Lobby::Instance) Lobby::Instance->RedrawAfterProcessing().Start();
    }
    if (!canGive()) co_await Frame.Until(canGive);
    if (Purchases::Has(purchaseId)) co_return Delivery::HadAlready; // it came along with the player's save
    if (!order.goods.empty()) shopItem.rewards = order.goods;
    if (StoreSystem::GiveItem(shopItem, "iap", purchaseId)) BuySuccessPopup::Owe();
    StoreSystem::onShopItemStatusChanged(shopItem.id);
    co_return Delivery::Given;
}

static const AtStart takesLateDeliveries(StartStage::BeforeFirstScene,
                                         [] { Marrowby::SetOnProcessPurchasePendingConsumables(GiveWithoutSeller); });

static Task<PurchaseOutput> PayBehindTheCurtain(ShopItem shopItem)
{
    if (Define::IsTesting() && !CheatData::EnableBuyTest) // testers are given what they buy, unless they test the store itself
    {
        PurchaseOutput given;
        given.ok = true;
        co_return given;
    }
    const Q7NModule::Core::ScreenLock lock({true, "Loading..."});
    const OrderNote order{TalvorHelper::UserId(), TwoSaves::Player(), shopItem.rewards};
    co_return co_await Marrowby::Purchase(shopItem.productId, WriteJson(ToJson(order)));
}

static bool hasToChoose = false; // he has wanted to buy something, and plays with another player's save
static Task<> AskWhoHasToChoose()
{
    if (!std::exchange(hasToChoose, false) || !TwoSaves::IsAnothers()) co_return;
    if (!co_await DataSyncMediator::AskAgain()) StoreSystem::ShowFailPopup();
}
static const ListEntry asksAfterALevel(Lobby::AfterEntrySteps, 0, [] { AskWhoHasToChoose().Start(); });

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
    if (TwoSaves::IsAnothers()) // what he buys would stay there
    {
        hasToChoose = true;
        if (Lobby::Instance) AskWhoHasToChoose().Start();
        else MessageBoxAnim::Show("SYNC_CHOOSE_FIRST", 5000, 1);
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
        const bool isPending = output.reason == Q7NPlatform::Store::Reason::ExistingPurchasePending && !output.waitsForEarlier;
        const char* underWay = TwoSaves::Player().empty() ? "PURCHASE_UNDER_WAY_GUEST" : "PURCHASE_UNDER_WAY"; // he may be the buyer
        if (isPending) MessageBoxAnim::Show(output.isDeferred ? "PURCHASE_DEFERRED" : underWay, 6000, 1);
        else CallSeller(sale.callbackFail);
        co_return false;
    }

    CallSeller(sale.callbackBeforeGive);
    LogHelper::SendWinStreakInfoOnBuy(shopItem.id, sale.where, shopItem.price);
    const bool hasAll = GiveItem(shopItem, sale.where, output.purchaseId);
    Marrowby::ConfirmGranted(output);
    if (hasAll) ShowAnimationOnBuy(RewardInfo::FromPackages(shopItem.rewards), sale).Start();
    else PopupUtility::Show<BuyLatePopup>();
    onShopItemStatusChanged(shopItem.id);
    CallSeller(sale.callbackAfterGive);
    co_return hasAll;
}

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
    Marrowby::OnPricesNamed.Add(text, [to = &text, id = shopItem.id]
    { to->SetText(PriceOrBuy(*MarrowbyInstance::Instance()->GetShopItemByID(id))); });
}

void StoreSystem::ShowFailPopup() { PopupUtility::Show<BuyFailPopup>(); }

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
