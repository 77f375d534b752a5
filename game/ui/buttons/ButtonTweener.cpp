/*
 * Keeps two scales, one at rest and one pressed, and springs the node between them through one
 * shared tween slot. The resting scale is taken at creation, and ChangeScale can set another
 * later.
 */
#include "game/ui/buttons/ButtonTweener.h"

#include "engine/interface/Button.h"
#include "game/data/VibrationHelper.h"

REGISTER(ButtonTweener)

void ButtonTweener::OnCreated()
{
    onUpScale = originScale = GetNode().Scale();
    if (onUpScale.x < 0.1f || onUpScale.y < 0.1f) onUpScale = {1, 1, 1}; // it is only popping in
    onDownScale = onUpScale * scaleDownRatio;
    if (Control* control = GetNode().Get<Control>()) control->SetPressedScale(1);
}

void ButtonTweener::ChangeScale(float targetScale)
{
    // A running tween would write its own scale over the new one. The factor applies to
    // originScale, so repeated calls don't add up: from 1, a targetScale of 1.2 rests at 1.2 and
    // presses to 1.128.
    tween.Stop();
    onUpScale = originScale * targetScale;
    onDownScale = onUpScale * scaleDownRatio;
    GetNode().SetScale(onUpScale);
}

void ButtonTweener::OnDisabled()
{
    tween.Stop(true);
    Tweens::KillTarget(GetNode());
    GetNode().SetScale(onUpScale);
}

void ButtonTweener::OnPointerDown(PointerEvent&)
{
    GetNode().SetScale(onUpScale);
    TweenButton(onDownScale);
}

void ButtonTweener::OnPointerClick(PointerEvent&)
{
    if (!ignoreVibration) VibrationHelper::VibrateLevel1();
}

void ButtonTweener::TweenButton(Vector3 tweenTargetScale)
{
    if (tweenDuration <= 0) return GetNode().SetScale(tweenTargetScale);
    tween.Stop(true);
    tween = ScaleTo(GetNode(), tweenTargetScale, tweenDuration).SetEase(Ease(EaseKind::OutElastic, 1.2f, 0.15f)).SetUnscaled();
}
