/*
 * Copies the app store's prices into the catalogue's items as finished texts. UpdateServerPrices
 * goes through the store's products, finds the item of each and sets its price, then on the
 * Windows and Amazon stores may replace that text by one from another source. The Amazon functions
 * turn a subscription into its single child product, one to read the child's price, the other to
 * find the item to pay for. Marrowby::OnPricesNamed is called only once the whole list has gone
 * through.
 */
#include "platform/store/purchasing/ServerPrices.h"

#include "engine/core/Words.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/store/Marrowby.h"
#include "platform/store/MarrowbyInstance.h"

#include <boost/algorithm/string/replace.hpp>
#include <fmt/ranges.h>

namespace Q7NPlatform::Store
{

using Core::ApplicationUtil, Diagnostics::Q7NLogger;
using Engine::Purchasing::AppStore, Engine::Purchasing::Product;

static std::string PriceText(const Product& product, bool useSymbol)
{
    if (useSymbol) return product.localizedPriceString;
    std::string price = fmt::to_string(product.localizedPrice);
    // Only a single digit after the point is padded: 4.99, 12 and 120 stay as they are.
    if (price.size() > 2 && price[price.size() - 2] == '.') price += '0'; // 4.5 is written 4.50
    return product.isoCurrencyCode + " " + price;
}

/// The Windows store sometimes gives only a text.
static std::string PriceTextWithoutSign(const Product& product)
{
    std::string text(Engine::Trim(product.localizedPriceString));
    // Must come before the filter below, which works byte by byte: it would drop the bytes of
    // these blanks, and 1 234 would become 1234.
    for (const char* blank : {"\u00A0", "\u202F"}) boost::replace_all(text, blank, " "); // they part the thousands
    // The bytes of a sign such as ฿ are neither capitals nor digits, so THB with "฿1,234.50" gives
    // "THB 1,234.50". The parameter is unsigned because isupper and its kin are undefined for
    // negative values.
    std::erase_if(text, [](unsigned char c)
    { return !std::isupper(c) && !std::isdigit(c) && !std::isspace(c) && c != '.' && c != ',' && c != '+'; });
    return fmt::format("{} {}", product.isoCurrencyCode, text);
}

bool ServerPrices::UpdateServerPrices()
{
    try
    {
        for (const Product& product : AppStore::Get().Products())
        {
            ShopItem* item = MarrowbyInstance::Instance()->GetShopItemByID(product.definition.id);
            // One product unknown to the catalogue ends the whole run: those after it get no
            // price.
            if (!item) throw std::out_of_range("the catalogue has no item " + product.definition.id);
            const bool supported = std::ranges::count(symbolSupportIsoTable, product.isoCurrencyCode) > 0;
            item->SetServerPrice(PriceText(product, supported));
            // Without a number PriceText has just written a 0, so the store's text replaces it.
            // Where the sign is supported, that text is in use already.
            if (ApplicationUtil::IsRuntimeWindowsStore() && !supported && product.localizedPrice == 0)
                item->SetServerPrice(PriceTextWithoutSign(product));
            else if (ApplicationUtil::IsRuntimeAmazonStore() && item->productType == ProductType::Subscription)
                AmazonStoreSupport::UpdateServerPrice(*item, supported);
        }
        Marrowby::OnPricesNamed();
        return true;
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("IAPHelper.UpdateServerPrices::exception.Message: {}", failure.what());
        return false;
    }
}

bool AmazonStoreSupport::UpdateServerPrice(ShopItem& parentProduct, bool useSymbol, std::string childProductID)
{
    return Engine::Guard([&]
    {
        const std::vector ids = childProductID.empty() ? MarrowbyInstance::Instance()->GetChildProductIDs(parentProduct.productId)
                                                       : std::vector{childProductID};
        if (ids.size() != 1)
        {
            Q7NLogger::LogWarning(
                "There is not one child id corresponding to the parent id({0}), so it is not possible to specify which child price to use for UpdateServerPrice.\nThe parent id({0})'s server price will set to 0\nchildProductIDs: {1}",
                parentProduct.productId, fmt::join(ids, ","));
            return false;
        }
        const std::vector<Product>& products = AppStore::Get().Products();
        // The child is looked up by its storeSpecificId, while UpdateServerPrices matches items by
        // definition.id.
        const auto child = std::ranges::find(products, ids[0], [](const Product& product) { return product.definition.storeSpecificId; });
        if (child == products.end()) throw std::out_of_range("the store has no product " + ids[0]);
        parentProduct.SetServerPrice(PriceText(*child, useSymbol));
        return true;
    });
}

// Null when there is not exactly one child. A child that is named is looked up without asking for
// the parent's children.
ShopItem* AmazonStoreSupport::GetChildShopItem(std::string_view parentProductID, std::string childProductID)
{
    return Engine::Guard([&]() -> ShopItem*
    {
        const std::vector ids =
            childProductID.empty() ? MarrowbyInstance::Instance()->GetChildProductIDs(parentProductID) : std::vector{childProductID};
        if (ids.size() == 1) return MarrowbyInstance::Instance()->GetShopItemByProductID(ids[0]);
        Q7NLogger::LogError(
            "There is not one child id corresponding to the parent id({}), so it is not possible to specify which child product to pay for.\nchildProductIDs: {}",
            parentProductID, fmt::join(ids, ","));
        return nullptr;
    });
}

}
