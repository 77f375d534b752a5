/*
 * Loads the catalogue, opens the wallet on it and then connects to the app store in the
 * background. The order matters: the wallet is built from the catalogue, and the connection is
 * tried only once the wallet has loaded. Pausing the app saves the wallet and resuming tries the
 * connection again. The lookups search the loaded catalogue and serve the rest of the store code.
 */
#include "platform/store/MarrowbyInstance.h"

#include "engine/core/Program.h"
#include "engine/resources/Resources.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/store/Marrowby.h"
#include "platform/store/purchasing/IapUtils.h"
#include "platform/store/Wallet.h"

namespace Q7NPlatform::Store
{

using namespace Engine;
using Diagnostics::Assertion, Diagnostics::Q7NLogger;

// The constructor of this static object registers the module, so no other code has to create it.
static const AtStart addsTheStore(StartStage::BeforeFirstScene, [] { Vorteq::Module::AddModuleContext(*New<MarrowbyInstance>()); },
                                  Vorteq::Module::Store);

void MarrowbyInstance::Initialize()
{
    Q7NLogger::Log("q7nplatform.store :: MarrowbyContext Awake Start");
    // Without a catalogue and a loaded wallet there is no listener and no connection, so a later
    // resume does not try again either.
    if (!OpenWallet()) return;
    Base::ApplicationEventHelper::AddListener(*this);
    Q7NLogger::Log("q7nplatform.store :: MarrowbyContext Awake End");
    Connect();
}

void MarrowbyInstance::Connect()
{
    // One attempt runs at a time, and none after the store is initialized. This makes it fine to
    // call on every resume.
    if (connecting.IsDone() && !Marrowby::IsInitialized()) connecting = InitMarrowby();
}

Task<> MarrowbyInstance::InitMarrowby()
{
    co_await Frame.Next();
    Q7NLogger::Log("q7nplatform.store :: Q7NPlatform.Store.MarrowbyInstance InitMarrowby Start");
    while (!IapUtils::HasNetwork()) co_await Frame.Delay(1);
    // A failed start ends the task, which lets Connect begin a new one at the next resume. Prices
    // and restored purchases need an initialized store, so they come after this.
    if (!(co_await Marrowby::Initialize()).ok) co_return;
    Marrowby::UpdateServerPrices();
    if (Core::ApplicationUtil::IsRuntimeGoogleStore()) co_await Marrowby::Restore();
    Q7NLogger::Log("q7nplatform.store :: Q7NPlatform.Store.MarrowbyInstance InitMarrowby End");
}

bool MarrowbyInstance::OpenWallet()
{
    // A catalogue that cannot be parsed throws in LoadScriptable, and the Guard makes that false,
    // the same as a missing one.
    const bool hasCatalogue = Guard([&] { return LoadScriptable(); });
    // Set even when the catalogue is missing, so that Instance() leads here; lookups then find no
    // items.
    instance = Ref<MarrowbyInstance>(this);
    if (!hasCatalogue) return false;
    // The wallet is made current before it loads, and its Load decides whether Initialize goes on.
    Wallet::SetCurrent(New<WalletInstance>(*this));
    return Wallet::current()->Load();
}

bool MarrowbyInstance::LoadScriptable()
{
    const Ref<TextAsset> asset = Resources::Load<TextAsset>("MarrowbyScriptable");
    if (!Assertion::Check(bool(asset), "MarrowbyScriptable리소스를 로드할 수 없습니다. Platform 가이드에 따라 생성되었는지 확인해주세요."))
        return false;
    FromJson(scriptable, ParseJson(asset->text));
    return true;
}

/// Each change is stored already; a player who has changed nothing keeps the counts that he began with, whatever later versions give.
void MarrowbyInstance::SaveWallet()
{
    if (Wallet::IsValid()) Wallet::Save();
}

void MarrowbyInstance::OnApplicationPause(bool paused)
{
    if (paused) SaveWallet();
    else Connect();
}

const InventoryItem* MarrowbyInstance::GetInventoryItemByID(std::string_view id) const
{
    Assertion::Check(!id.empty(), "MarrowbyInstance.GetInventoryItemByID id instance is null or empty");
    const auto found = std::ranges::find(scriptable.inventoryItems, id, &InventoryItem::id);
    // The pointer leads into the vector and holds only as long as the catalogue's items are not
    // replaced.
    return found == scriptable.inventoryItems.end() ? nullptr : &*found;
}

// The member pointer names the field to compare, so one search serves both kinds of id. An empty
// value is turned away first, as it would match an item whose field is blank. Of several matches
// the first in the catalogue wins.
ShopItem* MarrowbyInstance::FindShopItem(std::string_view value, std::string ShopItem::* member, std::string_view caller)
{
    if (value.empty())
    {
        Q7NLogger::LogError("MarrowbyInstance.{} id instance is null or empty", caller);
        return nullptr;
    }
    const auto found = std::ranges::find(scriptable.shopItems, value, member);
    return found == scriptable.shopItems.end() ? nullptr : &*found;
}

ShopItem* MarrowbyInstance::GetShopItemByID(std::string_view id) { return FindShopItem(id, &ShopItem::id, "GetShopItemByID"); }

ShopItem* MarrowbyInstance::GetShopItemByProductID(std::string_view id)
{
    return FindShopItem(id, &ShopItem::productId, "GetShopItemByProductID");
}

// A price id is the same as a product id here; only the name in the log differs.
ShopItem* MarrowbyInstance::GetShopItemByPriceID(std::string_view id)
{
    return FindShopItem(id, &ShopItem::productId, "GetShopItemByPriceID");
}

std::vector<std::string> MarrowbyInstance::GetChildProductIDs(std::string_view parentProductId)
{
    Assertion::Check(!parentProductId.empty(), "MarrowbyInstance.GetChildProductIDs parentProductId instance is null or emtpy");
    // Children name their parent by shop id, while callers use product ids, so the parent is
    // looked up first. If "p1" belongs to the item "pack", the result is the product ids of items
    // whose parentId is "pack". An unknown parent throws; one without children gives an empty
    // list.
    const ShopItem* parent = GetShopItemByProductID(parentProductId);
    if (!parent) throw std::invalid_argument(fmt::format("the catalogue has no product {}", parentProductId));
    std::vector<std::string> ids;
    for (const ShopItem& item : scriptable.shopItems)
        if (item.parentId == parent->id) ids.push_back(item.productId);
    return ids;
}

}
