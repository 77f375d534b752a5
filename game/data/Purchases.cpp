/*
 * Reads the list of paid purchases from a given save, and adds to or searches the player's own.
 */
#include "game/data/Purchases.h"

#include "game/data/RewardInfo.h"

PaidPurchases Purchases::In(const DataSync::SyncDataContainer& save)
{
    const std::string list = save.TextOf(All.Key);
    if (list.empty()) return {};
    return Guard([&]
    {
        PaidPurchases purchases;
        FromJson(purchases, ParseJson(list));
        return purchases;
    });
}

void Purchases::Put(PaidPurchase purchase)
{
    // Only goods loses its timed items; owed keeps them, so they can still be handed out.
    std::erase_if(purchase.goods, [](const auto& package) { return RewardInfo::IsTimeRewardId(package.itemId); });
    // This is a copy, so the change reaches the store only with the assignment at the end.
    PaidPurchases all = All();
    const auto entry = std::ranges::find(all, purchase.id, &PaidPurchase::id);
    if (entry == all.end()) all.push_back(std::move(purchase));
    else *entry = std::move(purchase);
    All = all;
}

bool Purchases::Has(std::string_view id) { return std::ranges::count(All(), id, &PaidPurchase::id) > 0; }
