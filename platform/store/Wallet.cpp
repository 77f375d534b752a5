/*
 * Forwards wallet operations to the one current WalletInstance and answers neutrally when there is
 * none. The calls go through OnCurrent, which fetches the instance and runs the operation under a
 * guard, so callers need no null check of their own. In the other direction, the instance reports
 * its changes through the two Fire methods, which raise the events that listeners subscribe to.
 */
#include "platform/store/Wallet.h"

#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Store
{

using namespace Engine;

/// The neutral answer without a wallet, or when the operation fails.
template <class Operation> static auto OnCurrent(Operation operation, std::source_location where = std::source_location::current())
{
    using Result = std::invoke_result_t<Operation, WalletInstance&>;
    const Ptr<WalletInstance> wallet = Wallet::current();
    return wallet ? Guard([&] { return operation(*wallet); }, where) : Result();
}

Ptr<WalletInstance> Wallet::current()
{
    Diagnostics::Assertion::Check(bool(wallet), "Wallet.current is null");
    return wallet;
}

void Wallet::SetCurrent(Ref<WalletInstance> value)
{
    // The outgoing wallet is stored before it is replaced. One that was never loaded is passed
    // over, since its Save would refuse anyway.
    if (IsValid()) wallet->Save();
    wallet = std::move(value);
}

const InventoryItem* Wallet::Get(std::string_view id)
{
    return OnCurrent([&](WalletInstance& owned) { return owned.Get(id); });
}

int Wallet::GetItemCount(std::string_view id)
{
    return OnCurrent([&](WalletInstance& owned) { return owned.GetItemCount(id); });
}

const std::deque<InventoryItem>* Wallet::inventory()
{
    return OnCurrent([](WalletInstance& owned) { return &owned.inventory(); });
}

bool Wallet::hasNonConsumable() { return OnCurrent(std::mem_fn(&WalletInstance::hasNonConsumable)); }

bool Wallet::Gain(const ShopItem& newItem, std::string_view where)
{
    // Gain returns nothing, so the comma supplies true; false then means that no wallet took it or
    // that the operation failed.
    return OnCurrent([&](WalletInstance& owned) { return owned.Gain(newItem, where), true; });
}

bool Wallet::Gain(std::string_view inventoryItemId, int count, std::string_view where)
{
    return OnCurrent([&](WalletInstance& owned) { return owned.Gain(inventoryItemId, count, where), true; });
}

bool Wallet::Use(std::string_view id, int count, std::string_view where)
{
    return OnCurrent([&](WalletInstance& owned) { return owned.Use(id, count, where); });
}

bool Wallet::Refund(const ShopItem& newItem)
{
    return OnCurrent([&](WalletInstance& owned) { return owned.Refund(newItem), true; });
}

void Wallet::MigrationFromBalanceToInventory(std::string_view inventoryItemId)
{
    OnCurrent([&](WalletInstance& owned) { owned.MigrationFromBalanceToInventory(inventoryItemId); });
}

bool Wallet::LoadFromJson(std::string_view json, bool ignoreChangedEvent)
{
    return OnCurrent([&](WalletInstance& owned) { return owned.LoadFromJson(json, ignoreChangedEvent); });
}

std::string Wallet::ToJson() { return OnCurrent(std::mem_fn(&WalletInstance::ToJson)); }

bool Wallet::Save() { return OnCurrent(std::mem_fn(&WalletInstance::Save)); }

void Wallet::FireItemChangedEvent(const InventoryItem& item, int count)
{
    // Tests the member directly instead of calling current(), which would log an error: a wallet
    // that loads before the first SetCurrent simply raises no event.
    if (wallet) itemChangedCallback(item, count);
}

void Wallet::FireLoadingDoneEvent()
{
    if (wallet) loadingDoneCallback();
}

}
