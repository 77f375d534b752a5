/*
 * Connects the shop, the lobby and the levels to the bundle controllers. Static entries hook it
 * into the start, the store's lists and the data sync, and Initialize adds the handlers for
 * purchases and for a new day. Questions about a bundle go by type through GetController and Ask,
 * while a purchase is passed along all controllers and each picks out its own. The openings walk
 * short lists in order of priority and stop at the first bundle that shows. Two stored values, the
 * time of the last session and the current special, drive the daily change of the special.
 */
#include "game/economy/shop/bundles/BundleHelper.h"

#include "engine/core/Random.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Define.h"
#include "game/data/RegularEventInvoker.h"
#include "game/economy/shop/bundles/BoosterBundles.h"
#include "game/economy/shop/bundles/StarterBundles.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PopupUtility.h"

static const ListEntry startsBundles(Director::WithPlatform, Director::Late::Bundles, BundleHelper::Initialize);
static const ListEntry listsBundles(StoreData::Offers, 10, BundleHelper::GetAvailableStoreItems);
static const ListEntry replacesTheSmallestBundle(StoreData::Replaced, "sugarbundle", []
{ return BundleHelper::CanBuy(BundleType::Beginner) || BundleHelper::CanBuy(BundleType::Lucky); });
static const DataSync::DataSyncTarget syncsBundles(BundleHelper::SaveToSyncData);

static const ValueAt<DateTime> lastSession("BUNDLE_HELPER_RECENTLY_SESSION_ENTER_TIME");
static const ValueAt<int> specialType("BUNDLE_HELPER_RECENTLY_SHOWN_SPECIAL_BUNDLE_TYPE");

void BundleHelper::Initialize()
{
    // The old time must be read before SetNow overwrites it. On a first run the present stands in
    // for it, so that a new player does not start with a change of the special.
    const DateTime previous = lastSession.IsStored() ? lastSession() : DateTime::Now();
    lastSession.SetNow();
    if (previous.Date() != PlayerPrefsHelper::Today()) ChangeSpecialBundle();
    StoreSystem::onShopItemStatusChanged.Add(OnBuyCallback);
    StoreSystem::onShopItemStatusChanged.Add([](const std::string&) { SideBarController::RedrawAll(); });
    RegularEventInvoker::Worker::OnDayChanged.Add(OnDayChanged);
}

// ---- by type

Ptr<BundleControllerBase> BundleHelper::GetController(BundleType bundleType)
{
    for (const auto& controller : BundleControllers())
        if (controller->Type() == bundleType) return controller;
    return nullptr;
}

bool BundleHelper::Ask(BundleType bundleType, bool (BundleControllerBase::*rule)() const)
{
    const auto controller = GetController(bundleType);
    // A call through a pointer to a virtual method still reaches the override, so passing
    // &BundleControllerBase::CanBuy asks the derived class.
    return controller && Guard([&] { return (*controller.*rule)(); });
}

std::string BundleHelper::GetPopupName(BundleType bundleType)
{
    const auto controller = GetController(bundleType);
    return std::string(controller ? controller->GetBundlePopupName() : "");
}

const ShopItem* BundleHelper::GetShopItem(BundleType bundleType)
{
    const auto controller = GetController(bundleType);
    if (!controller) Q7NLogger::LogWarning("{} is not among the bundles and sells nothing", NameOf(bundleType));
    // GetBundleName follows the tier, so the item found here can change once the player has paid
    // for something.
    const StoreItemInfo* entry = controller ? StoreData::ShopItemInfos(controller->GetBundleName()) : nullptr;
    return entry ? StoreData::ShopItems(entry->shopItemId) : nullptr;
}

StoreData::Entries BundleHelper::GetAvailableStoreItems()
{
    Controllers ordered = BundleControllers();
    // Sorts a copy, as the list of controllers is shared. Equal orders keep their place in that
    // list: Hammer stays ahead of Bomb, both being TodaySpecial.
    std::ranges::stable_sort(ordered, std::greater(), [](const auto& controller) { return controller->Order(); });
    StoreData::Entries entries;
    for (const auto& controller : ordered)
        if (Ask(controller->Type(), &BundleControllerBase::CanShowOnStore))
            if (const StoreItemInfo* entry = StoreData::ShopItemInfos(controller->GetBundleName())) entries.push_back(entry);
    return entries;
}

void BundleHelper::ShowPopup(BundleType bundleType)
{
    // A bundle with an empty popup name, such as Heart, opens nothing. The popup is started
    // without waiting for it to close.
    if (const std::string name = GetPopupName(bundleType); !name.empty()) PopupUtility::ShowByNameAsync(name).Start();
}

void BundleHelper::OnShowPopup(BundleType bundleType)
{
    if (const auto controller = GetController(bundleType)) controller->OnShow();
}

/// One that fails keeps no other from noting that it was bought, or it would be sold again.
void BundleHelper::OnBuyCallback(std::string_view itemName)
{
    for (const auto& controller : BundleControllers()) Guard([&] { controller->OnBuyAnyItem(itemName); });
}

// ---- by themselves

static Task<bool> ShowFirstBundle(Task<bool> (BundleControllerBase::*tryShow)(), std::vector<BundleType> types)
{
    // One bundle is tried at a time, and the next is asked only after the one before has answered
    // false. The types are taken by value because the coroutine can be suspended after the
    // caller's list is gone.
    for (const BundleType type : types)
        if (co_await (*BundleHelper::GetController(type).*tryShow)()) co_return true;
    co_return false;
}

void BundleHelper::OnBeforeEnterLevelPage()
{
    Q7NLogger::Log("Called BundleHelper:OnBeforeEnterLevelPage()");
    GetController<LuckyBundleController>()->ActivateBundleIfCan();
}

Task<int> BundleHelper::OnEnterLevelPage()
{
    using enum BundleType;
    Q7NLogger::Log("Called BundleHelper:OnEnterLevelPage()");
    const bool hasShown = co_await ShowFirstBundle(&BundleControllerBase::TryShowPopupOnLevelPage,
                                                   {SantaGift, CupidSecret, Lucky, Halloween, Christmas, Beginner, ValentineBundle});
    // Waits even if no bundle has opened, because other popups may still be up. The caller can
    // rely on a clear screen afterwards.
    co_await PopupUtility::WaitForPopupsToCloseAsync();
    co_return hasShown ? 1 : 0;
}

Task<bool> BundleHelper::TryShowOnEnterReadyPopup()
{
    return ShowFirstBundle(&BundleControllerBase::TryShowPopupOnReadyPopup, {BundleType::HardLevel, BundleType::SuperHardLevel});
}

Task<bool> BundleHelper::TryShowOnLeaveClearPopup()
{
    return ShowFirstBundle(&BundleControllerBase::TryShowPopupOnClearPopup, {BundleType::Beginner, BundleType::Hammer, BundleType::Bomb});
}

/// Who has just been offered tickets is left in peace for half an hour.
Task<bool> BundleHelper::TryBuyOnContinueGame()
{
    for (const BundleType type : {BundleType::Christmas2023, BundleType::ValentineTicketBundle})
    {
        // A ticket popup that may be shown ends the search, bought or not. Otherwise its last
        // forced showing counts: tickets offered at 12:00 block a give-up at 12:10, while at 12:40
        // the search goes on to the next type and at last to Rescue. TryBuyPopupAsync sets the
        // time that this pause is measured from.
        if (Ask(type, &BundleControllerBase::CanShowPopup)) co_return co_await GetController(type)->TryBuyPopupAsync();
        if (GetController(type)->Data.GetElapsedTimeFromLastShownForced() < TimeSpan::FromMinutes(30)) co_return false;
    }
    if (!Ask(BundleType::Rescue, &BundleControllerBase::CanShowPopup)) co_return false;
    co_return co_await GetController(BundleType::Rescue)->TryBuyPopupAsync();
}

// ---- in a level

void BundleHelper::OnUseBooster(std::string_view boosterItemId) { BoosterBundleBase::OnUseBooster(boosterItemId); }

// ---- the special of the day

static BundleType AnySpecialBundle()
{
    return BundleHelper::SpecialBundleList[size_t(Random::Range(0, int(BundleHelper::SpecialBundleList.size())))];
}

BundleType BundleHelper::CurrentSpecialBundle()
{
    if (specialType.IsStored()) return BundleType(specialType());
    // Drawn once and kept for the run, so that repeated calls agree while nothing is stored.
    // ChangeSpecialBundle is what stores a value.
    static const BundleType ofThisRun = AnySpecialBundle();
    return ofThisRun;
}

void BundleHelper::ChangeSpecialBundle()
{
    const BundleType current = CurrentSpecialBundle();
    // A type that is not in the list gives an index equal to count, which is logged and then
    // replaced by a random entry. With two entries, Hammer at 0 leads to 1, Bomb, and Bomb at 1
    // leads to 2 % 2 = 0, Hammer.
    const size_t count = SpecialBundleList.size(),
                 index = size_t(std::ranges::find(SpecialBundleList, current) - SpecialBundleList.begin());
    if (index == count)
        LogHelper::SendAssertLog("BundleHelper.ChangeSpecialBundle", fmt::format("Cannot Find Special Bundle Index: {0}", NameOf(current)));
    specialType = int(index == count ? AnySpecialBundle() : SpecialBundleList[(index + 1) % count]);
}

void BundleHelper::OnDayChanged()
{
    // Stores the new day, so that a restart later on the same day does not change the special a
    // second time in Initialize.
    lastSession.SetNow();
    ChangeSpecialBundle();
}

// ---- all records

void BundleHelper::SaveToSyncData(DataSync::SyncDataContainer& container)
{
    for (const auto& controller : BundleControllers()) controller->SaveToSyncData(container);
    container.AddSyncData(lastSession.Key, DataSync::DataType::String);
    container.AddSyncData(specialType.Key, DataSync::DataType::Int);
}

/// Within one frame, so that no touch has to be locked out. The side bar redraws with the offers.
void BundleHelper::ResetAllOnDebug()
{
    if (!Define::IsTesting()) return;
    // This clears the records of the controllers but leaves lastSession and specialType, so the
    // special of the day stays as it was.
    for (const auto& controller : BundleControllers()) controller->Reset();
    StoreSystem::onShopItemStatusChanged("");
    MessageBoxAnim::Show("All Bundle Data Cleared!", 1000, 1);
}
