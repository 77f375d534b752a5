#include "game/data/Purchases.h"

void Purchases::Add(const PaidPurchase& purchase)
{
    PaidPurchases all = All();
    all.push_back(purchase);
    All = all;
    std::vector<std::string> unsent = Unsent();
    unsent.push_back(purchase.id);
    Unsent = unsent;
}

bool Purchases::Has(std::string_view id) { return std::ranges::count(All(), id, &PaidPurchase::id) > 0; }
bool Purchases::IsUnsent(const PaidPurchase& purchase) { return std::ranges::count(Unsent(), purchase.id) > 0; }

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
