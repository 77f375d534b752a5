/*
 * Keeps the player's item counts, changes them by gains, uses and refunds, and stores them as a
 * flat JSON list of ids and counts. Records start as copies of catalogue entries: the constructor
 * adds the consumables, and loading then overwrites the counts that the text names. Loading must
 * come before gains, uses and saves, which assert that it has. A gain or use runs in a fixed
 * order: adjust the count, save, raise the event, then report to analytics.
 */
#include "platform/store/WalletInstance.h"

#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/action_events/ActionEventManager.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/json/JsonConverter.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/Wallet.h"

#include <cmath>

namespace Q7NPlatform::Store
{

using AnalyticsBase::ActionEventManager, AnalyticsBase::AnalyticsHelper;
using Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Engine::Json, Engine::JsonArray;

static void AddAmount(InventoryItem& item, int64_t amount)
{
    // The sum is taken in 64 bits, so it cannot overflow before it is clamped. With 3 owned, -5
    // gives 0; a large gain stops one below the marker, so adding does not turn a finite count
    // into an infinite one.
    if (!item.IsInfinite()) item.count = int(std::clamp<int64_t>(item.count + amount, 0, InfiniteCount - 1));
}

// The amount is limited first, because the lowest int has no positive counterpart.
static int Negated(int amount) { return -std::max(amount, -InfiniteCount); }

// Rounds to four decimals: 0.123456 becomes 1234.56, then 1235, then 0.1235.
static float UnitPriceOf(const InventoryItem& item) { return std::nearbyint(item.unitPrice * 10000) / 10000; }

static void CountCoins(const char* actionEvent, const InventoryItem& item, int count)
{
    if (item.id == ActionEventManager::CoinInventoryId()) ActionEventManager::AddPrice(actionEvent, UnitPriceOf(item) * float(count));
}

static void LogItemTransaction(const InventoryItem& item, int count, std::string_view where, bool isBought)
{
    if (where == "restore") return;
    (isBought ? AnalyticsHelper::LogItemBuy : AnalyticsHelper::LogItemEarn)(item.id, count, item.count, where, UnitPriceOf(item));
    CountCoins(AnalyticsBase::Constants::AEO_Events::GAIN_COIN_PRICE, item, count);
}

// FindOrAdd reads the catalogue through the member cntx, which is therefore set before the body
// runs. Nothing is saved here, since the wallet is not loaded yet.
WalletInstance::WalletInstance(MarrowbyInstance& cntx) : cntx(&cntx)
{
    for (const InventoryItem& entry : cntx.inventoryItems())
        if (entry.consumable) FindOrAdd(entry.id);
}

// ---- the stored text

bool WalletInstance::Load()
{
    loadInternal(Engine::Store::Main().GetString(InventoryKey), false);
    return true;
}

bool WalletInstance::LoadFromJson(std::string_view json, bool ignoreChangedEvent)
{
    loadInternal(json, ignoreChangedEvent);
    return Save();
}

/// Whatever converts to a 32-bit number.
static std::optional<int> ReadCount(const Json& json)
{
    if (json.is_string())
    {
        int count = 0;
        return Engine::FromText(count, std::string_view(json.get_string())) ? std::optional(count) : std::nullopt;
    }
    if (!json.is_number()) return std::nullopt;
    // The range is checked before the cast, because converting a double that does not fit an int
    // is undefined. 2.6 is read as 3.
    const double count = std::nearbyint(json.to_number<double>());
    return count >= std::numeric_limits<int>::min() && count <= InfiniteCount ? std::optional(int(count)) : std::nullopt;
}

void WalletInstance::loadInternal(std::string_view json, bool ignoreChangedEvent)
{
    // Set first, so that listeners called below can read and change the wallet. It is set even for
    // text that cannot be read; the counts then stay as they were.
    isLoaded = true;
    const std::optional<std::vector<Json>> list = Q7KXConfig::JsonExtensions::arrayListFromJson(json);
    if (!list) Q7NLogger::LogWarning("Error loading wallet_inventory");

    // Pointers into items stay valid while FindOrAdd appends, because a deque does not move its
    // elements when it grows at the end.
    std::vector<const InventoryItem*> read;
    // Takes the list in pairs: for ["coin",1500,"hammer",3] k is 0, then 2. An id left without a
    // count at the end is logged and skipped. Ids known neither to the wallet nor to the catalogue
    // are dropped, so the next save no longer has them. For an id named twice, the later count
    // stays.
    for (size_t k = 0; list && k < list->size(); k += 2)
    {
        const std::string_view id = (*list)[k].is_string() ? std::string_view((*list)[k].get_string()) : "";
        const std::optional<int> count = k + 1 < list->size() ? ReadCount((*list)[k + 1]) : std::nullopt;
        if (!Find(id) && !cntx->GetInventoryItemByID(id)) Q7NLogger::LogWarning("Wallet.Load ItemID Not Found : {}", id);
        else if (!count) Q7NLogger::LogError("Wallet.Load : the count of {} cannot be read", id);
        else
        {
            InventoryItem& item = FindOrAdd(id);
            item.count = *count;
            read.push_back(&item);
        }
    }
    // Only now, so that a listener who changes something does not store half a wallet.
    if (!ignoreChangedEvent)
        for (const InventoryItem* item : read) Wallet::FireItemChangedEvent(*item, item->count);
    Wallet::FireLoadingDoneEvent();
}

std::string WalletInstance::ToJson() const
{
    JsonArray list;
    for (const InventoryItem& item : inventory())
    {
        list.emplace_back(item.id);
        list.emplace_back(item.count);
    }
    return boost::json::serialize(list);
}

bool WalletInstance::Save() const
{
    if (!Assertion::Check(isLoaded, "Can't Save non initialized Wallet")) return false;
    Engine::Store::Main().SetString(InventoryKey, ToJson());
    return true;
}

// ---- the counts

void WalletInstance::CheckLoaded() const { Assertion::Check(isLoaded, "Accessing Unloaded Wallet"); }

const std::deque<InventoryItem>& WalletInstance::inventory() const
{
    CheckLoaded();
    return items;
}

const InventoryItem* WalletInstance::Get(std::string_view id) const
{
    const auto found = std::ranges::find(inventory(), id, &InventoryItem::id);
    return found == items.end() ? nullptr : &*found;
}

int WalletInstance::GetItemCount(std::string_view id) const
{
    const InventoryItem* item = Get(id);
    return item ? item->count : 0;
}

bool WalletInstance::hasNonConsumable() const
{
    return std::ranges::any_of(items, [](const InventoryItem& item) { return !item.consumable && item.count >= 1; });
}

InventoryItem* WalletInstance::Find(std::string_view id)
{
    const auto found = std::ranges::find(items, id, &InventoryItem::id);
    return found == items.end() ? nullptr : &*found;
}

InventoryItem& WalletInstance::FindOrAdd(std::string_view id)
{
    if (InventoryItem* owned = Find(id)) return *owned;
    const InventoryItem* entry = cntx->GetInventoryItemByID(id);
    if (!entry) Q7NLogger::LogError("Inventory Item Not Found : {}", id);
    // The copy brings the catalogue's starting count along. An unknown id still gets a bare
    // record, so what was gained under it is not lost.
    InventoryItem& item = items.emplace_back(entry ? *entry : InventoryItem{.id = std::string(id), .hidden = false});
    if (item.count < 0) item.count = InfiniteCount;
    return item;
}

// ---- changes

void WalletInstance::Changed(const InventoryItem& item, int amount) const
{
    // Saved first, so a listener finds the store up to date. The amount passed on is the one asked
    // for, not what clamping left of it.
    if (isLoaded) Save();
    Wallet::FireItemChangedEvent(item, amount);
}

void WalletInstance::Gain(const ShopItem& newItem, std::string_view where)
{
    CheckLoaded();
    Q7NLogger::Log("wallet.Gain : {}", newItem.id);
    for (const ShopItem::Package& pkg : newItem.rewards) ProcessPackageGain(pkg, where);
}

void WalletInstance::ProcessPackageGain(const ShopItem::Package& pkg, std::string_view where)
{
    InventoryItem& item = FindOrAdd(pkg.itemId);
    // Infinity is assigned rather than added, since AddAmount stops short of it. A finite package
    // leaves an item that is already infinite as it is.
    if (pkg.IsInfinite()) item.count = pkg.count;
    else AddAmount(item, pkg.count);
    Changed(item, pkg.count);
    LogItemTransaction(item, pkg.count, where, where == "iap" || where == "recovery");
}

void WalletInstance::Gain(std::string_view inventoryItemId, int count, std::string_view where)
{
    CheckLoaded();
    Q7NLogger::Log("wallet.Gain : {}  count:{}", inventoryItemId, count);
    InventoryItem& item = FindOrAdd(inventoryItemId);
    AddAmount(item, count);
    Changed(item, count);
    LogItemTransaction(item, count, where, where == "iap");
}

bool WalletInstance::Use(std::string_view id, int count, std::string_view where)
{
    CheckLoaded();
    InventoryItem* item = Find(id);
    if (!item) Q7NLogger::LogError("Wallet Error : Use of non-existing item [{}]", id);
    // An infinite item is neither reduced, saved nor reported. For a finite one only zero is
    // refused: using 5 of 3 leaves 0 and returns true, while the event carries -5 and analytics
    // gets 5.
    if (!item || item->count == 0) return false;
    if (item->IsInfinite()) return true;
    AddAmount(*item, Negated(count));
    Changed(*item, Negated(count));
    Assertion::Check(where != "iap", "WalletInstance.Use where is iap!!");
    if (where == "restore_expired") return true; // a subscription that has run out is no spending
    AnalyticsHelper::LogItemUse(item->id, count, item->count, where, UnitPriceOf(*item));
    CountCoins(AnalyticsBase::Constants::AEO_Events::USE_COIN_PRICE, *item, count);
    return true;
}

void WalletInstance::Refund(const ShopItem& newItem)
{
    CheckLoaded();
    Q7NLogger::Log("wallet.Refund : {}", newItem.id);
    for (const ShopItem::Package& pkg : newItem.rewards)
    {
        InventoryItem* item = Find(pkg.itemId);
        if (!item) continue;
        // A finite refund takes the amount back, down to zero. An infinite one returns to the
        // catalogue's starting count, as the purchase overwrote the count before it.
        if (!pkg.IsInfinite()) AddAmount(*item, -pkg.count);
        else if (const InventoryItem* entry = cntx->GetInventoryItemByID(pkg.itemId)) item->count = entry->count;
        Changed(*item, Negated(pkg.count));
    }
}

void WalletInstance::MigrationFromBalanceToInventory(std::string_view inventoryItemId)
{
    CheckLoaded();
    InventoryItem* item = Find(inventoryItemId);
    if (!item)
        return Q7NLogger::LogError("MigrationFromBalanceToInventory : you must prepare Inventory Item at Context _ Id : {}",
                                   inventoryItemId);
    if (item->count != 0)
        return Q7NLogger::Log("MigrationFromBalanceToInventory : inventoryItemId Already exist _ now count is : {}", item->count);
    Assertion::Check(item->consumable, "MigrationFromBalaceToInventory : plz set GameMoney's consumable to true ");
    // An old negative balance ends as 0. The result is saved directly, without the changed event
    // that a gain raises.
    AddAmount(*item, Engine::Store::Main().GetInt(BalanceKey));
    if (isLoaded) Save();
}

}
