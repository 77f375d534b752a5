/*
 * Brings the wallet into line with what the store account owns, and answers questions about
 * subscriptions. Restore wraps RestoreTransactions, which checks the connection, starts the
 * request and waits for the store's callback; the products do not come back through that callback
 * but one by one through HandleRestorePurchase. There the product type decides between granting
 * the catalogue item and using up an expired subscription. The restore and both subscription
 * queries read their details through InfoOf, which takes the introductory prices from IAPHelper.
 */
#include "platform/store/purchasing/OwnedProducts.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/purchasing/IAPHelper.h"
#include "platform/store/purchasing/IapUtils.h"
#include "platform/store/Wallet.h"

namespace Q7NPlatform::Store
{

using Core::ApplicationUtil, Diagnostics::Q7NLogger;
using Engine::Purchasing::AppStore, Engine::Purchasing::SubscriptionInfo, Engine::Task;

// An id that the catalogue lacks throws InvalidId instead of giving null. HandleRestorePurchase
// catches it, so such a product is logged and skipped.
static const ShopItem& CatalogueItemOf(const Engine::Purchasing::Product& product)
{
    const ShopItem* item = MarrowbyInstance::Instance()->GetShopItemByID(product.definition.id);
    if (!item) throw StoreRefusal(Reason::InvalidId);
    return *item;
}

Task<RestoreOutput> OwnedProducts::Restore()
{
    RestoreOutput restoreOutput;
    try
    {
        restoreOutput = co_await RestoreTransactions().OrThrow();
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("IAPHelper.Restore::exception: {}", failure.what());
        // A StoreRefusal has the reason's name as its text, so UnsupportedStoreType thrown below
        // comes back as that same reason. A text that names no reason becomes Unknown.
        restoreOutput.reason = IapUtils::Str2Reason(failure.what());
    }
    Q7NLogger::Log("IAPHelper.Restore.Finally");
    AnalyticsBase::AnalyticsHelper::LogEvent(AnalyticsBase::Constants::IAP_Events::RESTORE,
                                             {Constants::ResultWord(restoreOutput.ok), Engine::NameOf(restoreOutput.reason)});
    co_return restoreOutput;
}

Task<RestoreOutput> OwnedProducts::RestoreTransactions()
{
    Vorteq::Platform::SetRecoverPoint(IAPHelper::RecoverPoint);
    Q7NLogger::Log("IAPHelper.Restore ValidateRestore");
    IAPHelper::Instance().RequireConnection();
    IapUtils::Require(ApplicationUtil::IsGoogleStore() || ApplicationUtil::IsAppleStore() || ApplicationUtil::IsWindowsStore(),
                      Reason::UnsupportedStoreType);

    // The callback and this coroutine share the slot, so it lives until both have let go of it.
    // Empty means that no answer has come yet, which a plain bool could not tell from a failure.
    const auto answer = std::make_shared<std::optional<bool>>();
    const bool callsBack = ApplicationUtil::IsRuntimeAppleStore() || ApplicationUtil::IsRuntimeGoogleStore();
    if (callsBack)
    {
        Q7NLogger::Log(ApplicationUtil::IsRuntimeAppleStore() ? "IAPHelper.Restore IsRuntimeAppleStore"
                                                              : "IAPHelper.Restore IsRuntimeGoogleStore");
        AppStore::Get().RestoreTransactions([answer](bool ok, const std::string& message)
        {
            Q7NLogger::Log("IAPHelper.Restore OnFinishRestoredWithMessage - message: {}", message);
            Q7NLogger::Log("IAPHelper.Restore OnFinishRestored");
            *answer = ok;
        });
    }
    else if (ApplicationUtil::IsRuntimeWindowsStore())
    {
        Q7NLogger::Log("IAPHelper.Restore IsRuntimeWindowsStore");
        AppStore::Get().RestoreTransactions({});
    }

    Q7NLogger::Log("IAPHelper.Restore WaitUntil Start");
    // Where no callback is expected the condition holds at once, and the empty answer ends below
    // as not ok with Unknown. Otherwise no timeout is passed, so the wait lasts until the callback
    // has run.
    co_await IapUtils::WaitUntil([=] { return !callsBack || answer->has_value(); }).OrThrow();
    Q7NLogger::Log("IAPHelper.Restore WaitUntil End");
    if (!answer->has_value()) co_return RestoreOutput{{false, Reason::Unknown}};
    co_return RestoreOutput{{**answer, **answer ? Reason::None : Reason::FailRestoreTransactions}};
}

void OwnedProducts::HandleRestorePurchase(const Product& product)
{
    Q7NLogger::Log("IAPHelper.HandleRestorePurchase");
    try
    {
        // A consumable matches neither branch and is left alone. What the two methods throw ends
        // in the catch below, so one bad product does not disturb the caller.
        if (product.definition.type == ProductType::NonConsumable) RestoreNonConsumableType(product);
        else if (product.definition.type == ProductType::Subscription) RestoreSubscriptionType(product);
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("IAPHelper.HandleRestorePurchase::Restore exception: {}", failure.what());
    }
}

void OwnedProducts::RestoreNonConsumableType(const Product& product)
{
    const ShopItem& item = CatalogueItemOf(product);
    // Only the first reward decides whether something is lacking, though Gain then receives the
    // whole item. An item without rewards throws here.
    const ShopItem::Package& package = item.rewards.at(0);
    const InventoryItem* owned = package.GetItem();
    // Without this check each restore would grant the item again. A count of 3 against a finite
    // package returns here, and so does an infinite holding; a count of 3 against an infinite
    // package goes on to the grant, as does a missing item or a count of 0.
    if (owned && owned->count != 0 && (owned->IsInfinite() || !package.IsInfinite())) return;
    Q7NLogger::Log("IAPHelper.RestoreNonConsumableType::Restoring : {}", item.name);
    Wallet::Gain(item, "restore");
}

void OwnedProducts::RestoreSubscriptionType(const Product& product)
{
    const SubscriptionInfo info = InfoOf(product);
    // Indexed by the numeric value of the answer, so the words must stand in the order of that
    // enum.
    constexpr std::array answers{"True", "False", "Unsupported"};
    Q7NLogger::Log("IAPHelper.RestoreSubscriptionType:: info.isExpired : {}, info.getRemainingTime : {}",
                   answers.at(size_t(info.isExpired)), info.remainingTime.ToString());

    const std::string& id = product.definition.id;
    // A remaining time of zero or less counts as expired even if the store's own answer is False
    // or Unsupported.
    const bool expired = info.isExpired == SubscriptionInfo::Answer::True || info.remainingTime <= Engine::TimeSpan();
    const int count = Wallet::GetItemCount(id);
    Q7NLogger::Log("IAPHelper.RestoreSubscriptionType:: {} {}", id, expired ? "has expired" : "hasn't expired");
    // An expired subscription gives up its whole count. A running one is granted only at a count
    // of zero or below, so a second delivery that finds a count of 1 changes nothing.
    if (expired) Wallet::Use(id, count, "restore_expired");
    else if (count <= 0) Wallet::Gain(CatalogueItemOf(product), "restore");
    Q7NLogger::Log("IAPHelper.RestoreSubscriptionType:: storeSpecificId : {}", product.definition.storeSpecificId);
}

SubscriptionInfo OwnedProducts::InfoOf(const Product& product)
{
    const std::map<std::string, std::string>& intro_dict = IAPHelper::Instance().intro_dict;
    const auto intro = intro_dict.find(product.definition.storeSpecificId);
    // The prices are keyed by the store's own id, not by the catalogue id. A product without an
    // entry is asked about with no introductory price.
    return AppStore::Get().GetSubscriptionInfo(product, intro == intro_dict.end() ? std::nullopt : std::optional(intro->second));
}

bool OwnedProducts::CanAskForSubscriptions(std::string_view caller)
{
    // In dummy mode the answer is no without a log line; the message is kept for a query made
    // while the store is not initialized.
    if (IAPHelper::Instance().InitState() == InitStateType::Initialized) return !IAPHelper::IsDummyIAP();
    Q7NLogger::Log("IAPHelper.{} - IAPHelper.Instance hasn't initialized", caller);
    return false;
}

std::optional<SubscriptionInfo> OwnedProducts::GetSubscriptionInfoById(std::string_view id)
{
    Q7NLogger::Log("IAPHelper.GetSubscriptionInfoById::id : {}", id);
    try
    {
        // The caller gets nullopt both when the store cannot be asked and when ProductOf or InfoOf
        // throws; only the log tells them apart.
        return CanAskForSubscriptions("GetSubscriptionInfoById") ? std::optional(InfoOf(IAPHelper::ProductOf(id))) : std::nullopt;
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("IAPHelper.GetSubscriptionInfoById::exception: {}", failure.what());
        return std::nullopt;
    }
}

std::vector<SubscriptionInfo> OwnedProducts::GetSubscriptionInfoList()
{
    Q7NLogger::Log("IAPHelper.GetSubscriptionInfoList");
    try
    {
        // The list lives inside the try, so if InfoOf throws for one product, those already
        // gathered are dropped and the caller gets an empty list.
        std::vector<SubscriptionInfo> infos;
        if (!CanAskForSubscriptions("GetSubscriptionInfoList")) return infos;
        for (const Product& product : AppStore::Get().Products())
            if (product.definition.type == ProductType::Subscription && !product.receipt.empty()) infos.push_back(InfoOf(product));
        return infos;
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("IAPHelper.GetSubscriptionInfoList::exception: {}", failure.what());
        return {};
    }
}

}
