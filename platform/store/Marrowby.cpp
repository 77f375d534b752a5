/*
 * Passes the game's store calls on to the parts that do the work: IAPHelper buys, OwnedProducts
 * restores and knows subscriptions, Payer tells who has paid, and StorePages opens pages. Refunds
 * and the disabling of items look into the catalogue of MarrowbyInstance instead. Calls that could
 * throw here run inside Guard, so the game gets a plain result.
 */
#include "platform/store/Marrowby.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/purchasing/IAPHelper.h"
#include "platform/store/purchasing/OwnedProducts.h"
#include "platform/store/purchasing/Payer.h"
#include "platform/store/purchasing/ServerPrices.h"
#include "platform/store/purchasing/StorePages.h"
#include "platform/store/Wallet.h"

namespace Q7NPlatform::Store
{

using Diagnostics::Q7NLogger;
using Engine::Guard, Engine::Task;

Task<InitializationOutput> Marrowby::Initialize() { return IAPHelper::Instance().Initialize(); }
InitStateType Marrowby::InitState() { return IAPHelper::Instance().InitState(); }

Task<PurchaseOutput> Marrowby::Purchase(std::string productId) { return IAPHelper::Instance().Purchase(std::move(productId)); }
bool Marrowby::IsPurchasing() { return IAPHelper::Instance().IsPurchasing(); }

void Marrowby::ConfirmGranted(const PurchaseOutput& output)
{
    // An output without a delivery has nothing to confirm. The confirmation is started and not
    // awaited, so the caller does not learn how it ends.
    if (output.delivery) IAPHelper::Instance().ConfirmGranted(*output.delivery).Start();
}

void Marrowby::SetOnProcessPurchasePendingConsumables(PendingListener listener)
{
    // There is one listener; setting another replaces it.
    IAPHelper::Instance().OnProcessPurchasePendingConsumables = std::move(listener);
}

Task<RestoreOutput> Marrowby::Restore() { return OwnedProducts::Restore(); }

void Marrowby::Refund(std::string_view priceId)
{
    Guard([&]
    {
        // The price id is compared with the items' productId. The wallet needs the whole item to
        // know what to take back, so an unknown id is logged and takes nothing.
        if (const ShopItem* item = MarrowbyInstance::Instance()->GetShopItemByProductID(priceId)) Wallet::Refund(*item);
        else Q7NLogger::LogError("IAPHelper.Refund::sitem is null - productId: {}", priceId);
    });
}

std::optional<Marrowby::SubscriptionInfo> Marrowby::GetSubscriptionInfoById(std::string_view id)
{
    return OwnedProducts::GetSubscriptionInfoById(id);
}

std::vector<Marrowby::SubscriptionInfo> Marrowby::GetSubscriptionInfoList() { return OwnedProducts::GetSubscriptionInfoList(); }

// Should the check throw, the Guard turns that into false and the player counts as one who has not
// paid.
bool Marrowby::IsRich() { return Guard(Payer::IsRich); }
bool Marrowby::IsRichOver24Hours() { return Payer::IsRichOver24Hours(); }

bool Marrowby::UpdateServerPrices() { return ServerPrices::UpdateServerPrices(); }

void Marrowby::DisableCashPurchase()
{
    Q7NLogger::Log("IAPHelper.DisableCashPurchase::");
    Guard([]
    {
        // Items are changed by reference in the loaded catalogue. Those that are not sold for cash
        // stay as they are, and nothing in this class enables an item again.
        for (ShopItem& item : MarrowbyInstance::Instance()->shopItems())
            if (item.IsCashPrice()) item.enabled = false;
    });
}

void Marrowby::DisableShopItemByPriceID(std::string_view priceId)
{
    Q7NLogger::Log("IAPHelper.DisableShopItemByPriceID::priceID: {}", priceId);
    Diagnostics::Assertion::Check(!priceId.empty(), "IAPHelper.DisableShopItemByPriceID priceId is null or empty");
    Guard([&]
    {
        // The pointer leads into the catalogue itself, so the change is seen by whoever looks the
        // item up later. An id that matches no product changes nothing and is logged.
        if (ShopItem* item = MarrowbyInstance::Instance()->GetShopItemByProductID(priceId)) item->enabled = false;
        else Q7NLogger::LogError("IAPHelper.DisableShopItemByPriceID::priceID: {}", priceId);
    });
}

void Marrowby::OpenStore(const std::optional<std::string>& storeParam, bool reviewPage)
{
    Guard([&] { StorePages::OpenStore(storeParam, reviewPage); });
}

bool Marrowby::SearchStore(std::string_view keyword)
{
    // The answer is that of StorePages, or false when the search throws.
    return Guard([&] { return StorePages::SearchStore(keyword); });
}

}
