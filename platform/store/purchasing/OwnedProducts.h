#pragma once

#include "platform/store/Outputs.h"

namespace Q7NPlatform::Store
{

/// What is bought once or subscribed to stays with the player's store account, and comes back from there after a new installation.
class OwnedProducts
{
    using Product = Engine::Purchasing::Product;
    using SubscriptionInfo = Engine::Purchasing::SubscriptionInfo;

public:
    /// Tells whether the store has gone through with it; what it delivers meanwhile arrives at HandleRestorePurchase.
    static Engine::Task<RestoreOutput> Restore();

    /// Gives again what the wallet lacks, and takes back a subscription that has run out.
    static void HandleRestorePurchase(const Product& product);

    static std::optional<SubscriptionInfo> GetSubscriptionInfoById(std::string_view id);
    static std::vector<SubscriptionInfo> GetSubscriptionInfoList();

private:
    static Engine::Task<RestoreOutput> RestoreTransactions();
    static void RestoreNonConsumableType(const Product& product);
    static void RestoreSubscriptionType(const Product& product);
    static SubscriptionInfo InfoOf(const Product& product);
    static bool CanAskForSubscriptions(std::string_view caller);
};

}
