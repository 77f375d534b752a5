#pragma once

#include "engine/drawing/Particles.h"
#include "game/economy/daily_spin/DailySpinAnimators.h"
#include "game/economy/daily_spin/DailySpinCircleBoard.h"
#include "game/economy/daily_spin/DailySpinHelper.h"
#include "game/ui/Popup.h"
#include "game/ui/time/TextTimer.h"

class EventLockButton;

/// The free wheel while the day's free spin is open, and the bonus wheel after it.
class DailySpinPopup final : public Popup<>
{
    DESCRIBE(DailySpinPopup, BasePopupHandler, freeSpinRoot, bonusSpinRoot, gainAnimator, jackpotAnimator, lockButton, freeStateText,
             goFreeSpinButton, bonusSpinButtonText, videoSpinButton, spinButton, closeButton, boardMask, boardFlare, changeEffect,
             bonusStateText, lightPivot, resetButton, OnClickSpin, OnClickVideoSpin, OnClickReset)

public:
    void OnWillEnter() override;
    bool CountsAsSeen() const override; // not while it is locked
    void OnWillLeave() override;
    bool CanEscape() const override;
    std::vector<Sample> Samples() const override;

    void OnClickSpin();
    void OnClickVideoSpin();
    void OnClickReset();

private:
    bool Redraw(bool isFirstAppearBonus); // false when the table does not fit the wheel; the popup closes then
    void RedrawBonusControls();
    DailySpinCircleBoard& GetActiveBoard() const;
    void RotateLights();

    Task<> Spin(DailySpinHelper::SpinResult result); // to what was drawn
    Task<> TurnTo(int slot);
    Task<> ChangeWheels();

    Weak<DailySpinCircleBoard> freeSpinRoot, bonusSpinRoot;
    Weak<DailySpinGainAnimator> gainAnimator;
    Weak<DailySpinJackpotAnimator> jackpotAnimator;
    Weak<EventLockButton> lockButton;
    Weak<Text> freeStateText, bonusSpinButtonText, bonusStateText;
    Weak<Node> goFreeSpinButton, videoSpinButton, spinButton, closeButton, boardMask, lightPivot, resetButton;
    Weak<Image> boardFlare;
    Weak<Particles> changeEffect;
    AnimationSlot rotateShine;
    DailySpinHelper::SpinResult drawnForVideo;
};
