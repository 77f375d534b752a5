#pragma once

#include "game/economy/shop/bundle_views/BundleContents.h"

/// A bundle's strip in another popup, which leads to its own. Its template builds on BundleBanner.
class BundleBannerHandler : public Component
{
    DESCRIBE(BundleBannerHandler, Component, bundleType, contents, OnClick)

public:
    bool CanShow() const;
    /// For a popup that holds it itself. A BannerStrip makes those that are on offer, and slides them in.
    void AppearBannerIfCan() { GetNode().SetActive(CanShow()); }
    virtual void OnClick();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    virtual void Redraw();

    BundleType bundleType = BundleType::None;

private:
    Weak<BundleContents> contents;
};

/// Sells at once, and always says how many coins there are, if only 0.
class HeartBundleBannerHandler final : public BundleBannerHandler
{
    DESCRIBE(HeartBundleBannerHandler, BundleBannerHandler, coins, coinCountText)

public:
    void OnClick() override;

protected:
    void Redraw() override;

private:
    Weak<Node> coins;
    Weak<Text> coinCountText;
};
