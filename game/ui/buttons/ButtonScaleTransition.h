#pragma once

#include "engine/animation/Tween.h"
#include "engine/interface/Button.h"
#include "game/Prelude.h"

/// Beside a button, in place of its own change of size: shrinks it in a moment while it is held, and lets the hand feel a click.
class ButtonScaleTransition : public Component, public IPointerDown, public IPointerUp, public IPointerHover, public IPointerClick
{
    DESCRIBE(ButtonScaleTransition, Component, onDownScale, tweenDuration, lockScale, isBlockedByTutorial, overrideTargetTransform)

public:
    float TweenDuration() const { return tweenDuration; }
    bool IsAnimationBlocked() const;
    void ButtonDown();
    void ButtonUp();

    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override { OnPointerExit(); }
    void OnPointerEnter() override {}
    void OnPointerExit() override;
    void OnPointerClick(PointerEvent&) override;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void StartScaleTween(Vector3 tweenStartingScale, Vector3 tweenTargetScale);

    Vector3 onDownScale{0.94f, 0.94f, 0.94f}; // factors
    float tweenDuration = 0.05f;
    bool lockScale = true; // else it rests at the size that it has when it is pressed
    bool isBlockedByTutorial = true;
    Weak<Node> overrideTargetTransform;

    Vector3 onUpScale;
    Weak<Button> button;
    Weak<Node> targetTransform;
    AnimationSlot scaleTweenRoutine;
    bool isDown = false; // a mouse leaves it also when it has only passed over
};
