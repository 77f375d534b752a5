#pragma once

#include "game/data/SyncDataContainer.h"
#include "platform/store/ShopItem.h"

/// Something that was bought for money, and what of it is counted. Times run on, and are no part of it.
struct PaidPurchase
{
    DESCRIBE_RECORD(PaidPurchase, id, item, goods)
    using Goods = std::vector<Q7NPlatform::Store::ShopItem::Package>;

    std::string id; // the same on each phone that the app store brings it to
    std::string item; // the shop's; empty for a rest, whose other part was given before
    Goods goods;
};
using PaidPurchases = std::vector<PaidPurchase>;

/// What others than the shop ask of it.
struct Purchases
{
    static inline SavedValue<DateTime> LastTime{"LAST_BUY_DATETIME", OnPhone}; // the least date before the first

    /// All that are in the player's save. Each is entered in the frame that books its goods. The list has no end: one that it had
    /// forgotten would be given again by another phone.
    static inline SavedValue<PaidPurchases> All{"PAID_PURCHASES", InCloud};
    static void Add(const PaidPurchase& purchase); // to the goods of the one with its id, if there is one
    static void Add(PaidPurchase purchase, const PaidPurchase::Goods& missing, std::string_view owner); // these could not be given yet
    static bool Has(std::string_view id);
    /// All of it, if the list does not know it. Else the rest that it holds more than there, as when one order has found a fuller piggy
    /// bank on another phone; and mostly nothing.
    static std::optional<PaidPurchase> MissingIn(const PaidPurchases& list, const PaidPurchase& purchase);

    /// What an owner has paid for and this phone could not give him. It is tried again at each start, and when he signs in.
    static ValueAt<PaidPurchases> Waiting(std::string_view owner);
    static void LetWait(const PaidPurchase& purchase, std::string_view owner);

    /// By their ids: those of which the cloud has not heard.
    static inline SavedValue<std::vector<std::string>> Unsent{"PAID_PURCHASES_UNSENT", OnPhone};
    static bool IsUnsent(const PaidPurchase& purchase);

    static std::string TextIn(const DataSync::SyncDataContainer& save, std::string_view key); // empty when it has none
    /// Nothing for a save that keeps no list, as those of older versions.
    static std::optional<PaidPurchases> In(const DataSync::SyncDataContainer& save);
};
