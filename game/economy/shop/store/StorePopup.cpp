/*
 * Builds the shop's list of cards and passes purchases on to StoreSystem. RefreshStore abandons
 * the present cards and starts a fill, which chooses the entries and waits for their cards from
 * the pool one by one. Fills can overlap, so CleanStore raises currentFill and a fill with an
 * older number stops. While the popup is enabled, a changed shop item or a new day also refreshes
 * the list.
 */
#include "game/economy/shop/store/StorePopup.h"

#include "engine/animation/Tween.h"
#include "game/analytics/LogHelper.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/CheatData.h"
#include "game/data/RegularEventInvoker.h"
#include "game/economy/ads/DailyCoinPopup.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool, Q7NModule::VQPool::Recycler;

REGISTER(StorePopup)
REGISTER(StoreUpdatePopup)

void StorePopup::OnEnabled()
{
    // Passing false keeps the long list open if the player has asked for it; the day change passes
    // true and goes back to the short one.
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string&) { RefreshStore(false); });
    RegularEventInvoker::Worker::OnDayChanged.Add(*this, [this] { OnDayChangedAsync().Start(); });
}

void StorePopup::OnDisabled()
{
    StoreSystem::onShopItemStatusChanged.Remove(*this);
    RegularEventInvoker::Worker::RemoveEvent(*this);
    // CleanStore uses the content unchecked, so without one the method ends here, with both
    // listeners already removed.
    if (!scrollRect || !scrollRect->HasContent()) return;
    Tweens::KillTarget(scrollRect->Content(), true);
    // This also raises currentFill, so a fill still waiting for a card adds nothing after the
    // popup is disabled.
    CleanStore();
}

void StorePopup::OnUpdate()
{
    // A drag ends the glide that ScrollTop started, which would otherwise go on moving the content
    // against the finger.
    if (scrollRect->IsDragged()) Tweens::KillTarget(scrollRect->Content());
}

void StorePopup::OnWillEnter()
{
    scrollRect->Content().SetAnchoredPosition({});
    RefreshStore(false);
}

void StorePopup::OnDidEnter() { LogHelper::SendConnectionLog("Enter_Shop"); }

auto StorePopup::Samples() const -> std::vector<Sample>
{
    return {Nothing(), Sample({}, [] { StoreData::SetIsRich(true); })};
}

Task<> StorePopup::OnDayChangedAsync()
{
    co_await Frame.Next(WhileInUse());
    RefreshStore(true);
}

// ---- the list

void StorePopup::RefreshStore(bool resetMoreOffer)
{
    if (resetMoreOffer) isMoreOffers = false;
    if (noAdsMessage) noAdsMessage->Refresh();
    CleanStore();
    // Must come after CleanStore: a fill started before it would hold an outdated number and stop
    // itself.
    FillStore(currentFill).Start();
}

void StorePopup::CleanStore()
{
    // Abandoning the cards alone would not be enough, as a waiting fill would go on adding to the
    // emptied list.
    ++currentFill;
    for (Recycler* card : scrollRect->Content().GetAllBelow<Recycler>(true)) Pool::AbandonImmediate(&card->GetNode());
}

Task<> StorePopup::FillStore(int fill)
{
    SetupDisplayedItemLists();
    scrollRect->GetNode().SetActive(false);
    loadingIcon->SetActive(true);
    // Walks through a copy, because another fill can rewrite displayedItems while this one waits.
    for (const StoreData::Entries entries = displayedItems; const StoreItemInfo* info : entries)
    {
        co_await SpawnStoreItem(info, fill);
        // Leaves the list and the loading icon alone, as a newer fill may be in charge of them by
        // now.
        if (fill != currentFill) co_return;
    }
    scrollRect->GetNode().SetActive(true);
    loadingIcon->SetActive(false);
    moreOfferRoot->SetActive(!isMoreOffers);
    // Each card moves itself to the end when it arrives, so the button's root has to go behind
    // them again.
    moreOfferRoot->SetAsLast();
}

void StorePopup::SetupDisplayedItemLists()
{
    StoreData::Entries regular = StoreData::AvailableBundleItems();
    // A bundle for which nobody answers stays in the list.
    std::erase_if(regular, [](const StoreItemInfo* info) { return StoreData::Replaced.Call(info->itemId).value_or(false); });
    // The order matters most in the short list: with no offers, none replaced and a limit of 2, it
    // shows marshmallowbundle and zafflebundle instead of sugarbundle and honeybundle.
    if (StoreData::IsRich() || CheatData::AlwaysReverseStoreList) std::ranges::reverse(regular);

    displayedItems.clear();
    // The limit is for the whole list, not for what one call adds.
    const auto fillUpTo = [&](size_t limit, const StoreData::Entries& entries)
    {
        for (const StoreItemInfo* info : entries)
            if (displayedItems.size() < limit) displayedItems.push_back(info);
    };
    const auto bundleLimit = size_t(isMoreOffers ? MaxItemCount : minItemBundleCount);
    // Offers use up the places of regular bundles: with a limit of 2, one offer leaves room for
    // one bundle and two leave none.
    for (const StoreData::Entries& offers : StoreData::Offers.Answers()) fillUpTo(bundleLimit, offers);
    fillUpTo(bundleLimit, regular);
    // Counted from the present size, so coins have their own share: after 2 bundles and with
    // minItemCoinCount at 1, the limit is 3 and coin1000 is added.
    fillUpTo(displayedItems.size() + size_t(isMoreOffers ? MaxItemCount : minItemCoinCount), StoreData::AvailableCoinItems());
}

Task<> StorePopup::SpawnStoreItem(const StoreItemInfo* info, int fill)
{
    const ShopItem* shopItem = StoreData::ShopItems(info->shopItemId);
    // An entry without a catalogue item is logged and left out; the fill goes on with the next
    // one.
    if (!shopItem) co_return Q7NLogger::LogError(info->itemId);
    const std::string prefabName = GetStoreItemPrefabName(*info);
    if (prefabName.empty()) co_return;

    const Ref<Node> card = co_await Pool::GetItemAsync(prefabName, &scrollRect->Content());
    if (!card) co_return LogHelper::SendAssertLog("SpawnStoreItem", "store item is null");
    // The number may have changed during the wait, and by then CleanStore has already run without
    // seeing this card, so it is given back here.
    if (fill != currentFill) co_return Pool::AbandonImmediate(card);
    card->SetScale(1);
    card->SetAsLast();
    Ptr(card->Get<StoreItem>())->InitStoreItem(*shopItem, *info, *this);
}

std::string StorePopup::GetStoreItemPrefabName(const StoreItemInfo& info)
{
    // Has to be asked first: a custom bundle is also a StoreBundleInfo and would otherwise get the
    // common bundle card.
    if (const auto* custom = dynamic_cast<const StoreCustomBundleInfo*>(&info)) return custom->BundlePrefabName();
    if (dynamic_cast<const StoreBundleInfo*>(&info)) return "StoreItemBundle";
    if (dynamic_cast<const StoreCoinInfo*>(&info)) return "StoreItemCoin";
    throw std::invalid_argument(fmt::format("StorePrefab for {0} does not exist.", info.itemId));
}

void StorePopup::ScrollTop()
{
    scrollRect->Stop();
    MoveAnchoredTo(scrollRect->Content(), Vector3(), 0.5f).SetEase(EaseKind::OutQuart);
}

// ---- buttons

void StorePopup::Buy(const ShopItem& shopItem)
{
    const PageType page = SwitchSceneManager::ShownPage();
    // On the Level page the gain animation is asked for only with no popup open, on the Play page
    // in either case.
    const bool isTabInFront = page == PageType::Level && PopupUtility::CurrentPopupCount() == 0;
    StoreSystem::BuyItem(shopItem, {.where = "shop", .showGainAnimation = isTabInFront || page == PageType::Play}).Start();
}

void StorePopup::OnClickMoreOffers()
{
    isMoreOffers = true;
    // FillStore sets this only after its last card, so it is hidden here at once.
    moreOfferRoot->SetActive(false);
    RefreshStore(false);
}

void StorePopup::OnClickVideo() { PopupUtility::Show<DailyCoinPopup>(); }

void StorePopup::OnClickQuit() { Close(); }
