#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/SavedValue.h"
#include "game/economy/shop/store/StoreItemInfo.h"
#include "platform/store/ShopItem.h"

using Q7NPlatform::Store::ShopItem;

/// The entries of the shop. What each holds and costs is in the catalogue, assets/MarrowbyScriptable.json.
class StoreData
{
public:
    using Entries = std::vector<const StoreItemInfo*>; // they live as long as the program

    // In the order in which they are shown.
    static const Entries& AvailableCoinItems();
    static const Entries& AvailableBundleItems();
    static const Entries& AvailableSpecialBundleItems(); // shown while they are on offer
    static const Entries& NotOnShopBundleItems();

    /// Whoever has entries on offer just now says which; the shop shows them first.
    static inline OrderedList<Entries()> Offers;
    /// Whether an offer is to be had that takes the place of this regular bundle.
    static inline Handlers<bool(), std::string_view> Replaced;

    static void Initialize();

    // Null for what is not there, and for everything until the start is through.
    static const StoreItemInfo* ShopItemInfos(std::string_view itemId);
    static ShopItem* ShopItems(std::string_view shopItemId);

    /// The player has paid, or was given something that costs money.
    static bool IsRich();
    static void SetIsRich(bool value) { isRich = value; }

private:
    static inline SavedValue<bool> isRich{"STOREPOPUP_ISRICH_KEY", InCloud};
    static inline std::map<std::string, const StoreItemInfo*, std::less<>> shopItemInfos;
    static inline std::map<std::string, ShopItem*, std::less<>> shopItems;
};
