#include "platform/store/ShopItem.h"

#include "platform/store/Wallet.h"

namespace Q7NPlatform::Store
{

const InventoryItem* ShopItem::Package::GetItem() const { return Wallet::Get(itemId); }

}
