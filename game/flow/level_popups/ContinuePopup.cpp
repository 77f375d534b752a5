/*
 * Shows the offer to go on and takes the payment for it. Entering counts the offer, which fixes
 * its price, drawing and boosters. Coins, a ticket and the pass end in ContinueGame, which applies
 * the offer and closes with Continued. A video is merely booked here: the popup closes with Video,
 * and ContinueManager gives the moves afterwards. Once isPaid is set, the quit button of the base
 * class no longer refuses the offer.
 */
#include "game/flow/level_popups/ContinuePopup.h"

#include "game/analytics/LogHelper.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/economy/ads/RewardAdButton.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/flow/level_popups/ContinueInfoDrawer.h"
#include "game/flow/level_popups/ContinueTicketConfirmPopup.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/flow/level_popups/RibbonPopups.h"
#include "game/flow/level_popups/widgets/MissionsHolder.h"
#include "game/flow/level_popups/WinCheer.h"
#include "game/levels/CurrentGameData.h"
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
            // Entering the popup counts one more offer, so 4 tries here show the fifth one, at
            // 4900.
            for (int i = 0; i < tries; ++i) ContinueManager::OnOutOfMoveLevel();
            if (tickets > 0) Wallet::Gain(ItemId::ContinueTicket, tickets, "");
        });
    };
    Sample close = after(0, GameEndReason::MOVE, 0);
    // Keeps a copy of the old preparation, because the new one replaces it and still has to run it
    // first.
    close.prepare = [lose = close.prepare]
    {
        lose();
        PretendLeft(2);
    };
    return {after(0, GameEndReason::MOVE, 0), close, after(1, GameEndReason::TIME_BOMB, 0), after(4, GameEndReason::MOVE, 1)};
}

// ---- the offer

void ContinuePopup::OnWillEnter()
{
    // Has to come before the reward is read: the price depends on the count that this raises.
    ContinueManager::OnOutOfMoveLevel();
    continueReward = ContinueManager::GetContinueReward();
    BeginOffer(OutOfMoveRibbonPopup::TextOf(Param().result.endReason));

    const bool video = Guard(ContinueManager::CanShowVideo);
    // A video offer has a drawer of its own; otherwise the offer's index picks one, and at()
    // throws if the template has too few.
    const Ptr<ContinueInfoDrawer> drawer = video ? continueVideoDrawer : continueInfoDrawers.at(size_t(continueReward.RewardDrawIndex));
    drawer->GetNode().SetActive(true);
    // The first offer without a video gets another sentence when the level was nearly won. It has
    // to be set before DrawData, which writes it.
    if (const auto level = CurrentGameData::Controller(); level && !video && continueReward.RewardDrawIndex == 0 && WasClose(*level))
        drawer->SetSentence("CONTINUE_OFFER_CLOSE");
    drawer->DrawData(continueReward, effectRoot);
    continueVideoCoolTimeHandler->SetActive(false);
    ShowWays(video, *firstRewardButton);

    RefreshPlayButton();
    if (const std::optional<std::string> bar = LifeBars.FirstAnswer()) Template::Named(*bar)->Make(lifeStatusBar);
    Guard([&] { missionsHolder->UpdateMissions(CurrentGameData::Controller()); });
    badge.HangIn(GetNode());
    badgeHasToWarn = badge.IsAtStake();
    if (ContinueManager::OwesPassMoves()) ContinueGame(0, false); // the pass has come in this very moment
}

void ContinuePopup::OnWillLeave()
{
    ContinuePopupBase::OnWillLeave();
    badge.Disappear().Start();
}

void ContinuePopup::OnDidLeave()
{
    missionsHolder->Clear();
    ContinuePopupBase::OnDidLeave();
}

/// The badge would hang over the level.
void ContinuePopup::OnClickMinimize()
{
    // The base flips the state first, so IsMinimized below already tells the new one.
    ContinuePopupBase::OnClickMinimize();
    if (badge.IsShown()) (IsMinimized() ? badge.Disappear() : badge.Appear()).Start();
}

/// Coins or a ticket always; a video below them needs room.
void ContinuePopup::ShowWays(bool video, RewardAdButton& videoButton)
{
    panel->SetSize({panel->Size().x, video ? 900.f : 800.f});
    videoButton.GetNode().SetActive(video);
    if (!video) return;
    // Kept for the ad itself and for OnDidLeave, which closes the chance in the log. Without a
    // video it stays empty.
    chanceInfoZone = ContinueManager::GetChanceInfoZone();
    RewardAdHelper::OnExposedRewardAd(chanceInfoZone, How::EVENT_EXPOSURE);
    currentRewardButton = &videoButton;
}

void ContinuePopup::RefreshPlayButton()
{
    // A ticket goes before coins: of each pair of buttons one is shown, never both.
    hadTicketWhenEnterPopup = ContinueManager::CanContinueByTicket();
    for (const Weak<Node>& button : playOnButtonsWithTicket) button->SetActive(hadTicketWhenEnterPopup);
    for (const Weak<Node>& button : playOnButtonsOrigin) button->SetActive(!hadTicketWhenEnterPopup);
}

// ---- paying

/// Only while there is a level to go on with.
bool ContinuePopup::CanTakePayment()
{
    if (!ContinuePopupBase::CanTakePayment()) return false;
    // Asked before the wallet is touched. Without a controller no moves could be added, and the
    // player would have paid for nothing; the popup gives up instead.
    if (Assertion::Check(bool(CurrentGameData::PlayController()), "(ContinueManager.ApplyContinueOnController) Cannot find controller!!"))
        return true;
    GiveUp();
    return false;
}

// The base class has already taken the coins and set isPaid when this is called.
void ContinuePopup::PlayOnForCoins(int price)
{
    if (price > 0)
    {
        Guard([&] { LogCoins(price); });
        Guard([&] { ContinueManager::OnContinueByCoin(price); });
    }
    else
    {
        ContinueManager::LogWithoutCoins("free");
        ContinueManager::OnContinueFree();
    }
    ContinueGame(continueReward.AddMove, true);
}

void ContinuePopup::LogCoins(int price)
{
    using Q7NModule::CommonLog::MarrowbyStatus;
    const std::string place = ContinueManager::PlaceToLog();
    // Two entries under one place and transaction: the coins as used, the moves and boosters as
    // earned. ContinueManager logs the latter as used once the popup has closed.
    LogHelper::SendGainLog(RewardInfo::Coin(price), MarrowbyStatus::USE, place, Param().transaction);
    LogHelper::SendGainLog(ContinueManager::GainsToLog(continueReward.AddMove), MarrowbyStatus::EARN, place, Param().transaction);
    LogHelper::AddUsedItemOnClearInfoLogger(place + "_coin");
}

void ContinuePopup::OnClickPlayOnTicket()
{
    // Counted anew at the click; if no ticket is left, the click pays with coins.
    if (Assertion::Check(Wallet::GetItemCount(ItemId::ContinueTicket) >= 1,
                         "(ContinuePopup.OnClickPlayOnTicket) 티켓이 없는데 티켓 버튼이 노출되었습니다. 확인해주세요."))
        PlayOnTicket().Start();
    else OnClickPlayOn();
}

Task<> ContinuePopup::PlayOnTicket()
{
    if (!co_await PopupUtility::ShowAsync<ContinueTicketConfirmPopup>(continueReward.AddMove)) co_return;
    // Checked after the confirmation, since the level may have gone while it was open. The order
    // matters: the ticket is taken only once payment is possible.
    if (!CanTakePayment() || !Wallet::Use(ItemId::ContinueTicket, 1, "")) co_return;
    Guard(ContinueManager::OnContinueByTicket);
    ContinueGame(continueReward.AddMove, true);
}

// The pass comes with 0 and false: its moves are added by ContinueManager, and the offer's
// boosters are not part of it. Coins and tickets bring both.
void ContinuePopup::ContinueGame(int moveToAddCount, bool addBooster)
{
    // Set first, so that a click on quit has no effect from here on.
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

// Closing with Quit is not quite the end: TryContinue still looks for moves that the pass owes.
void ContinuePopup::GiveUp()
{
    CharacterBoosterHelper::SendContinueLog(Param().result, false, "");
    Close(CloseParam::Quit);
}

void ContinuePopup::OnClickPlayOnVideo()
{
    SimpleSound::Play("button_click");
    const Weak<ContinuePopup> self(this);
    // Holds the button that was clicked, weakly, as it may be gone by the time the ad fails.
    const auto onFailure = [button = currentRewardButton]
    {
        if (button) button->RefreshRewardButton();
    };
    // The video is booked as soon as it counts as watched, apart from the closing, so its moves
    // are owed even before the popup answers.
    RewardAdHelper::ShowVideoAd(chanceInfoZone, [self] { self->OnVideoWatched(); }, [self] { self->Close(CloseParam::Video); }, onFailure);
}

void ContinuePopup::OnVideoWatched()
{
    isPaid = true;
    // Has to precede the log, which looks up the moves by the raised count; the first video would
    // otherwise be logged with 0.
    ContinueManager::OnShowVideo();
    ContinueManager::LogVideoMoves(Param());
    CharacterBoosterHelper::SendContinueLog(Param().result, true, "R");
}
