/*
 * Holds what the bundle controllers share: the tier rule, the match of a purchase to a bundle, and
 * the showing of its popup. A derived class works out whether an opening is due and passes the
 * answer to ForcePopupIf. A purchase enters through OnBuyAnyItem and goes on to the virtual OnBuy
 * if the item belongs to the bundle.
 */
#include "game/economy/shop/bundles/BundleControllerBase.h"

#include "game/economy/shop/bundle_views/BundlePopupBase.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "platform/core/Profile.h"

bool BundleControllerBase::IsTier1() const { return !HasTiers() || !StoreData::IsRich(); }

bool BundleControllerBase::IsMyBundle(std::string_view shopItemId) const
{
    // Both tiers are compared, because the item bought need not be of the tier that IsTier1 picks
    // at this moment.
    return std::ranges::any_of(std::array{row.name, row.secondTierName}, [&](std::string_view name)
    {
        const StoreItemInfo* entry = StoreData::ShopItemInfos(name);
        return entry && entry->shopItemId == shopItemId;
    });
}

void BundleControllerBase::OnBuyAnyItem(std::string_view shopItemId)
{
    if (IsMyBundle(shopItemId)) OnBuy();
}

TimeSpan BundleControllerBase::SinceInstall() { return PlayerPrefsHelper::Now() - Vorteq::Profile::InstallTime(); }

bool BundleControllerBase::IsHolidayGiftOnSale()
{
    return BundleHelper::CanBuy(BundleType::SantaGift) || BundleHelper::CanBuy(BundleType::CupidSecret);
}

Task<bool> BundleControllerBase::ShowPopup() { return PopupUtility::ShowByNameAsync<BundlePopupBase>(std::string(row.popupName), {}); }

Task<> BundleControllerBase::ShowThanks()
{
    if (!PopupUtility::IsOpening<BuySuccessPopup>()) co_await PopupUtility::ShowAsync<BuySuccessPopup>();
}

Task<bool> BundleControllerBase::ForcePopupIf(bool isDue)
{
    if (!isDue) co_return false;
    co_await ShowPopup();
    Data.OnShowForce();
    co_return true;
}

Task<bool> BundleControllerBase::TryBuyPopupAsync()
{
    // Noted before the popup opens, the reverse of ForcePopupIf, so the time since the last forced
    // showing counts from the opening.
    Data.OnShowForce();
    return ShowPopup();
}
