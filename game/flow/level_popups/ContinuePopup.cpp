#include "game/flow/level_popups/ContinuePopup.h"

#include "game/analytics/LogHelper.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/economy/ads/RewardAdButton.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/shop/bundle_views/BannerStrip.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/flow/level_popups/ContinueInfoDrawer.h"
#include "game/flow/level_popups/ContinueTicketConfirmPopup.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/flow/level_popups/RibbonPopups.h"
#include "game/flow/level_popups/widgets/MissionsHolder.h"
#include "game/levels/CurrentGameData.h"
#include "game/ui/animations/CustomPopupAnimations.h"
#include "match3/play/PlayGameController.h"
#include "platform/store/Wallet.h"

using namespace Custom;
using Q7NPlatform::Store::Wallet;

REGISTER(ContinuePopup)

auto ContinuePopup::Samples() const -> std::vector<Sample>
{
    const auto after = [](int tries, GameEndReason reason, int tickets)
    {
        return Sample({{PlayPageParam::OfLevel(1), reason}}, [=]
        {
            ContinueManager::OnLevelStart(1);
            for (int i = 0; i < tries; ++i) ContinueManager::OnOutOfMoveLevel();
            if (tickets > 0) Wallet::Gain(ItemId::ContinueTicket, tickets, "");
        });
    };
    return {after(0, GameEndReason::MOVE, 0), after(1, GameEndReason::TIME_BOMB, 0), after(4, GameEndReason::MOVE, 1)};
}

// ---- the offer

void ContinuePopup::OnWillEnter()
{
    SimpleSound::Play("sfx_outofmovepopup");
    ContinueManager::OnOutOfMoveLevel();
    continueReward = ContinueManager::GetContinueReward();

    const bool video = Guard(ContinueManager::CanShowVideo);
    const Ptr<ContinueInfoDrawer> drawer = video ? continueVideoDrawer : continueInfoDrawers.at(size_t(continueReward.RewardDrawIndex));
    drawer->GetNode().SetActive(true);
    drawer->DrawData(continueReward, effectRoot);
    continueVideoCoolTimeHandler->SetActive(false);
    ShowWays(video, *firstRewardButton);

    titleText->SetText(OutOfMoveRibbonPopup::TextOf(Param().result.endReason));
    RefreshPlayButton();
    Guard([&] { missionsHolder->UpdateMissions(CurrentGameData::Controller()); });
    Guard([&] { UpdateBanner(); });
    badge.HangIn(GetNode());
    badgeHasToWarn = badge.IsAtStake();
    StoreSystem::onShopItemStatusChanged.Add(*this, &ContinuePopup::OnShopItemStatusChanged);
}

void ContinuePopup::OnWillLeave()
{
    StoreSystem::onShopItemStatusChanged.Remove(*this);
    minimizeText->SetActive(false);
    badge.Disappear().Start();
}

void ContinuePopup::OnDidLeave()
{
    missionsHolder->Clear();
    if (!chanceInfoZone.empty()) LogHelper::RemoveChanceProcessIfExist(chanceInfoZone);
}

/// Coins or a ticket always; a video below them needs room.
void ContinuePopup::ShowWays(bool video, RewardAdButton& videoButton)
{
    panel->SetSize({panel->Size().x, video ? 900.f : 800.f});
    videoButton.GetNode().SetActive(video);
    if (!video) return;
    chanceInfoZone = ContinueManager::GetChanceInfoZone();
    RewardAdHelper::OnExposedRewardAd(chanceInfoZone, How::EVENT_EXPOSURE);
    currentRewardButton = &videoButton;
}

void ContinuePopup::RefreshPlayButton()
{
    hadTicketWhenEnterPopup = ContinueManager::CanContinueByTicket();
    for (const Weak<Node>& button : playOnButtonsWithTicket) button->SetActive(hadTicketWhenEnterPopup);
    for (const Weak<Node>& button : playOnButtonsOrigin) button->SetActive(!hadTicketWhenEnterPopup);
}

// ---- paying

/// Only once, and only while there is a level to go on with.
bool ContinuePopup::CanTakePayment()
{
    if (isPaid) return false;
    if (Assertion::Check(bool(CurrentGameData::PlayController()), "(ContinueManager.ApplyContinueOnController) Cannot find controller!!"))
        return true;
    QuitPopup();
    return false;
}

void ContinuePopup::OnClickPlayOn()
{
    if (!CanTakePayment()) return;
    const int price = continueReward.Cost;
    if (price < 1)
    {
        SendLog("free", 0);
        ContinueManager::OnContinueFree();
    }
    else if (Wallet::GetItemCount(ItemId::Coin) < price) return PopupUtility::Show<StorePopup>();
    else if (Wallet::Use(ItemId::Coin, price, "")) Guard([&] { OnPaidWithCoins(price); });
    else return;
    ContinueGame(continueReward.AddMove, true);
}

void ContinuePopup::OnPaidWithCoins(int price)
{
    using Q7NModule::CommonLog::MarrowbyStatus;
    const std::string place = ContinueManager::PlaceToLog();
    LogHelper::SendGainLog(RewardInfo::Coin(price), MarrowbyStatus::USE, place, Param().transaction);
    LogHelper::SendGainLog(ContinueManager::GainsToLog(continueReward.AddMove), MarrowbyStatus::EARN, place, Param().transaction);
    LogHelper::AddUsedItemOnClearInfoLogger(place + "_coin");
    ContinueManager::OnContinueByCoin(price);
}

void ContinuePopup::SendLog(std::string_view postfix, int coinCount)
{
    const std::string name = fmt::format("continue_{0}_{1}", ContinueManager::TryCount(), postfix);
    LogHelper::SendUseCoinLog(name, coinCount);
    LogHelper::AddUsedItemOnClearInfoLogger(name);
}

void ContinuePopup::OnClickPlayOnTicket()
{
    if (Assertion::Check(Wallet::GetItemCount(ItemId::ContinueTicket) >= 1,
                         "(ContinuePopup.OnClickPlayOnTicket) 티켓이 없는데 티켓 버튼이 노출되었습니다. 확인해주세요."))
        PlayOnTicket().Start();
    else OnClickPlayOn();
}

Task<> ContinuePopup::PlayOnTicket()
{
    if (!co_await PopupUtility::ShowAsync<ContinueTicketConfirmPopup>(continueReward.AddMove)) co_return;
    if (!CanTakePayment() || !Wallet::Use(ItemId::ContinueTicket, 1, "")) co_return;
    Guard(ContinueManager::OnContinueByTicket);
    ContinueGame(continueReward.AddMove, true);
}

void ContinuePopup::ContinueGame(int moveToAddCount, bool addBooster)
{
    isPaid = true;
    if (addBooster)
        Guard([&]
        {
            for (const BoosterIndex index : continueReward.BoosterIndices) BoosterHelper::SelectReadyBooster(index);
            BoosterHelper::ApplyReadyBoosters(false);
        });
    Guard([&] { ContinueManager::ApplyContinueOnController(moveToAddCount); });
    CharacterBoosterHelper::SendContinueLog(Param().result, true, addBooster ? "C" : "P");
    Close(CloseParam::Continued);
}

void ContinuePopup::QuitPopup()
{
    CharacterBoosterHelper::SendContinueLog(Param().result, false, "");
    Close(CloseParam::Quit);
}

void ContinuePopup::OnClickPlayOnVideo()
{
    const Weak<ContinuePopup> self(this);
    const auto onFailure = [button = currentRewardButton]
    {
        if (button) button->RefreshRewardButton();
    };
    RewardAdHelper::ShowVideoAd(chanceInfoZone, [self] { self->OnVideoWatched(); }, [self] { self->Close(CloseParam::Video); }, onFailure);
}

void ContinuePopup::OnVideoWatched()
{
    isPaid = true;
    ContinueManager::OnShowVideo();
    ContinueManager::LogVideoMoves(Param());
    CharacterBoosterHelper::SendContinueLog(Param().result, true, "R");
}

// ---- a look at the board

void ContinuePopup::OnClickMinimize() { TogglePopupMinimize(!minimized); }

void ContinuePopup::TogglePopupMinimize(bool minimize)
{
    minimized = minimize;
    curtainMotion = ScaleTo(*curtain, minimize ? 3 : 1, minimize ? 0.5f : 0.3f).SetEase(EaseKind::Linear);
    if (auto* slide = GetNode().Get<CustomSlideAnimation>(); slide && IsActive())
    {
        Tweens::KillTarget(*slide);
        (minimize ? slide->AnimationOut() : slide->AnimationIn()).Start();
    }
    coinBar->SetActive(!minimize);
    minimizeText->SetActive(!minimize && !bundleBanners->IsActive());
    tapToReturnText->SetActive(minimize);
}
