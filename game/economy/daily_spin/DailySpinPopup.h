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

    Engine::Task<> Spin(DailySpinHelper::SpinResult result); // to what was drawn
    Engine::Task<> TurnTo(int slot);
    Engine::Task<> ChangeWheels();

    Engine::Weak<DailySpinCircleBoard> freeSpinRoot, bonusSpinRoot;
    Engine::Weak<DailySpinGainAnimator> gainAnimator;
    Engine::Weak<DailySpinJackpotAnimator> jackpotAnimator;
    Engine::Weak<EventLockButton> lockButton;
    Engine::Weak<Engine::Text> freeStateText, bonusSpinButtonText, bonusStateText;
    Engine::Weak<Engine::Node> goFreeSpinButton, videoSpinButton, spinButton, closeButton, boardMask, lightPivot, resetButton;
    Engine::Weak<Engine::Image> boardFlare;
    Engine::Weak<Engine::Particles> changeEffect;
    Engine::AnimationSlot rotateShine;
    DailySpinHelper::SpinResult drawnForVideo;
};
