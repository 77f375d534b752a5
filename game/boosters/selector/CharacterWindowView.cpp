/*
 * Shows a character's window as open or closed, and its selection mark either at once or through
 * short tweens. Both ways record the new state and stop whatever still runs before they touch
 * scale or alpha, so an older tween cannot write over the newer state.
 */
#include "game/boosters/selector/CharacterWindowView.h"

#include "engine/drawing/Fades.h"

using namespace Custom;

REGISTER(CharacterWindowView)

void CharacterWindowView::Initialize(const Param& param)
{
    // An unavailable character gets the closed look as well, but the lock is shown only if he is
    // locked too.
    const bool isClosed = param.isLocked || param.isUnavailable;
    openedGo->SetActive(!isClosed);
    lockedGo->SetActive(isClosed);
    lockTfm->SetActive(param.isLocked);
    recommendBadgeGo->SetActive(param.isRecommended);
    ShowImmediately(param.isSelected);
}

void CharacterWindowView::ShowImmediately(bool isOn)
{
    isSelected = isOn;
    StopAnimation();
    checkTfm->SetScale(isOn ? 1 : 0);
    selectLineCanvasGroup->SetAlpha(isOn ? 1 : 0);
}

void CharacterWindowView::Show(bool isOn, bool instant)
{
    if (instant) return ShowImmediately(isOn);
    // Turning on is meant for a window that is off; turning off may be repeated.
    Assertion::Check(!isOn || !isSelected, "선택되지 않은 선택창만 On 애니메이션이 가능합니다.");
    isSelected = isOn;
    StopAnimation();
    frameFade = isOn ? FadeTo(*selectLineCanvasGroup, 1, 0.25f) : FadeTo(*selectLineCanvasGroup, 0, 0.1f);
    checkPop = isOn ? ScaleTo(*checkTfm, 1, 0.25f).SetEase({EaseKind::OutBack, 2.5f}) : ScaleTo(*checkTfm, 0, 0.1f);
}

Task<> CharacterWindowView::ShowLockedAsync()
{
    StopAnimation();
    Tween& rattle = PunchRotation(*lockTfm, {0, 0, 25}, 0.5f, 10, 1);
    lockRattle = rattle;
    return rattle.Ended();
}

void CharacterWindowView::StopAnimation()
{
    frameFade.Stop();
    checkPop.Stop();
    lockRattle.Stop(true); // or the lock would stay askew
}
