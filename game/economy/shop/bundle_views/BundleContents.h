#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/economy/shop/bundles/BundleType.h"
#include "game/economy/shop/store/StoreData.h"

/// What a bundle's popup and its banner both show of the tier that is on offer: name, picture, price, and the StoreItemCounts below its
/// node. A template with a title of its own leaves out titleText.
class BundleContents final : public Component
{
    DESCRIBE(BundleContents, Component, titleText, picture, priceText)

public:
    /// The item that it shows; null when the bundle has none.
    const ShopItem* Show(BundleType bundleType);

private:
    Weak<Text> titleText, priceText;
    Weak<Image> picture;
};
