/*
 * Connects the game to the app store, runs the purchases it asks for, and takes in deliveries that
 * nobody waited for. Purchase waits on the shared record in running, which a store callback fills
 * through Answer; a delivery that does not match it is given by TakeUnawaited. Consumables stay
 * pending in the store until ConfirmGranted has noted them as given and the note is saved. Of the
 * two collections, beingGranted holds transactions now being given, and granted the latest given
 * one for each product. Connect must have succeeded before a purchase can start.
 */
#include "platform/store/purchasing/IAPHelper.h"

#include "engine/core/Calendar.h"
#include "engine/core/Digest.h"
#include "engine/core/Encoding.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/ads/AdManager.h"
#include "platform/analytics/action_events/ActionEventManager.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/purchasing/IapUtils.h"
#include "platform/store/purchasing/OwnedProducts.h"
#include "platform/store/purchasing/Payer.h"
#include "platform/store/purchasing/ReceiptAPI.h"
#include "platform/store/purchasing/Receipts.h"
#include "platform/store/purchasing/ServerPrices.h"
#include "platform/store/Wallet.h"
#include "platform/user_record/BrindleHelper.h"

namespace Q7NPlatform::Store
{

using AnalyticsBase::AnalyticsHelper;
using Events = AnalyticsBase::Constants::IAP_Events;
using Core::ApplicationUtil, Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Engine::Guard, Engine::NameOf, Engine::Task;
using Engine::Purchasing::AppStore, Engine::Purchasing::Product, Engine::Purchasing::PurchaseProcessingResult;

static std::string IdOf(const std::optional<Product>& product) { return product ? product->definition.id : ""; }

/// Some stores use the purchase token as the transaction's id, and that is not to be kept.
static std::string PurchaseIdOf(const Product& product)
{
    // Hashing gives the same id on each phone that receives the transaction. A transaction without
    // an id gives an empty result, not the hash of nothing.
    const auto digest = Engine::Md5(product.transactionID);
    return product.transactionID.empty() ? "" : Engine::ToHex(std::string(digest.begin(), digest.end()));
}

static std::string GrantedKeyOf(const Product& product) { return "Q7N_GRANTED_" + PurchaseIdOf(product); }

bool IAPHelper::IsDummyIAP()
{
    return Q7NModule::Utility::Define::IS_EDITOR || ApplicationUtil::HasNotStore() || Vorteq::Profile::IsDummyIAP();
}

// ---- the connection

Task<InitializationOutput> IAPHelper::Initialize()
{
    InitializationOutput output;
    // Failures are turned into a reason instead of leaving the task, so that the event and
    // OnFinishInitialize follow a refusal as well as a success.
    try
    {
        output = co_await Connect().OrThrow();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("IAPHelper.Initialize {}", failure.what());
        output.reason = IapUtils::Str2Reason(failure.what());
    }
    AnalyticsHelper::LogEvent(Events::PREPARE_STORE, {Constants::ResultWord(output.ok), NameOf(output.reason), output.detailReason});
    Marrowby::OnFinishInitialize();
    co_return output;
}

Task<InitializationOutput> IAPHelper::Connect()
{
    co_await AppStore::Get().InitializeServices("production").OrThrow();
    // These checks stand after the await, so that nothing suspends between them and the change of
    // state below; two overlapping calls cannot both begin.
    IapUtils::Require(IapUtils::HasNetwork(), Reason::NetworkNotReachable);
    IapUtils::Require(initState != InitStateType::Initialized, Reason::AlreadyInitialized);
    IapUtils::Require(initState != InitStateType::Initializing, Reason::AlreadyOnProcess);

    initState = InitStateType::Initializing;
    try
    {
        // Products are registered under two ids: the catalogue's own, by which ProductOf finds
        // them, and the app store's, by which the game asks for a purchase and granted is keyed.
        AppStore::Configuration configuration{.storeName = IapUtils::GetIapStoreName(),
                                              .interceptsPromotionalPurchases = ApplicationUtil::IsAppleStore()};
        for (const ShopItem& item : MarrowbyInstance::Instance()->shopItems())
            configuration.products.push_back({item.id, item.productId, item.productType});
        AppStore::Get().Initialize(*this, std::move(configuration));
    }
    catch (...)
    {
        initState = InitStateType::None;
        throw;
    }
    // OnInitialized, or the failure callback with a message, ends this wait by changing the state.
    // Both write the output first, because it is returned from here.
    co_await IapUtils::WaitUntil([this] { return initState != InitStateType::Initializing; }).OrThrow();
    co_return latestInitializationOutput;
}

void IAPHelper::OnInitialized()
{
    Q7NLogger::Log("IAPHelper.OnInitialized::");
    intro_dict = Guard([] { return AppStore::Get().IntroductoryPrices(); });
    latestInitializationOutput = {{true, Reason::None}};
    initState = InitStateType::Initialized;
    AnalyticsHelper::LogEvent(Events::INITIALIZED, {Constants::SUCCESS});
}

void IAPHelper::OnInitializeFailed(InitializationFailureReason reason)
{
    Q7NLogger::LogWarning("IAPHelper.OnInitializeFailed::reason : {}", NameOf(reason));
    AnalyticsHelper::LogEvent(Events::INITIALIZED, {Constants::FAIL, NameOf(reason)});
}

void IAPHelper::OnInitializeFailed(InitializationFailureReason error, const std::string& message)
{
    Q7NLogger::Log("IAPHelper.OnInitializeFailed::reason : {} / message : {}", NameOf(error), message);
    latestInitializationOutput = {{false, IapUtils::Str2Reason(NameOf(error))}, message};
    // Back to None, not to a failed state, so that a later Connect may try again.
    initState = InitStateType::None;
}

// The network comes first, so an offline player gets NetworkNotReachable even if the store was
// never initialized.
void IAPHelper::RequireConnection() const
{
    IapUtils::Require(IapUtils::HasNetwork(), Reason::NetworkNotReachable);
    IapUtils::Require(initState == InitStateType::Initialized, Reason::Uninitialized);
}

const ShopItem& IAPHelper::RequireShopItem(std::string_view productId)
{
    const ShopItem* item = productId.empty() ? nullptr : MarrowbyInstance::Instance()->GetShopItemByProductID(productId);
    IapUtils::Require(item, Reason::InvalidProductId);
    IapUtils::Require(!item->id.empty(), Reason::InvalidId);
    if (!IsDummyIAP()) ProductOf(item->id); // throws when the store does not have it
    return *item;
}

const Product& IAPHelper::ProductOf(std::string_view id)
{
    for (const Product& product : AppStore::Get().Products())
        if (product.definition.id == id) return product;
    throw StoreRefusal(Reason::NullProduct);
}

// ---- a purchase that the game asks for

Task<PurchaseOutput> IAPHelper::Purchase(std::string productId)
{
    Q7NLogger::Log("IAPHelper.Purchase");
    Assertion::Check(!productId.empty(), "IAPHelper.Purchase productID instance is null or empty");
    const double start = Engine::Monotonic::Seconds();
    PurchaseOutput output;
    try
    {
        Vorteq::Platform::SetRecoverPoint(RecoverPoint);
        if (const auto ads = AdManager::Instance()) ads->SkipInterstitial(50);
        AnalyticsHelper::LogEvent(Events::PURCHASE, {Constants::TRY, productId, Vorteq::Profile::LastStageName()});
        output = co_await AskTheStore(productId).OrThrow();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("IAPHelper.Purchase Exception");
        Q7NLogger::Log(failure.what()); // of an unknown one nothing else tells
        output.reason = IapUtils::Str2Reason(failure.what());
    }
    // A report that fails must not change the outcome, as the player may already have paid.
    Guard([&] { ReportPurchase(productId, output, float(Engine::Monotonic::Seconds() - start)); });
    co_return output;
}

Task<PurchaseOutput> IAPHelper::AskTheStore(std::string productId)
{
    // A given purchase that the store has not heard about would block a new one, so its
    // confirmation is tried again first. The product goes in by value, since ConfirmGranted
    // overwrites this very map entry.
    if (const auto earlier = granted.find(productId); earlier != granted.end()) co_await ConfirmGranted(earlier->second);
    RequireConnection();
    // No await lies between this check and the setting of running, so two calls cannot both pass.
    IapUtils::Require(!running, Reason::AlreadyOnProcess);
    const ShopItem* shopItem = &RequireShopItem(productId);
    if (IsDummyIAP())
    {
        Payer::SetIsRich(true);
        co_return PurchaseOutput{{true, Reason::Mock}};
    }
    // On the Amazon store a subscription is bought through one of its terms, so from here on the
    // child item stands for the parent. If none is found, the purchase ends as Unknown.
    if (ApplicationUtil::IsRuntimeAmazonStore() && shopItem->productType == ProductType::Subscription)
        shopItem = AmazonStoreSupport::GetChildShopItem(productId);
    IapUtils::Require(shopItem, Reason::Unknown);
    const Product product = ProductOf(shopItem->id);

    // Set before the store is called, since an answer may come from inside that call. The local
    // pointer keeps the record alive after Answer has cleared running.
    const auto purchase = running = std::make_shared<RunningPurchase>(RunningPurchase{shopItem->id});
    // A call that throws is answered here, unless a callback has already done it: Answer needs a
    // running purchase and clears it.
    if (!Guard([&] { return AppStore::Get().InitiatePurchase(product), true; }) && !purchase->output) Answer({{false, Reason::Unknown}});
    co_await IapUtils::WaitUntil([purchase] { return purchase->output.has_value(); }, IapUtils::PollMilliseconds,
                                 LongestPurchaseMilliseconds)
        .OrThrow();
    // The time limit has passed. Answering frees running for another purchase, and a consumable
    // delivered later is handled as an unawaited one.
    if (!purchase->output)
    {
        Answer({{false, Reason::ExistingPurchasePending}, "", "the store has not answered"});
        purchase->output->isUnanswered = true;
    }
    if (purchase->output->ok) CountPurchase(*shopItem);
    co_return *purchase->output;
}

/// A late delivery of something else is no answer to the purchase that is running.
bool IAPHelper::IsAwaited(const std::optional<Product>& product) const
{
    return running && (!product || product->definition.id == running->id);
}

// Clears running before the output is written, and so can be called once per purchase; callers
// make sure that one is running.
void IAPHelper::Answer(PurchaseOutput output) { std::exchange(running, nullptr)->output = std::move(output); }

void IAPHelper::OnPurchaseFailed(const std::optional<Product>& product, Engine::Purchasing::PurchaseFailureReason reason)
{
    const AppStore::Failure last = Guard([] { return AppStore::Get().LastPurchaseFailure(); });
    Q7NLogger::Log(
        "IAPHelper.OnPurchaseFailed::product.definition.id: {0}, reason: {1}, LastStoreSpecificPurchaseErrorCode: {2}, LastPurchaseFailureDescription: {3}",
        IdOf(product), NameOf(reason), last.storeSpecificErrorCode, last.description);
    Assertion::Check(product.has_value(), "IAPHelper.OnPurchaseFailed product instance is null");
    if (!IsAwaited(product))
    {
        // A late refusal is passed on, except ExistingPurchasePending, which does not say that the
        // purchase has failed.
        if (reason != Engine::Purchasing::PurchaseFailureReason::ExistingPurchasePending) Marrowby::OnRefusedLate(IdOf(product));
        return;
    }
    PurchaseOutput output{{false, IapUtils::Str2Reason(NameOf(reason))}, product ? product->transactionID : ""};
    // Two cases share one reason. If this product is in granted, an earlier purchase was given but
    // the store still holds it open, and nothing new was bought. Otherwise the purchase may
    // already be paid for, and on the Google store a restore is started to fetch it.
    output.waitsForEarlier =
        output.reason == Reason::ExistingPurchasePending && product && granted.contains(product->definition.storeSpecificId);
    const bool mayBePaid = output.reason == Reason::ExistingPurchasePending && !output.waitsForEarlier; // on another phone, say
    Answer(std::move(output));
    if (mayBePaid && ApplicationUtil::IsRuntimeGoogleStore()) OwnedProducts::Restore().Start(); // other stores would ask for his password
}

void IAPHelper::OnDeferred(const std::optional<Product>& product)
{
    Q7NLogger::Log("IAPHelper.OnDeferred - Purchase deferred : {}", IdOf(product));
    if (product) granted.erase(product->definition.storeSpecificId); // from now on the store waits for this one
    if (!IsAwaited(product)) return;
    PurchaseOutput output{{false, Reason::ExistingPurchasePending}, "", "deferred"};
    output.isDeferred = true;
    Answer(std::move(output));
}

void IAPHelper::OnPromotionalPurchase(const std::optional<Product>& product)
{
    Q7NLogger::Log("IAPHelper.OnPromotionalPurchase - Attempted promotional purchase: {}", IdOf(product));
}

// ---- deliveries

PurchaseProcessingResult IAPHelper::ProcessPurchase(const std::optional<Product>& product)
{
    Q7NLogger::Log("IAPHelper.ProcessPurchase");
    if (!product)
    {
        if (running) Answer({{false, Reason::NullProduct}, "", "product is null"});
        return PurchaseProcessingResult::Pending;
    }
    // A transaction is in this set from its first delivery until ConfirmGranted or TakeUnawaited
    // removes it, so a repeat in between is not given twice.
    if (beingGranted.contains(product->transactionID)) return PurchaseProcessingResult::Pending;

    const bool isAwaited = IsAwaited(product);
    const bool wasGranted = Engine::Store::Main().HasKey(GrantedKeyOf(*product));
    if (product->definition.type != ProductType::Consumable && !isAwaited)
    {
        OwnedProducts::HandleRestorePurchase(*product);
        return PurchaseProcessingResult::Complete; // it can be restored at any time
    }
    // It was given before, perhaps in a run that ended before the store was told, so only the
    // confirmation is repeated. A consumable gets no answer here: a running purchase of the same
    // product goes on waiting for its own delivery.
    if (wasGranted)
    {
        if (product->definition.type != ProductType::Consumable) Answer({{false, Reason::DuplicateTransaction}, product->transactionID});
        ConfirmGranted(*product).Start();
        return PurchaseProcessingResult::Pending;
    }

    // Noted before anything is given. Pending keeps the purchase open in the store until it is
    // confirmed; for an awaited one, the product to confirm travels in the answer.
    if (!product->transactionID.empty()) beingGranted.insert(product->transactionID);
    if (isAwaited) Answer(RecordDelivery(*product));
    else TakeUnawaited(*product).Start();
    return PurchaseProcessingResult::Pending;
}

/// The player has paid, whatever becomes of the records.
PurchaseOutput IAPHelper::RecordDelivery(const Product& product)
{
    Q7NLogger::Log("IAPHelper.ProcessPurchaseAsync");
    PurchaseOutput output{{true, Reason::None}, product.transactionID, "", PurchaseIdOf(product), product};
    // Reading the receipt may fail without spoiling the result, which then keeps the store's
    // transaction id. An order id, where there is one, replaces it.
    Guard([&]
    {
        const auto receipt = ReceiptBase::Create(AppStore::Get().ReadReceipt(product.receipt), product.receipt);
        if (!receipt->OrderID().empty()) output.transactionId = receipt->OrderID();
        const auto amazonUserId = ApplicationUtil::IsRuntimeAmazonStore() ? AppStore::Get().AmazonUserId() : std::nullopt;
        using Network::ReceiptAPI;
        ReceiptAPI::SendTransactionToServer(
            ReceiptAPI::FetchRequestData(receipt->GetPurchaseToken(), product.definition.storeSpecificId, amazonUserId))
            .Start();
    });
    Guard([&] { AppStore::Get().ReportTransaction(product); });
    Q7NLogger::Log("IAPHelper.ProcessPurchaseAsync Done");
    return output;
}

Task<> IAPHelper::TakeUnawaited(Product product)
{
    co_await ProcessPurchasePendingConsumables(product);
    beingGranted.erase(product.transactionID); // one that failed may come again
}

Task<> IAPHelper::ProcessPurchasePendingConsumables(Product product)
{
    Q7NLogger::Log("IAPHelper.ProcessPurchasePendingConsumables");
    const std::string productId = product.definition.storeSpecificId;
    RequireConnection();
    const ShopItem shopItem = RequireShopItem(productId);
    const Marrowby::PendingListener listener = OnProcessPurchasePendingConsumables;
    const Delivery delivery = listener                        ? co_await listener(shopItem, PurchaseIdOf(product))
                              : Wallet::Gain(shopItem, "iap") ? Delivery::Given
                                                              : Delivery::Refused;
    // Not confirmed, so the store keeps it open and can deliver it again.
    if (delivery == Delivery::Refused) co_return;

    ConfirmGranted(product).Start();
    if (delivery == Delivery::HadAlready) co_return; // the phone on which it was bought has reported it
    const PurchaseOutput output = RecordDelivery(product);
    CountPurchase(shopItem);
    ReportPurchase(productId, output, -1);
}

// The order matters. The mark goes into the same store as the wallet's counts, and the app store
// is told only once that has been saved. If the game ends earlier, the purchase is delivered
// again: with the mark saved it is merely confirmed, without it the rewards are given anew.
Task<> IAPHelper::ConfirmGranted(Product product)
{
    if (!product.transactionID.empty()) Engine::Store::Main().SetInt(GrantedKeyOf(product), 1);
    beingGranted.erase(product.transactionID);
    granted.insert_or_assign(product.definition.storeSpecificId, product);
    if (co_await Engine::Store::Main().WhenSaved()) AppStore::Get().ConfirmPendingPurchase(product);
}

void IAPHelper::CountPurchase(const ShopItem& shopItem)
{
    Guard([&]
    {
        Payer::SetIsRich(true);
        Payer::SetPurchasedUserProperty(shopItem);
    });
}

void IAPHelper::ReportPurchase(std::string_view productId, const PurchaseOutput& output, float elapsed)
{
    constexpr size_t longestDetail = 64;
    // The detailed text is reported only for Unknown, cut to 64 bytes; UserCancelled, for one, is
    // reported by its name.
    const bool hasDetail = output.reason == Reason::Unknown && !output.detailReason.empty();
    const std::string detail = hasDetail ? output.detailReason.substr(0, longestDetail) : std::string(NameOf(output.reason));
    AnalyticsHelper::LogEvent(Events::PURCHASE, {Constants::ResultWord(output.ok), productId, detail, elapsed, output.transactionId,
                                                 Vorteq::Profile::LastStageName()});
    if (!output.ok) return;
    const ShopItem& item = RequireShopItem(productId);
    // The catalogue's plain dollar amount is parsed, not serverPrice, which is text as the app
    // store writes it for the player.
    const std::optional<float> price = Payer::ParsePrice(item.price);
    if (!price) return Q7NLogger::LogWarning("can't parse ShopItem price to float : {}", productId);
    AnalyticsBase::ActionEventManager::AddPrice(AnalyticsBase::Constants::AEO_Events::PURCHASE, *price);
    Brindle::BrindleHelper::UpdatePurchase(item.id, item.price).Start();
}

}
