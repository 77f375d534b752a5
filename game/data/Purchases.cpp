#include "game/data/Purchases.h"

#include "engine/core/Encoding.h"
#include "game/data/RewardInfo.h"

using Package = Q7NPlatform::Store::ShopItem::Package;

void Purchases::Add(const PaidPurchase& purchase)
{
    PaidPurchases all = All();
    auto entry = std::ranges::find(all, purchase.id, &PaidPurchase::id);
    if (entry == all.end()) entry = all.insert(entry, PaidPurchase{purchase.id, purchase.item});
    std::ranges::copy_if(purchase.goods, std::back_inserter(entry->goods),
                         [](const auto& package) { return !RewardInfo::IsTimeRewardId(package.itemId); });
    All = all;
    std::vector<std::string> unsent = Unsent();
    unsent.push_back(purchase.id);
    Unsent = unsent;
}

void Purchases::Add(PaidPurchase purchase, const PaidPurchase::Goods& missing, std::string_view owner)
{
    std::erase_if(purchase.goods, [&](const auto& package) { return std::ranges::count(missing, package.itemId, &Package::itemId) > 0; });
    Add(purchase);
    if (!missing.empty()) LetWait({.id = NewGuid(), .goods = missing}, owner);
}

bool Purchases::Has(std::string_view id) { return std::ranges::count(All(), id, &PaidPurchase::id) > 0; }

std::optional<PaidPurchase> Purchases::MissingIn(const PaidPurchases& list, const PaidPurchase& purchase)
{
    const auto had = std::ranges::find(list, purchase.id, &PaidPurchase::id);
    if (had == list.end()) return purchase;
    std::map<std::string, int64_t> counts;
    for (const Package& package : purchase.goods) counts[package.itemId] += package.count;
    for (const Package& package : had->goods) counts[package.itemId] -= package.count;
    PaidPurchase rest{.id = purchase.id};
    for (const auto& [itemId, count] : counts)
        if (count > 0) rest.goods.push_back({itemId, int(count)});
    return rest.goods.empty() ? std::nullopt : std::optional(rest);
}

bool Purchases::IsUnsent(const PaidPurchase& purchase) { return std::ranges::count(Unsent(), purchase.id) > 0; }

ValueAt<PaidPurchases> Purchases::Waiting(std::string_view owner)
{
    return ValueAt<PaidPurchases>(fmt::format("PAID_PURCHASES_LEFT_{}", owner));
}

void Purchases::LetWait(const PaidPurchase& purchase, std::string_view owner)
{
    PaidPurchases waiting = Waiting(owner)();
    waiting.push_back(purchase);
    Waiting(owner) = waiting;
}

std::string Purchases::TextIn(const DataSync::SyncDataContainer& save, std::string_view key)
{
    for (const DataSync::SyncTargetData& entry : save.GetPlayerPrefsData())
        if (entry.key == key && entry.value.is_string()) return std::string(entry.value.get_string());
    return "";
}

std::optional<PaidPurchases> Purchases::In(const DataSync::SyncDataContainer& save)
{
    if (save.GetPlayerPrefsData().empty()) return PaidPurchases(); // he has only just begun
    const std::string list = TextIn(save, All.Key);
    if (list.empty()) return std::nullopt;
    return Guard([&]
    {
        PaidPurchases purchases;
        FromJson(purchases, ParseJson(list));
        return std::optional(purchases);
    });
}
