/*
 * Runs the popup of a bundle from its opening to the purchase. On entering it listens for changes
 * of shop items and then loads the item on offer, closing when there is none. A tap on buy starts
 * the purchase without waiting for its end; the popup learns of success through the listener,
 * which leads to OnAfterGiveReward and closes it with true. The feedback setting and the place
 * where the popup stands decide how the goods are shown.
 */
#include "game/economy/shop/bundle_views/BundlePopupBase.h"

#include "engine/drawing/Canvas.h"
#include "game/analytics/LogHelper.h"
#include "game/app/SwitchSceneManager.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StoreItemCount.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"
#include "game/ui/effects/BackgroundEffects.h"

REGISTER(BundlePopupBase)

std::string BundlePopupBase::GetName() const { return GetNode().Name(); }

auto BundlePopupBase::Samples() const -> std::vector<Sample>
{
    // Copies the type instead of holding the popup, so a sample can run without the one that
    // listed it.
    const auto onSale = [type = bundleType] { BundleHelper::GetController(type)->Pretend(); };
    const auto withSecondTier = [type = bundleType, onSale]
    {
        // The order matters: the offer has to be on before a purchase is recorded for it, and that
        // purchase is what brings up the second tier.
        onSale();
        StoreData::SetIsRich(true);
        BundleHelper::GetController(type)->OnBuy();
    };
    const auto controller = BundleHelper::GetController(bundleType);
    if (!controller) return {}; // it closes at once
    if (!controller->HasTiers()) return {Sample({}, onSale)};
    return {Sample({}, onSale), Sample({}, withSecondTier)};
}

void BundlePopupBase::OnWillEnter()
{
    BundleHelper::OnShowPopup(bundleType);
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string& id)
    {
        if (shopItem && shopItem->id == id) OnAfterGiveReward(); // also when it was approved only now: it must not be sold twice
    });
    InitializeBundleDetails();
    // One above the popup's own canvas, so with an order of 20 the snow falls at 21, in front of
    // it.
    if (snowEffect) snowEffect->SetSnowEffect(Canvas()->GetSortingLayer(), Canvas()->SortingOrder() + 1);
}

void BundlePopupBase::OnWillLeave() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

void BundlePopupBase::InitializeBundleDetails()
{
    // Set only on opening. If another tier comes up meanwhile, the player still buys the one whose
    // price is on display.
    shopItem = contents->Show(bundleType);
    if (!shopItem)
    {
        LogHelper::SendVerboseLog("BundlePopupBase.InitializeBundleDetails : shopItem is null");
        return Close();
    }
    if (!GetNode().GetBelow<StoreItemCount>(true)) LogHelper::SendVerboseLog("BundlePopupBase.UpdatteRewards : itemCounts is null");
}

bool BundlePopupBase::ShowGainAnimation()
{
    const PageType page = SwitchSceneManager::ShownPage();
    return page == PageType::Level || page == PageType::Play;
}

bool BundlePopupBase::ShowSuccessPopupOnBuy() const
{
    if (feedback == Feedback::Later || feedback == Feedback::None) return false;
    // Above the continue popup, outside the lobby and levels and with no shop open, ThanksOrLater
    // gives false and TicketThanksOrLater gives true.
    return feedback == Feedback::Thanks || ShowGainAnimation() || PopupUtility::IsOpening<StorePopup>() ||
           (feedback == Feedback::TicketThanksOrLater && PopupUtility::IsOpening("ContinuePopup"));
}

void BundlePopupBase::OnClickBuy()
{
    if (shopItem) Buy();
}

void BundlePopupBase::Buy()
{
    Q7NLogger::Log("Called {}:Buy()", GetName());
    // Asked once for both flags, so thanks and a later showing exclude each other. With
    // Feedback::None both are false.
    const bool thanks = ShowSuccessPopupOnBuy();
    StoreSystem::BuyItem(*shopItem, {.where = "iap_" + GetName(),
                                     .showGainAnimation = ShowGainAnimation(),
                                     .showSuccessPopup = thanks,
                                     .showTheRestLater = !thanks && feedback != Feedback::None})
        .Start();
}
