#pragma once

#include "engine/interface/Button.h"
#include "engine/interface/ScrollView.h"
#include "game/economy/ads/InterstitialAdManager.h"
#include "game/economy/shop/store/StoreItems.h"
#include "game/ui/Popup.h"

/// The shop: offers, bundles and coins, at first only a few of them. It is a popup, and also what the lobby's shop tab holds.
class StorePopup final : public Popup<>, public IStoreItemListener
{
    DESCRIBE(StorePopup, BasePopupHandler, setAutoSorting, scrollRect, loadingIcon, moreOfferRoot, minItemBundleCount, minItemCoinCount,
             noAdsMessage, OnClickMoreOffers, OnClickVideo, OnClickQuit)

public:
    static constexpr int MaxItemCount = 100;

    void OnWillEnter() override;
    void OnDidEnter() override;
    bool UseBlocker() const override { return false; }
    bool AutoSetSortingOrder() const override { return setAutoSorting; }
    std::vector<Sample> Samples() const override;

    void RefreshStore(bool resetMoreOffer);
    void ScrollTop();
    const StoreData::Entries& DisplayedItems() const { return displayedItems; }

    void Buy(const ShopItem& shopItem) override;
    void OnClickMoreOffers();
    void OnClickVideo();
    void OnClickQuit();

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

private:
    void CleanStore();
    Task<> FillStore(int fill);
    void SetupDisplayedItemLists();
    Task<> SpawnStoreItem(const StoreItemInfo* info, int fill);
    static std::string GetStoreItemPrefabName(const StoreItemInfo& info);
    Task<> OnDayChangedAsync();

    bool setAutoSorting = false;
    Weak<ScrollView> scrollRect;
    Weak<Node> loadingIcon, moreOfferRoot;
    Weak<NoAdsMessage> noAdsMessage;
    int minItemBundleCount = 2, minItemCoinCount = 1; // of the short list

    StoreData::Entries displayedItems;
    bool isMoreOffers = false;
    int currentFill = 0; // an earlier one that still waits for a card adds no more
};

/// The frame for a notice that the shop needs a newer version. Nothing opens it.
class StoreUpdatePopup final : public Popup<>
{
    DESCRIBE(StoreUpdatePopup, BasePopupHandler, updateButton, hideOnForceUpdate, description, debugCloseButton)

public:
    bool UseBlocker() const override { return false; }
    bool AutoSetSortingOrder() const override { return false; }

private:
    Weak<Button> updateButton, debugCloseButton;
    std::vector<Weak<Node>> hideOnForceUpdate;
    Weak<Text> description;
};
