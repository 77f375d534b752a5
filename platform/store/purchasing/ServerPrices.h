#pragma once

#include "platform/store/ShopItem.h"

namespace Q7NPlatform::Store
{

struct ServerPrices
{
    /// The currencies whose signs our fonts have. The others are written with their codes.
    static constexpr std::array<std::string_view, 16> symbolSupportIsoTable{"USD", "CAD", "AUD", "JPY", "EUR", "GBP", "KRW", "RUB",
                                                                            "BRL", "MXN", "CNY", "TWD", "HKD", "INR", "EGP", "TRY"};

    /// Gives each item of the catalogue the app store's price. After a failure those that were set stay.
    static bool UpdateServerPrices();
};

/// On the Amazon store a subscription is neither priced nor sold itself, but through a child product. Unless one is named, it must
/// have exactly one.
struct AmazonStoreSupport
{
    static bool UpdateServerPrice(ShopItem& parentProduct, bool useSymbol, std::string childProductID = "");
    static ShopItem* GetChildShopItem(std::string_view parentProductID, std::string childProductID = "");
};

}
