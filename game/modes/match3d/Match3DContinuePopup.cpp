#include "game/modes/match3d/Match3DContinuePopup.h"

#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"
#include "game/economy/shop/bundle_views/BannerStrip.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/rewards/Stake.h"
#include "game/ui/animations/CustomPopupAnimations.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NPlatform::Store::Wallet;

REGISTER(Match3DContinuePopup)

int Match3DContinueOffer::Cost() const { return number == 1 ? 300 : number == 2 ? 500 : 700; }

auto Match3DContinuePopup::Samples() const -> std::vector<Sample>
{
    return {Match3DContinueOffer{{.isTrayFull = true}, 1}, Match3DContinueOffer{{.isTimeOver = true}, 2},
            Match3DContinueOffer{{true, true}, 3}};
}

void Match3DContinuePopup::OnWillEnter()
{
    SimpleSound::Play("sfx_outofmovepopup");
    isPaid = false;
    quitClickCount = 0;
    titleText->SetText(Localized(Param().reason.isTrayFull ? "Out of Space!" : "Out of Time!"));
    price->SetText(std::to_string(Param().Cost()));
    outOfSpaceRoot->SetActive(Param().reason.isTrayFull);
    outOfTimesRoot->SetActive(Param().reason.isTimeOver);
    rewardRoot->SetActive(true);
    warningRoot->SetActive(false);
    TogglePopupMinimize(false);
    Guard([&] { UpdateBanner(); });
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string&) { UpdateBanner(); });
}

void Match3DContinuePopup::OnWillLeave() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

void Match3DContinuePopup::UpdateBanner()
{
    const bool hasBanner = bundleBanners->Redraw() > 0;
    minimizeText->SetActive(!hasBanner && !minimized);
    if (hasBanner) bundleBanners->BeginAutoSwipe();
}

void Match3DContinuePopup::TogglePopupMinimize(bool minimize)
{
    const bool isOther = std::exchange(minimized, minimize) != minimize;
    curtainMotion = ScaleTo(*curtain, minimize ? 3 : 1, minimize ? 0.5f : 0.3f).SetEase(EaseKind::Linear);
    if (auto* slide = GetNode().Get<CustomSlideAnimation>(); isOther && slide && IsActive())
    {
        Tweens::KillTarget(*slide);
        (minimize ? slide->AnimationOut() : slide->AnimationIn()).Start();
    }
    coinBar->SetActive(!minimize);
    minimizeText->SetActive(!minimize && !bundleBanners->IsActive());
    tapToReturnText->SetActive(minimize);
}

// ---- paying

void Match3DContinuePopup::OnClickPlayOn()
{
    const int cost = Param().Cost();
    if (isPaid) return;
    if (Wallet::GetItemCount(ItemId::Coin) < cost) return PopupUtility::Show<StorePopup>();
    if (!Wallet::Use(ItemId::Coin, cost, "")) return;
    isPaid = true;
    GameSave::Stake::Add(RewardInfo::Coin(cost)); // until he plays on
    const std::string place = fmt::format("continue_zoziririd_{}", Param().number);
    LogHelper::SendGainLog(RewardInfo::Coin(cost), Q7NModule::CommonLog::MarrowbyStatus::USE, place);
    LogHelper::AddUsedItemOnClearInfoLogger(place + "_coin");
    Close(true);
}

// ---- giving up

void Match3DContinuePopup::HandleEscapeKey()
{
    if (!CanEscape()) return;
    if (minimized) OnClickMinimize(); // no warning goes unseen
    else OnClickQuit();
}

void Match3DContinuePopup::OnClickQuit()
{
    if (isPaid) return;
    if (quitClickCount++ == 0) ActivateWarning().Start();
    else QuitPopupAsync().Start();
}

/// The offer makes way for what giving up would cost.
Task<> Match3DContinuePopup::ActivateWarning()
{
    const Q7NModule::Core::ScreenMultiLock lock;
    constexpr float aside = 960, seconds = 0.5f;
    warningRoot->SetActive(true);
    warningRoot->SetLocalPosition({aside, 0});
    goHeart->SetActive(!HeartSystemHelper::IsInfinityTime());
    co_await Sequence::Make()
        .Append(MoveLocalTo(*rewardRoot, {-aside, 0}, seconds))
        .Join(MoveLocalTo(*warningRoot, {}, seconds))
        .SetTarget(*this)
        .Ended();
    if (!IsActive()) co_return;
    rewardRoot->SetActive(false);
    rewardRoot->SetLocalPosition({});
}

/// Who buys the last offer stays, and can pay with it.
Task<> Match3DContinuePopup::QuitPopupAsync()
{
    if (checkPopup || !co_await BundleHelper::TryBuyOnContinueGame()) Close(false);
    else checkPopup = true;
}

}
