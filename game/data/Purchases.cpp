#include "game/data/Purchases.h"

#include "engine/core/Encoding.h"
#include "game/data/RewardInfo.h"

using Package = Q7NPlatform::Store::ShopItem::Package;

static bool IsTime(const Package& package) { return RewardInfo::IsTimeRewardId(package.itemId); }

static int64_t CountOf(const std::string& itemId, const PaidPurchase::Goods& goods)
{
    int64_t count = 0;
    for (const Package& package : goods) count += package.itemId == itemId ? package.count : 0;
    return count;
}

void Purchases::Put(PaidPurchase purchase)
{
    std::erase_if(purchase.goods, IsTime);
    if (!IsUnsent(purchase))
    {
        std::vector<std::string> unsent = Unsent();
        unsent.push_back(purchase.id);
        Unsent = unsent;
    }
    PaidPurchases all = All();
    const auto entry = std::ranges::find(all, purchase.id, &PaidPurchase::id);
    if (entry == all.end()) all.push_back(std::move(purchase));
    else *entry = std::move(purchase);
    All = all;
}

bool Purchases::Has(std::string_view id) { return std::ranges::count(All(), id, &PaidPurchase::id) > 0; }

PaidPurchases Purchases::Joined(std::optional<PaidPurchases> list, const PaidPurchases& others)
{
    if (!list) std::erase_if(list.emplace(others), IsUnsent);
    PaidPurchases& kept = *list;
    for (const PaidPurchase& other : others)
    {
        const auto had = std::ranges::find(kept, other.id, &PaidPurchase::id);
        if (had == kept.end())
        {
            PaidPurchase taken = other;
            taken.isBooked = false;
            taken.owed = other.goods;
            std::ranges::copy_if(other.owed, std::back_inserter(taken.owed), IsTime);
            std::erase_if(taken.goods, IsTime); // what earlier versions could not give has them there
            kept.push_back(std::move(taken));
            continue;
        }
        // A time that the other save does not owe has begun there, and its end comes along by itself.
        std::erase_if(had->owed, [&](const Package& package) { return IsTime(package) && CountOf(package.itemId, other.owed) == 0; });
    }
    return std::move(kept);
}

bool Purchases::IsUnsent(const PaidPurchase& purchase) { return std::ranges::count(Unsent(), purchase.id) > 0; }

std::optional<PaidPurchases> Purchases::Read(const std::string& list)
{
    if (list.empty()) return std::nullopt;
    return Guard([&]
    {
        PaidPurchases purchases;
        FromJson(purchases, ParseJson(list));
        return std::optional(purchases);
    });
}

std::optional<PaidPurchases> Purchases::In(const DataSync::SyncDataContainer& save)
{
    if (save.GetPlayerPrefsData().empty()) return PaidPurchases(); // he has only just begun
    return Read(save.TextOf(All.Key));
}
