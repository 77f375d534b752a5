#pragma once

#include "engine/animation/Tween.h"
#include "engine/interface/Button.h"

/// Beside a button, in place of its own change of size: shrinks it in a moment while it is held, and lets the hand feel a click.
class ButtonScaleTransition : public Engine::Component,
                              public Engine::IPointerDown,
                              public Engine::IPointerUp,
                              public Engine::IPointerHover,
                              public Engine::IPointerClick
{
    DESCRIBE(ButtonScaleTransition, Component, onDownScale, tweenDuration, lockScale, isBlockedByTutorial, overrideTargetTransform)

public:
    float TweenDuration() const { return tweenDuration; }
    bool IsAnimationBlocked() const;
    void ButtonDown();
    void ButtonUp();

    void OnPointerDown(Engine::PointerEvent&) override;
    void OnPointerUp(Engine::PointerEvent&) override { OnPointerExit(); }
    void OnPointerEnter() override {}
    void OnPointerExit() override;
    void OnPointerClick(Engine::PointerEvent&) override;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void StartScaleTween(Engine::Vector3 tweenStartingScale, Engine::Vector3 tweenTargetScale);

    Engine::Vector3 onDownScale{0.94f, 0.94f, 0.94f}; // factors
    float tweenDuration = 0.05f;
    bool lockScale = true; // else it rests at the size that it has when it is pressed
    bool isBlockedByTutorial = true;
    Engine::Weak<Engine::Node> overrideTargetTransform;

    Engine::Vector3 onUpScale;
    Engine::Weak<Engine::Button> button;
    Engine::Weak<Engine::Node> targetTransform;
    Engine::AnimationSlot scaleTweenRoutine;
    bool isDown = false; // a mouse leaves it also when it has only passed over
};
