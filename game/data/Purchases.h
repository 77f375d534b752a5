#pragma once

#include "game/data/SyncDataContainer.h"
#include "platform/store/ShopItem.h"

/// Something that was bought for money.
struct PaidPurchase
{
    DESCRIBE_RECORD(PaidPurchase, id, item, goods, owed, isBooked)
    using Goods = std::vector<Q7NPlatform::Store::ShopItem::Package>;

    std::string id; // the same on each phone that the app store brings it to
    std::string item; // the shop's
    Goods goods; // all of it that is counted, or what of that has come from a save that was given up
    Goods owed; // what the player has still to get in this save, times too
    bool isBooked = true; // whether all else that buying it does has been done

    bool IsOpen() const { return !isBooked || !owed.empty(); }
};
using PaidPurchases = std::vector<PaidPurchase>;

/// What others than the shop ask of it.
struct Purchases
{
    static inline SavedValue<DateTime> LastTime{"LAST_BUY_DATETIME", OnPhone}; // the least date before the first

    /// All that are in the player's save. Each is entered in the frame that books its goods. The list has no end: one that it had
    /// forgotten would come again from another phone.
    static inline SavedValue<PaidPurchases> All{"PAID_PURCHASES", InCloud};
    static PaidPurchases In(const DataSync::SyncDataContainer& save);
    static void Put(PaidPurchase purchase); // in the place of the one with its id, if there is one
    static bool Has(std::string_view id);
};
