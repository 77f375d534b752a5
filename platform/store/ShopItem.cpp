/*
 * Answers what a shop screen needs to know of a catalogue record: whether it can be bought now,
 * which price to show, and what an action item triggers. Ownership is looked up in the wallet
 * through the first reward. A price from the app store is kept both in the record and in the
 * persistent store, so that a later run can show it before the app store has answered.
 */
#include "platform/store/ShopItem.h"

#include "engine/core/Words.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/store/Wallet.h"

namespace Q7NPlatform::Store
{

using Diagnostics::Q7NLogger;

const InventoryItem* ShopItem::Package::GetItem() const { return Wallet::Get(itemId); }

bool ShopItem::IsSellable() const
{
    if (!enabled) return false;
    const InventoryItem* owned = rewards.at(0).GetItem();
    // No wallet record means that the player has none yet, so it can be sold. A consumable sells
    // again and again, anything else only while its count is 0.
    return !owned || (!owned->IsInfinite() && (owned->consumable || owned->count == 0));
}

bool ShopItem::IsInfinite() const
{
    if (rewards.empty()) Q7NLogger::LogError("ShopItem \"{}\" rewards is not set", id);
    return !rewards.empty() && rewards.front().IsInfinite();
}

std::string ShopItem::GetPriceString() const
{
    if (!Engine::IsBlank(serverPrice)) return serverPrice;
    if (!Engine::Store::Main().HasKey(ServerPriceKey())) return "$ " + price;
    return serverPrice = Engine::Store::Main().GetString(ServerPriceKey());
}

void ShopItem::SetServerPrice(std::string sPrice)
{
    serverPrice = std::move(sPrice);
    Engine::Store::Main().SetString(ServerPriceKey(), serverPrice);
}

using Halves = std::optional<std::pair<std::string, std::string>>;

/// Nothing unless the mark stands in it exactly once.
static Halves SplitInTwo(const std::string& text, char mark)
{
    if (std::ranges::count(text, mark) != 1) return std::nullopt;
    return std::pair(text.substr(0, text.find(mark)), text.substr(text.find(mark) + 1));
}

static std::string MalformedAction(const ShopItem& item)
{
    Q7NLogger::LogError("Action ShopItem \"{}\" PriceID is mal formrmed \n Valid Format : [ButtonName]@[GameObjectName].[MessageToSend]",
                        item.id);
    return "";
}

std::string ShopItem::GetBuyButtonName() const
{
    if (!IsActionPrice()) return "buy";
    const Halves halves = SplitInTwo(productId, '@');
    return halves ? halves->first : MalformedAction(*this);
}

std::string ShopItem::GetActionTarget() const
{
    if (!IsActionPrice()) return "buy";
    Halves halves = SplitInTwo(productId, '@');
    if (halves) halves = SplitInTwo(halves->second, '.');
    return halves ? halves->first : MalformedAction(*this);
}

std::string ShopItem::GetActionMethod() const
{
    if (!IsActionPrice()) return "buy";
    const Halves halves = SplitInTwo(productId, '.');
    return halves ? halves->second : MalformedAction(*this);
}

}
