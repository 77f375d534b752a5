/*
 * Builds the rows of the economy log, which all pass through MarrowbyTransactionLogger::SendLog,
 * where the order of the columns is fixed. The static helpers make one transaction object per
 * operation, so that its rows share an id. Prices and aliases come from tables in memory that must
 * be filled again in each run, while the stage name and the purchase count are kept in the store.
 */
#include "platform/analytics/commonlog/MarrowbyLogger.h"

#include "engine/core/Words.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/commonlog/CommonLog.h"
#include "platform/analytics/core/AnalyticsUtils.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/Wallet.h"

namespace Q7NModule::CommonLog
{

using Q7NPlatform::Diagnostics::Q7NLogger;
using Q7NPlatform::Store::Wallet;

static constexpr const char* stageNameKey = "MARROWBY_STAGE_NAME_KEY";

std::string MarrowbyStage::StageName() { return Engine::Store::Main().GetString(stageNameKey); }
void MarrowbyStage::SetStageName(std::string_view stageName) { Engine::Store::Main().SetString(stageNameKey, stageName); }

void MarrowbyTransactionLogger::SendInventoryLog(MarrowbyStatus status, std::string_view where, const std::string& itemId, int count) const
{
    // The price is that of the whole count, and the last value is the balance at this moment, or 0
    // while the wallet is not valid.
    SendLog(status, where, itemId, count, MarrowbyLogger::GetTotalPrice(itemId, count),
            Wallet::IsValid() ? Wallet::GetItemCount(itemId) : 0);
}

void MarrowbyTransactionLogger::SendBuyLog(std::string_view where, const std::string& shopItemId,
                                           std::string_view shopItemPriceString) const
{
    // The price text must be readable as a number once trimmed, so " 4.99 " is logged as 4.99.
    // Otherwise an error is logged and no row is sent.
    if (float price = 0; Engine::FromText(price, Engine::Trim(shopItemPriceString)))
        SendLog(MarrowbyStatus::BUY, where, shopItemId, 1, price, 0);
    else Q7NLogger::LogError("Cannot Parse shopItemPriceString: {}, {}, {}", where, shopItemId, shopItemPriceString);
}

void MarrowbyTransactionLogger::SendLog(MarrowbyStatus status, std::string_view where, const std::string& itemId, int count,
                                        float totalPrice, int totalCount) const
{
    // Only these two kinds of row carry the purchase count; others send 0.
    const bool isPurchase = status == MarrowbyStatus::EARN_IAP || status == MarrowbyStatus::BUY;
    // The place is put in small letters, so "IAP_WEEKEND" and "iap_weekend" count as one, and a
    // negative balance is sent as 0.
    LogHelper::Log(Constants::MarrowbyInfoEventName,
                   {transactionId, status.ToString(), Engine::InSmallLetters(where), MarrowbyStage::StageNameWithSession(),
                    MarrowbyLogger::GetAlias(itemId), count, fmt::format("{:.2f}", totalPrice), std::max(totalCount, 0),
                    isPurchase ? MarrowbyLogger::PurchasingCount() : 0});
}

std::string MarrowbyLogger::GetAlias(const std::string& itemId)
{
    // The check comes first because indexing a map with an unknown key would insert an empty
    // alias.
    return inventoryAliases.contains(itemId) ? inventoryAliases[itemId] : itemId;
}

float MarrowbyLogger::GetTotalPrice(const std::string& itemId, int count)
{
    // An item without a set value is worth 0. With a value of 0.5, three of them give 1.5, sent as
    // "1.50".
    return inventoryValues.contains(itemId) ? inventoryValues[itemId] * float(count) : 0;
}

int MarrowbyLogger::PurchasingCount() { return Engine::Store::Main().GetInt(PurchasingCountKey); }

void MarrowbyLogger::InventoryLog(MarrowbyStatus status, std::string_view where, const std::string& itemId, int count)
{
    MarrowbyTransactionLogger().SendInventoryLog(status, where, itemId, count);
}

void MarrowbyLogger::SendIapLog(std::string_view where, const std::string& shopItemId)
{
    const auto catalogue = Q7NPlatform::Store::MarrowbyInstance::Instance();
    const auto* shopItem = catalogue ? catalogue->GetShopItemByID(shopItemId) : nullptr;
    // Without a catalogue or a matching item it stops here, before the purchase is counted.
    if (!shopItem) return;
    // The count goes up before the rows are sent, so they include this purchase: those of the
    // third one carry 3.
    Engine::Store::Main().SetInt(PurchasingCountKey, PurchasingCount() + 1);
    const MarrowbyTransactionLogger transaction;
    transaction.SendBuyLog(where, shopItemId, shopItem->price);
    // Each reward gets a row of its own, under the same id as the BUY row.
    for (const auto& package : shopItem->rewards)
        transaction.SendInventoryLog(MarrowbyStatus::EARN_IAP, where, package.itemId, package.count);
}

void MarrowbyLogger::ExchangeLog(std::string_view where, const std::string& useItemId, int useCount, const std::string& earnItemId,
                                 int earnCount)
{
    // One object for both rows lets what was spent be matched with what was gained.
    const MarrowbyTransactionLogger transaction;
    transaction.SendInventoryLog(MarrowbyStatus::USE, where, useItemId, useCount);
    transaction.SendInventoryLog(MarrowbyStatus::EARN, where, earnItemId, earnCount);
}

void MarrowbyLogger::ExchangeLogByAd(std::string_view where, const std::string& useItemId, int useCount)
{
    // Both rows have the same item and count, so together they cancel out, while the EARN_AD row
    // still records where the item came from.
    const MarrowbyTransactionLogger transaction;
    transaction.SendInventoryLog(MarrowbyStatus::EARN_AD, where, useItemId, useCount);
    transaction.SendInventoryLog(MarrowbyStatus::USE, where, useItemId, useCount);
}

}
