#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/economy/shop/store/StoreData.h"

class IStoreItemListener
{
public:
    virtual ~IStoreItemListener() = default;
    virtual void Buy(const ShopItem& shopItem) = 0;
};

/// A card in the shop. Unless said otherwise, its template may leave out any part.
class StoreItem : public Engine::Component
{
    DESCRIBE(StoreItem, Engine::Component, priceText, emblem, OnClickBuy)

public:
    /// The item is one of the catalogue. A card that is given another card's kind of entry shows the price and throws.
    virtual void InitStoreItem(const ShopItem& item, const StoreItemInfo& info, IStoreItemListener& listener);
    void OnClickBuy();

protected:
    void UpdatePictures(Engine::Ptr<Engine::Image> image, const StoreItemInfo& info);

    const ShopItem* shopItem = nullptr;

private:
    Engine::Weak<Engine::Text> priceText;
    Engine::Weak<Engine::Image> emblem; // for an entry whose shared sprite is only a pile of coins: the picture of its own name
    Engine::Weak<IStoreItemListener> storeItemListener;
};

class StoreItemBundle : public StoreItem
{
    DESCRIBE(StoreItemBundle, StoreItem, bundleTitleText, bundleImage, labelRoot, labelText, labelTextShadow)

public:
    void InitStoreItem(const ShopItem& item, const StoreItemInfo& info, IStoreItemListener& listener) override;

private:
    void UpdateLabel(const StoreBundleInfo& bundleInfo);

    Engine::Weak<Engine::Text> bundleTitleText, labelText, labelTextShadow;
    Engine::Weak<Engine::Image> bundleImage;
    Engine::Weak<Engine::Node> labelRoot;
};

/// It needs both of its parts.
class StoreItemCoin final : public StoreItem
{
    DESCRIBE(StoreItemCoin, StoreItem, coinCountText, coinImage)

public:
    void InitStoreItem(const ShopItem& item, const StoreItemInfo& info, IStoreItemListener& listener) override;

private:
    Engine::Weak<Engine::Text> coinCountText;
    Engine::Weak<Engine::Image> coinImage;
};

class StoreItemAdsFree final : public StoreItem
{
    DESCRIBE(StoreItemAdsFree, StoreItem)
};
