#include "game/cloud_save/TwoSaves.h"

#include "platform/account/SocialSignIn.h"

namespace DataSync
{

using Q7NPlatform::Talvor::SocialSignIn;

bool TwoSaves::IsHis(const PaidPurchase& purchase) const { return Stranger.empty() || purchase.buyer == SocialSignIn::PersonId(); }

PaidPurchases TwoSaves::JoinedPurchases(const PaidPurchases& kept) const
{
    PaidPurchases others = Purchases::In(GivenUp).value_or(PaidPurchases());
    std::erase_if(others, [this](const PaidPurchase& purchase) { return !IsHis(purchase); });
    if (Purchases::In(Kept)) return Purchases::Joined(kept, others);
    // A save without a list has what the cloud has ever had of them, or they would come again each time.
    PaidPurchases had = others;
    std::erase_if(had, Purchases::IsUnsent);
    return Purchases::Joined(had, others);
}

std::map<std::string, int64_t> TwoSaves::Goods() const
{
    std::map<std::string, int64_t> goods;
    const std::string wallet = Kept.walletData.value_or("");
    const Json pairs = ParseJson(wallet.empty() ? "[]" : wallet);
    for (size_t i = 0; i + 1 < pairs.as_array().size(); i += 2)
        goods[std::string(pairs.as_array()[i].as_string())] = pairs.as_array()[i + 1].to_number<int64_t>();
    for (const PaidPurchase& purchase : JoinedPurchases(Purchases::In(Kept).value_or(PaidPurchases())))
        for (const auto& package : purchase.owed)
            if (!RewardInfo::IsTimeRewardId(package.itemId)) goods[package.itemId] += package.count;
    std::erase_if(goods, [](const auto& item)
    {
        const ItemKind kind = ItemKind::Of(item.first);
        return item.second == 0 || kind.isHeart || kind.sprite.empty();
    });
    return goods;
}

std::string TwoSaves::StrangerOnPhone()
{
    const std::string player = SocialSignIn::PersonId();
    return player.empty() || Owner() == player ? "" : Owner();
}

void TwoSaves::TakePhone()
{
    if (const std::string player = SocialSignIn::PersonId(); !player.empty()) Owner = player;
}

LaterDate::LaterDate(std::string key)
    : date(std::move(key), InCloud), entry(TwoSaves::Joined, 0, [this](const TwoSaves& saves)
{
    std::string given = saves.GivenUp.TextOf(date.Key);
    if (!saves.Stranger.empty()) // it waits here for its owner, as his purchases do
    {
        const auto keyFor = [this](const std::string& owner) { return fmt::format("{}_LEFT_{}", date.Key, owner); };
        ValueAt<std::string>(keyFor(saves.Stranger)) = given;
        given = ValueAt<std::string>(keyFor(TwoSaves::Owner()))();
    }
    if (const auto other = DateTime::ParseExact(given, PlayerPrefsHelper::SavedDateFormat); other && *other > date()) date = *other;
})
{}

}
