/*
 * Carries what the given-up save still holds of paid purchases over to the kept one, first through
 * the ComesAlong entries, then item by item into the wallet.
 */
#include "game/cloud_save/TwoSaves.h"

#include "game/Prelude.h"
#include "platform/store/Wallet.h"

namespace DataSync
{

using Q7NPlatform::Store::Wallet;

void TwoSaves::Join(const SyncDataContainer& givenUp)
{
    PaidPurchases purchases = Purchases::In(givenUp);
    std::erase_if(purchases, [](const PaidPurchase& purchase) { return Purchases::Has(purchase.id); });
    ComesAlong.Run({givenUp, purchases});

    // A working copy that is counted down, so two purchases cannot claim the same stock: with 5 of
    // an item left, packages of 3 and 4 bring 3 and 2. An item the save lacks counts as 0.
    std::map<std::string, int> left = givenUp.Items();
    for (PaidPurchase& purchase : purchases)
    {
        for (auto& package : purchase.goods)
        {
            int& there = left[package.itemId];
            package.count = std::min(package.count, there);
            there -= package.count;
            if (package.count > 0) Wallet::Gain(package.itemId, package.count, "cloud_save");
        }
        Purchases::Put(purchase); // with what has come, or the next save that it meets would pay the rest
    }
}

LaterDate::LaterDate(std::string key)
    : date(std::move(key), InCloud), entry(TwoSaves::ComesAlong, 0, [this](const TwoSaves::GivenUp& givenUp)
{
    const auto other = DateTime::ParseExact(givenUp.save.TextOf(date.Key), PlayerPrefsHelper::SavedDateFormat);
    if (other && *other > date()) date = *other;
})
{}

}
