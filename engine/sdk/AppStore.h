#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/Task.h"
#include "engine/device/Service.h"

#include <map>
#include <variant>

namespace Engine::Purchasing
{

NAMED_ENUM(ProductType, Consumable, NonConsumable, Subscription)

NAMED_ENUM(InitializationFailureReason, PurchasingUnavailable, NoProductsAvailable, AppNotKnown)

NAMED_ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid, UserCancelled,
           PaymentDeclined, DuplicateTransaction, Unknown)

/// A pending purchase is delivered again at each start, until it has been confirmed.
enum class PurchaseProcessingResult { Complete, Pending };

struct ProductDefinition
{
    std::string id; // the app's own
    std::string storeSpecificId;
    ProductType type = ProductType::Consumable;
};

struct Product
{
    ProductDefinition definition;
    std::string localizedPriceString, isoCurrencyCode;
    double localizedPrice = 0;
    std::string transactionID, receipt; // of a purchase that is delivered or owned
};

struct GooglePlayReceipt
{
    std::string productID, orderID, packageName, purchaseToken;
    DateTime purchaseDate;
    int purchaseState = 0;
};

struct AppleInAppPurchaseReceipt
{
    int quantity = 1;
    std::string productID, transactionID, originalTransactionIdentifier;
    DateTime purchaseDate, originalPurchaseDate, subscriptionExpirationDate, cancellationDate;
    bool isFreeTrial = false;
    int productType = 0;
    bool isIntroductoryPricePeriod = false;
};

struct AppleAppReceipt
{
    std::string bundleID, appVersion, opaque, hash, originalApplicationVersion;
    DateTime expirationDate, receiptCreationDate;
    std::vector<AppleInAppPurchaseReceipt> inAppPurchaseReceipts;
};

using PurchaseReceipts = std::vector<std::variant<GooglePlayReceipt, AppleInAppPurchaseReceipt>>;

struct SubscriptionInfo
{
    enum class Answer { True, False, Unsupported };

    std::string productId;
    Answer isExpired = Answer::Unsupported;
    TimeSpan remainingTime;
};

/// The store calls it on the main thread.
class IStoreListener
{
public:
    virtual ~IStoreListener() = default;

    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(InitializationFailureReason reason) = 0; // older stores say this before the next
    virtual void OnInitializeFailed(InitializationFailureReason error, const std::string& message) = 0;

    /// Something has been paid for: just now, in an earlier run, or outside the app.
    virtual PurchaseProcessingResult ProcessPurchase(const std::optional<Product>& product) = 0;
    virtual void OnPurchaseFailed(const std::optional<Product>& product, PurchaseFailureReason reason) = 0;
    /// Somebody else has to approve it. When they do, it is delivered.
    virtual void OnDeferred(const std::optional<Product>& product) = 0;
    /// The player has chosen a product on the store's own page.
    virtual void OnPromotionalPurchase(const std::optional<Product>& product) = 0;
};

/// Buying through the phone's app store.
class AppStore
{
public:
    static AppStore& Get() { return Service<AppStore>::Get(); }
    virtual ~AppStore() = default;

    virtual Task<> InitializeServices(std::string environment) = 0;

    struct Configuration
    {
        std::string storeName; // whose ids the products have
        std::vector<ProductDefinition> products;
        bool interceptsPromotionalPurchases = false;
    };
    /// The listener lives as long as the program.
    virtual void Initialize(IStoreListener& listener, Configuration configuration) = 0;
    virtual const std::vector<Product>& Products() = 0;

    virtual void InitiatePurchase(const Product& product) = 0;
    virtual void ConfirmPendingPurchase(const Product& product) = 0;
    /// Delivers again what the player owns. The Windows store does not call back.
    virtual void RestoreTransactions(std::function<void(bool ok, const std::string& message)> callback) = 0;

    struct Failure
    {
        std::string storeSpecificErrorCode, description;
    };
    virtual Failure LastPurchaseFailure() = 0;

    /// Throws when the receipt is not the store's.
    virtual PurchaseReceipts ReadReceipt(const std::string& receipt) = 0;
    virtual SubscriptionInfo GetSubscriptionInfo(const Product& product, const std::optional<std::string>& introJson) = 0;
    virtual void ReportTransaction(const Product& product) = 0; // to the store's own statistics

    // What only one of the stores has.
    virtual std::optional<std::string> AmazonUserId() = 0;
    virtual std::optional<AppleAppReceipt> AppReceipt() = 0;
    virtual std::map<std::string, std::string> IntroductoryPrices() = 0; // JSON, by store-specific id
};

}
