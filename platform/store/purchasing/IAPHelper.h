#pragma once

#include "platform/core/Singleton.h"
#include "platform/store/Marrowby.h"

#include <set>

namespace Q7NPlatform::Store
{

/// The connection to the app store, and the road of a purchase over it. Each delivery is granted once: the mark of its transaction
/// reaches the disk together with the goods, and only then does the store hear that it may forget it.
class IAPHelper final : public Engine::Purchasing::IStoreListener, public Singleton<IAPHelper>
{
    using Product = Engine::Purchasing::Product;
    using InitializationFailureReason = Engine::Purchasing::InitializationFailureReason;

public:
    static constexpr const char* RecoverPoint = "marrowby";
    /// A store that has not answered by then gives the screen back. What it delivers later is still granted.
    static constexpr int LongestPurchaseMilliseconds = 5 * 60'000;

    Marrowby::PendingListener OnProcessPurchasePendingConsumables;
    std::map<std::string, std::string> intro_dict; // introductory prices

    /// Purchases succeed without a store, and without money.
    static bool IsDummyIAP();

    Engine::Task<InitializationOutput> Initialize();
    InitStateType InitState() const { return initState; }

    Engine::Task<PurchaseOutput> Purchase(std::string productId);
    bool IsPurchasing() const { return running != nullptr; }
    Engine::Task<> ConfirmGranted(Product product);

    // These throw a StoreRefusal.
    void RequireConnection() const;
    static const Product& ProductOf(std::string_view id);

    void OnInitialized() override;
    void OnInitializeFailed(InitializationFailureReason reason) override;
    void OnInitializeFailed(InitializationFailureReason error, const std::string& message) override;
    Engine::Purchasing::PurchaseProcessingResult ProcessPurchase(const std::optional<Product>& product) override;
    void OnPurchaseFailed(const std::optional<Product>& product, Engine::Purchasing::PurchaseFailureReason reason) override;
    void OnDeferred(const std::optional<Product>& product) override;
    void OnPromotionalPurchase(const std::optional<Product>& product) override;

private:
    struct RunningPurchase
    {
        std::string id;
        std::optional<PurchaseOutput> output;
    };

    Engine::Task<InitializationOutput> Connect();
    Engine::Task<PurchaseOutput> AskTheStore(std::string productId);
    Engine::Task<> TakeUnawaited(Product product);
    Engine::Task<> ProcessPurchasePendingConsumables(Product product);
    bool IsAwaited(const std::optional<Product>& product) const;
    void Answer(PurchaseOutput output);

    static const ShopItem& RequireShopItem(std::string_view productId);
    static PurchaseOutput RecordDelivery(const Product& product);
    static void CountPurchase(const ShopItem& shopItem);
    static void ReportPurchase(std::string_view productId, const PurchaseOutput& output, float elapsed);

    InitStateType initState = InitStateType::None;
    InitializationOutput latestInitializationOutput;
    std::shared_ptr<RunningPurchase> running;
    std::set<std::string> beingGranted; // transactions; a restore delivers them a second time
    /// By the store's id, the last of each that this run has confirmed. The store may not have heard it, and sells no other until it has.
    std::map<std::string, Product> granted;
};

}
