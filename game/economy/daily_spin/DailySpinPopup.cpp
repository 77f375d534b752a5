/*
 * Shows the free wheel or the bonus wheel and plays the spins. Redraw picks the wheel from the
 * day's record and sets the controls to match, so it follows whatever changes that record. A spin
 * is booked by DailySpinHelper before anything moves; Spin then only turns the wheel to the
 * result, plays an overlay for the prize and brings up the next state. The screen is locked while
 * a wheel turns or changes.
 */
#include "game/economy/daily_spin/DailySpinPopup.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/LogHelper.h"
#include "game/app/ConstantText.h"
#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/EventLocks.h"
#include "game/ui/NoConnectionPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Const::ConstantTextKey;
using Q7NModule::Core::ScreenMultiLock;
using SpinStatus = DailySpinHelper::SpinStatus;

REGISTER(DailySpinPopup)

static constexpr auto wheelVideo = "daily_spin";

void DailySpinPopup::OnWillEnter()
{
    // CanEscape reads these two nodes, so an overlay left active would keep the popup from being
    // left.
    gainAnimator->GetNode().SetActive(false);
    jackpotAnimator->GetNode().SetActive(false);
    lockButton->SetActive(!DailySpinHelper::IsAvailableLevel(), DailySpinHelper::UnlockLevel());
    goFreeSpinButton->SetActive(DailySpinHelper::IsAvailableLevel());
    resetButton->SetActive(Define::IsTesting());
    // Hidden before Redraw, because RedrawBonusControls reports the offer only when the button
    // goes from hidden to shown. Each opening can thus report it once.
    videoSpinButton->SetActive(false);
    if (DailySpinHelper::IsAvailableLevel())
        DailySpinHelper::UserData().hasExposedPopup = true; // or it would introduce itself to one who knows it
    Redraw(false);
}

bool DailySpinPopup::CountsAsSeen() const { return DailySpinHelper::IsAvailableLevel(); }

void DailySpinPopup::OnWillLeave()
{
    rotateShine.Stop();
    LogHelper::RemoveChanceProcessIfExist(wheelVideo);
    // OnWillEnter set hasExposedPopup only in memory; this writes it.
    DailySpinHelper::Save();
}

bool DailySpinPopup::CanEscape() const
{
    return !gainAnimator->GetNode().IsActiveSelf() && !jackpotAnimator->GetNode().IsActiveSelf() && BasePopupHandler::CanEscape();
}

DailySpinCircleBoard& DailySpinPopup::GetActiveBoard() const
{
    // Counts on Redraw having left just one of the two active, so call it again after each Redraw
    // instead of keeping the board.
    return freeSpinRoot->GetNode().IsActiveSelf() ? *freeSpinRoot : *bonusSpinRoot;
}

bool DailySpinPopup::Redraw(bool isFirstAppearBonus)
{
    const auto today = DailySpinHelper::GetCurrentData();
    // One goes before the other comes, which takes over its angle.
    (today.usedFreeSpin ? freeSpinRoot : bonusSpinRoot)->GetNode().SetActive(false);
    (today.usedFreeSpin ? bonusSpinRoot : freeSpinRoot)->GetNode().SetActive(true);

    DailySpinCircleBoard& board = GetActiveBoard();
    // The badges pop in only when the bonus wheel replaces the free one after a spin, not when the
    // popup opens on it.
    const bool isDrawn = !board.DrawRewards(DailySpinHelper::GetClonedRewardTable(), today.usedFreeSpin && isFirstAppearBonus).HasError();
    if (!isDrawn) Close();
    if (today.usedFreeSpin) RedrawBonusControls();
    else freeStateText->SetText(Const::Text::GetLocalizedString(ConstantTextKey::DailySpinPopupFreeSpin));

    // With no spins left the wheel stands still.
    if (today.UsedAllSpin()) board.StopRotate();
    else board.SetIdleRotate();
    return isDrawn;
}

void DailySpinPopup::RedrawBonusControls()
{
    const auto today = DailySpinHelper::GetCurrentData();
    bonusStateText->SetText(today.UsedAllSpin()
                                ? Const::Text::GetLocalizedString(ConstantTextKey::DailySpinPopupOnOver)
                                : fmt::format("{0} ({1}/{2})", Localized("Today"), today.todayCoinSpinCount, today.maxCoinCount));
    // Spins for a video raise the count too, so the video is offered only until the first bonus
    // spin of the day, however that was paid.
    const bool offersVideo = today.todayCoinSpinCount == 0 && RewardAdHelper::IsPossibleToShowVideo();
    if (offersVideo && !videoSpinButton->IsActiveSelf()) RewardAdHelper::OnExposedRewardAd(wheelVideo, How::EVENT_EXPOSURE);
    videoSpinButton->SetActive(offersVideo);
    bonusSpinButtonText->SetText(Localized("Buy 1 spin <size=38><sprite=4> {0}", today.currentSpinPrice));
    spinButton->SetActive(!today.UsedAllSpin());
    closeButton->SetActive(today.UsedAllSpin());
    boardMask->SetActive(today.UsedAllSpin());
    // This method runs after each bonus spin, and the check keeps it from starting the loop anew.
    // If no spin is left, RotateLights ends the loop on its first call.
    if (!rotateShine.IsRunning()) rotateShine = Sequence::Make().Call([this] { RotateLights(); }).Wait(1).SetLoops(-1).SetTarget(*this);
}

void DailySpinPopup::RotateLights()
{
    // Stops for a lost connection too; the next RedrawBonusControls starts the loop again.
    if (!DailySpinHelper::CanSpinExceptCoin()) return rotateShine.Stop();
    // Turns to and fro between 0 and 22.5 degrees, half the width of one of the eight slots.
    lightPivot->SetAngle(lightPivot->Angle() > 0 ? 0 : 22.5f);
}

// ---- a spin

void DailySpinPopup::OnClickSpin()
{
    DailySpinHelper::Manager().CheckReset();
    if (!Redraw(false)) return; // midnight may have passed since: the wheel that turns must be the one that pays
    const SpinStatus status = DailySpinHelper::Status();
    // The prize is booked while the argument is evaluated, before the wheel moves. If that fails,
    // Spin returns at once. A locked wheel or a finished day does nothing here.
    if (status == SpinStatus::CanUseNow) Spin(DailySpinHelper::SpinAndGiveRewards(false)).Start();
    else if (status == SpinStatus::NoConnection) PopupUtility::Show<NoConnectionPopup>();
    else if (status == SpinStatus::CanSpinButNotEnoughCoin) PopupUtility::Show<StorePopup>();
}

void DailySpinPopup::OnClickVideoSpin()
{
    if (DailySpinHelper::Status() == SpinStatus::NoConnection) return PopupUtility::Show<NoConnectionPopup>();
    // A video costs no coins, so a lack of them does not matter.
    if (!DailySpinHelper::CanSpinExceptCoin()) return;
    // The popup may close while the video runs, so the callbacks hold it weakly.
    const Weak<DailySpinPopup> self(this);
    const auto onEarned = [self]
    {
        // Books the prize whether or not the popup is still there; onSuccess only shows it, and
        // needs this result to be stored by then.
        const DailySpinHelper::SpinResult drawn = DailySpinHelper::SpinAndGiveRewards(true);
        if (self) self->drawnForVideo = drawn; // else the wheel was closed meanwhile, and the video is paid without it
    };
    const auto onSuccess = [self]
    {
        // Without a popup nothing will animate the pending gain, so it is cleared.
        if (self) self->Spin(self->drawnForVideo).Start();
        else GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common);
    };
    RewardAdHelper::ShowVideoAd(wheelVideo, onEarned, onSuccess);
}

void DailySpinPopup::OnClickReset()
{
    DailySpinHelper::ResetTodayOnDebug();
    Redraw(false);
}

Task<> DailySpinPopup::Spin(DailySpinHelper::SpinResult result)
{
    if (!result.isSuccess) co_return;

    // The jackpot has an overlay of its own; the other slots share one.
    const Weak<DailySpinAnimatorBase> overlay =
        result.spinRewardInfo.isSpecial ? static_cast<DailySpinAnimatorBase*>(jackpotAnimator.IfAlive()) : gainAnimator.IfAlive();
    co_await TurnTo(result.rewardIndexOnTable);
    if (overlay) co_await overlay->GainRewardAsync(result.spinRewardInfo);
    GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common); // also when the overlay has failed
    // Stops here if the popup has gone during the overlay, before its nodes are touched. The
    // pending gains are cleared by then.
    WhileInUse().ThrowIfCancelled();
    // From here CanEscape may allow leaving again.
    overlay->GetNode().SetActive(false);

    const ScreenMultiLock lock;
    // isFree was noted before the booking. The record already says that the free spin is used, so
    // the wheels change after a free spin, while after a bonus spin the same wheel stays and its
    // buttons return.
    if (result.isFree) co_await ChangeWheels();
    else if (Redraw(false)) co_await GetActiveBoard().AppearButtonsAsync();
}

Task<> DailySpinPopup::TurnTo(int slot)
{
    // Released when the wheel has stopped, so the overlay plays without this lock; Spin takes
    // another one afterwards.
    const ScreenMultiLock lock;
    co_await GetActiveBoard().Spin(slot);
}

Task<> DailySpinPopup::ChangeWheels()
{
    co_await freeSpinRoot->DisappearAsync(0.5f).Ended();
    co_await Frame.Delay(0.3, WhileInUse());
    // The record counts the free spin as used by now, so this brings up the bonus wheel, and
    // GetActiveBoard below returns that one.
    Redraw(true);
    SimpleSound::Play("popup_gift");
    changeEffect->Play();
    Sequence& appear = GetActiveBoard().AppearAsync(0.4f);
    // The flare rises until 0.15 and fades for 0.25, ending at 0.4 together with the wheel's own
    // appearance. The sequence is already running, so the fades are added before the first wait.
    co_await appear.Insert(0, FadeTo(*boardFlare, 1, 0.15f)).Insert(0.15f, FadeTo(*boardFlare, 0, 0.25f)).Ended();
}

auto DailySpinPopup::Samples() const -> std::vector<Sample>
{
    const auto after = [](int spins)
    {
        return Sample(Nothing(), [spins]
        {
            Custom::PlayerInfo::UpdateFirstTryObject(DailySpinHelper::UnlockLevel(), true);
            for (int i = 0; i < spins; ++i) DailySpinHelper::Manager().OnSpin({});
        });
    };
    // Shows the wheel as the player has it, then unlocked and unspun, then after the free spin,
    // and last with the day used up: one free spin and the default maximum of five bonus spins
    // make six.
    return {Sample(Nothing()), after(0), after(1), after(6)};
}
