/*
 * Shows a bundle as a banner inside another popup, either placed there by the popup or made by a
 * BannerStrip. The table below registers the banners for strips: each entry answers with its
 * template when the host is on its list and the bundle may show a banner. The handler then draws
 * the current item, draws again after purchases, and on a tap opens the bundle's popup. The heart
 * bundle differs in that a tap buys it directly.
 */
#include "game/economy/shop/bundle_views/BundleBannerHandler.h"

#include "engine/interface/Button.h"
#include "game/analytics/LogHelper.h"
#include "game/economy/shop/bundle_views/BannerStrip.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"

REGISTER(BundleBannerHandler)
REGISTER(HeartBundleBannerHandler)

static auto StripBanner(int place, BundleType type, const char* templateName, std::vector<BannerStrip::Host> hosts)
{
    // The entry copies the hosts but keeps only the pointer to the template's name, so that has to
    // be a string literal or live as long.
    return ListEntry(BannerStrip::Banners, place, [=](BannerStrip::Host host) -> std::optional<std::string>
    {
        if (std::ranges::count(hosts, host) == 0 || !BundleHelper::CanShowBanner(type)) return std::nullopt;
        return templateName;
    });
}

/// Tickets lead, and the rescue comes before the rest; payers see the pass before it.
static const decltype(StripBanner(0, {}, "", {})) stripBanners[]{
    // The lower place comes first: on the continue popup, Christmas at 1 stands before Rescue at
    // 15 when both can show.
    StripBanner(1, BundleType::Christmas2023, "ChristmasTicketBundleBanner",
                {BannerStrip::Host::ContinuePopup, BannerStrip::Host::ClearPopup}),
    StripBanner(2, BundleType::ValentineTicketBundle, "ValentineTicketBundleBanner", {BannerStrip::Host::ContinuePopup}),
    StripBanner(15, BundleType::Rescue, "RescueBundleBanner", {BannerStrip::Host::ContinuePopup}),
    StripBanner(30, BundleType::Anniversary, "AnniversaryBundleBanner", {BannerStrip::Host::ContinuePopup}),
    StripBanner(31, BundleType::HardLevel, "HardLevelBundleBanner", {BannerStrip::Host::ReadyPopup}),
    StripBanner(32, BundleType::SuperHardLevel, "SuperHardLevelBundleBanner", {BannerStrip::Host::ReadyPopup}),
};

bool BundleBannerHandler::CanShow() const { return BundleHelper::CanShowBanner(bundleType); }

void BundleBannerHandler::Redraw()
{
    // A missing item is only logged. The banner stays as it is, with the plain "Buy" that
    // BundleContents writes in place of a price.
    if (!contents->Show(bundleType)) Q7NLogger::LogWarning("{}: the catalogue has no item for {}", GetNode().Name(), NameOf(bundleType));
}

void BundleBannerHandler::OnEnabled()
{
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string&)
    {
        Redraw(); // any purchase can bring the second tier, at another price
        AppearBannerIfCan();
    });
    // Draws without asking CanShow, since whoever holds or made the banner decides whether it is
    // in sight.
    Redraw();
    if (!GetNode().GetBelow<Button>(true))
        LogHelper::SendAssertLog(ShortName(typeid(*this)) + ".Initialize", GetNode().Name() + " does not have Button!");
}

// A banner that AppearBannerIfCan has switched off hears of no more purchases, so its popup must
// call that again to bring it back.
void BundleBannerHandler::OnDisabled() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

void BundleBannerHandler::OnClick() { BundleHelper::ShowPopup(bundleType); }

void HeartBundleBannerHandler::Redraw()
{
    BundleBannerHandler::Redraw();
    int count = 0;
    // Takes the first coin package: one of 500 shows "500", while a bundle without coins, or no
    // item at all, leaves "0".
    if (const ShopItem* shopItem = BundleHelper::GetShopItem(bundleType))
        if (const auto package = std::ranges::find(shopItem->rewards, ItemId::Coin, &ShopItem::Package::itemId);
            package != shopItem->rewards.end())
            count = package->count;
    coins->SetActive(true);
    coinCountText->SetText(std::to_string(count));
}

void HeartBundleBannerHandler::OnClick()
{
    const ShopItem* shopItem = BundleHelper::GetShopItem(bundleType);
    // The item is looked up anew on each tap, and a bundle that has none by now ends in the fail
    // popup.
    if (!shopItem) return StoreSystem::ShowFailPopup();
    StoreSystem::BuyItem(
        *shopItem, {.where = "HeartBundleBannerHandler", .showGainAnimation = false, .showSuccessPopup = false, .showTheRestLater = true})
        .Start();
}
