/*
 * Carries what offers to go on share: the entry, the shop banners, minimizing, paying with coins
 * and giving up. A derived popup calls BeginOffer on entering and supplies the price, the effect
 * of paying and its warnings. Quitting takes several clicks: the first slides in the warning,
 * later ones ask WarnAgain, and when that has nothing left a last purchase is offered before
 * GiveUp.
 */
#include "game/flow/level_popups/ContinuePopupBase.h"

#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/economy/shop/bundle_views/BannerStrip.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/ui/animations/CustomPopupAnimations.h"
#include "platform/store/Wallet.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NPlatform::Store::Wallet;

REGISTER(ContinuePopupBase)

/// It slides in over the board, where the player may still be moving sweets: none of that must pay.
static Task<> LetLateMovesPass()
{
    constexpr double slidesIn = 0.4, isSeen = 0.5;
    // Held by the coroutine, so it lifts by itself after 0.9 seconds.
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await Frame.Delay(slidesIn + isSeen);
}

void ContinuePopupBase::BeginOffer(std::string title)
{
    LetLateMovesPass().Start();
    SimpleSound::Play("sfx_outofmovepopup");
    titleText->SetText(std::move(title));
    Guard([&] { UpdateBanner(); });
    // The method is virtual, so a derived popup's own version hears of purchases. OnWillLeave has
    // to remove it again.
    StoreSystem::onShopItemStatusChanged.Add(*this, &ContinuePopupBase::OnShopItemStatusChanged);
}

void ContinuePopupBase::OnWillLeave()
{
    StoreSystem::onShopItemStatusChanged.Remove(*this);
    minimizeText->SetActive(false);
}

void ContinuePopupBase::OnDidLeave()
{
    // Empty when no video was offered.
    if (!chanceInfoZone.empty()) LogHelper::RemoveChanceProcessIfExist(chanceInfoZone);
}

void ContinuePopupBase::OnShopItemStatusChanged(std::string) { UpdateBanner(); }

/// The banners lie where the hint at the level would be.
void ContinuePopupBase::UpdateBanner()
{
    const bool hasBanner = bundleBanners->Redraw() > 0;
    minimizeText->SetActive(!hasBanner && !minimized);
    if (hasBanner) bundleBanners->BeginAutoSwipe();
}

void ContinuePopupBase::OnClickMinimize()
{
    minimized = !minimized;
    curtainMotion = ScaleTo(*curtain, minimized ? 3 : 1, minimized ? 0.5f : 0.3f).SetEase(EaseKind::Linear);
    if (auto* slide = GetNode().Get<CustomSlideAnimation>(); slide && IsActive())
    {
        // Stops a slide still under way, or a quick second click would leave two motions pulling
        // against each other.
        Tweens::KillTarget(*slide);
        (minimized ? slide->AnimationOut() : slide->AnimationIn()).Start();
    }
    coinBar->SetActive(!minimized);
    minimizeText->SetActive(!minimized && !bundleBanners->IsActive());
    tapToReturnText->SetActive(minimized);
}

void ContinuePopupBase::OnClickPlayOn()
{
    if (!CanTakePayment()) return;
    const int price = Price();
    // With 850 coins and a price of 900 the shop opens and nothing is taken; the offer stays, to
    // be clicked again.
    if (Wallet::GetItemCount(ItemId::Coin) < price) return PopupUtility::Show<StorePopup>();
    if (price > 0 && !Wallet::Use(ItemId::Coin, price, "")) return;
    // Set before the derived popup acts, so quitting is closed off once the coins are gone.
    isPaid = true;
    PlayOnForCoins(price);
}

// ---- giving up

void ContinuePopupBase::HandleEscapeKey()
{
    if (!CanEscape()) return;
    SimpleSound::Play("button_click");
    if (minimized) OnClickMinimize(); // who cannot see the offer does not refuse it
    else OnClickQuit();
}

void ContinuePopupBase::OnClickQuit()
{
    if (isPaid) return;
    // Counts from 0: the first click brings the warning, and the second passes 1 to WarnAgain.
    const int earlierClicks = quitClickCount++;
    if (earlierClicks == 0) ActivateWarning().Start();
    else if (!WarnAgain(earlierClicks)) QuitPopupAsync().Start();
}

/// The offer makes way for what giving up would cost.
Task<> ContinuePopupBase::ActivateWarning()
{
    const Q7NModule::Core::ScreenMultiLock lock;
    constexpr float aside = 960, seconds = 0.5f;
    warningRoot->SetActive(true);
    warningRoot->SetLocalPosition({aside, 0});
    Sequence& entry = Sequence::Make();
    entry.Append(MoveLocalTo(*rewardRoot, {-aside, 0}, seconds)).Join(MoveLocalTo(*warningRoot, {}, seconds)).SetTarget(*this);
    // Added before the wait, so the derived popup's steps are part of the same sequence.
    PrepareWarning(entry);
    co_await entry.Ended();
    // The popup may have closed during the slide.
    if (!IsActive()) co_return;
    rewardRoot->SetActive(false);
    // Put back once hidden, so the jump is not seen.
    rewardRoot->SetLocalPosition({});
}

/// Who buys the last offer stays, and can pay with it.
Task<> ContinuePopupBase::QuitPopupAsync()
{
    // The last purchase is offered until one is made; after that the next quit gives up at once.
    if (checkPopup || !co_await BundleHelper::TryBuyOnContinueGame()) GiveUp();
    else checkPopup = true;
}
