#pragma once

#include "engine/core/Event.h"
#include "platform/store/Outputs.h"
#include "platform/store/ShopItem.h"

namespace Q7NPlatform::Store
{

/// The game's way to the app store. Nothing here throws. Sales go through StoreSystem, not through Purchase.
class Marrowby
{
public:
    using SubscriptionInfo = Engine::Purchasing::SubscriptionInfo;

    [[clang::no_destroy]] static inline Engine::Event<> OnFinishInitialize; // however it ended

    static Engine::Task<InitializationOutput> Initialize();
    static InitStateType InitState();
    static bool IsInitialized() { return InitState() == InitStateType::Initialized; }

    // ---- buying

    /// Whoever is told `ok` gives the goods and calls ConfirmGranted, with no wait between the two. Without that call the store
    /// delivers the purchase again at the next start.
    static Engine::Task<PurchaseOutput> Purchase(std::string productId);
    static void ConfirmGranted(const PurchaseOutput& output);
    static bool IsPurchasing();

    /// Gives the goods of a purchase that nobody waits for, and says at once whether it has. Without one they go into the wallet.
    /// The store brings what it has not seen confirmed to every phone of its customer, so the player may have it already.
    using PendingListener = std::function<Engine::Task<Delivery>(ShopItem shopItem, std::string purchaseId)>;
    static void SetOnProcessPurchasePendingConsumables(PendingListener listener);
    [[clang::no_destroy]] static inline Engine::Event<std::string> OnRefusedLate; // by shop id: such a purchase will not come

    static Engine::Task<RestoreOutput> Restore();
    static void Refund(std::string_view priceId);
    static std::optional<SubscriptionInfo> GetSubscriptionInfoById(std::string_view id);
    static std::vector<SubscriptionInfo> GetSubscriptionInfoList();

    static bool IsRich(); // the player has paid
    static bool IsRichOver24Hours(); // and that a day or more before this start

    // ---- the catalogue

    [[clang::no_destroy]] static inline Engine::Event<> OnPricesNamed; // by the app store. The player may be looking at others
    static bool UpdateServerPrices();
    static void DisableCashPurchase();
    static void DisableShopItemByPriceID(std::string_view priceId);

    // ---- the store's own pages

    /// Of this app, unless another is named.
    static void OpenStore(const std::optional<std::string>& storeParam, bool reviewPage);
    static bool SearchStore(std::string_view keyword);
};

}
