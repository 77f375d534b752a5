/*
 * Shrinks a button while it is pressed and lets it grow back. ButtonDown and ButtonUp both go
 * through StartScaleTween, and onUpScale holds the resting size they return to. A block by a
 * greyed button or a lesson only stops new presses; one already begun is still released.
 */
#include "game/ui/buttons/ButtonScaleTransition.h"

#include "game/data/VibrationHelper.h"
#include "game/ui/tutorial/ILesson.h"

REGISTER(ButtonScaleTransition)

void ButtonScaleTransition::OnCreated()
{
    targetTransform = overrideTargetTransform ? overrideTargetTransform.IfAlive() : &GetNode();
    onUpScale = targetTransform->Scale();
    button = GetNode().Get<Button>();
    // Switches off the control's own press scaling, which would otherwise come on top of this one.
    if (Control* control = GetNode().Get<Control>()) control->SetPressedScale(1);
}

void ButtonScaleTransition::OnEnabled()
{
    // With lockScale the size noted at creation stays the resting size, and each enabling restores
    // it.
    if (lockScale) targetTransform->SetScale(onUpScale);
}

void ButtonScaleTransition::OnDisabled()
{
    // a button that its own click hides would take what is left of the press for its size
    if (targetTransform && (isDown || scaleTweenRoutine.IsRunning())) targetTransform->SetScale(onUpScale);
    scaleTweenRoutine.Stop();
    isDown = false;
}

bool ButtonScaleTransition::IsAnimationBlocked() const
{
    if (button && !button->IsInteractableSelf()) return true;
    return isBlockedByTutorial && ILesson::IsShowing();
}

void ButtonScaleTransition::OnPointerDown(PointerEvent&)
{
    if (!IsAnimationBlocked()) ButtonDown();
}

void ButtonScaleTransition::OnPointerExit()
{
    if (isDown) ButtonUp(); // also when it was greyed or a lesson began under the finger
}

void ButtonScaleTransition::OnPointerClick(PointerEvent&) { VibrationHelper::VibrateLevel1(); }

void ButtonScaleTransition::ButtonDown()
{
    const Vector3 now = targetTransform->Scale();
    // The resting size is noted only at rest. Pressed at 0.95 on the way back to 1, the button
    // would otherwise take 0.95 as its full size and shrink a little more with each quick tap.
    if (!lockScale && !isDown && !scaleTweenRoutine.IsRunning()) onUpScale = now;
    isDown = true;
    StartScaleTween(onUpScale, now * onDownScale);
}

void ButtonScaleTransition::ButtonUp()
{
    isDown = false;
    StartScaleTween(targetTransform->Scale(), onUpScale);
}

void ButtonScaleTransition::StartScaleTween(Vector3 tweenStartingScale, Vector3 tweenTargetScale)
{
    // Without a duration the scale jumps straight to its target and no tween is made.
    targetTransform->SetScale(tweenDuration > 0 ? tweenStartingScale : tweenTargetScale);
    if (tweenDuration > 0) scaleTweenRoutine = ScaleTo(*targetTransform, tweenTargetScale, tweenDuration).SetEase(EaseKind::Linear);
}
