#pragma once

#include "engine/animation/Tween.h"
#include "engine/input/Pointers.h"
#include "game/Prelude.h"

/// Beside a button, in place of its own change of size: it wobbles like jelly when it is pressed and let go, and the hand feels a click.
class ButtonTweener : public Component, public IPointerDown, public IPointerUp, public IPointerClick
{
    DESCRIBE(ButtonTweener, Component, scaleDownRatio, tweenDuration, ignoreVibration)

public:
    void Kill() { tween.Stop(); } // before something else scales the button
    void ChangeScale(float targetScale); // the size at which it rests, from that of its template

    void OnPointerDown(PointerEvent&) override;
    void OnPointerUp(PointerEvent&) override { TweenButton(onUpScale); }
    void OnPointerClick(PointerEvent&) override;

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    void TweenButton(Vector3 tweenTargetScale);

    float scaleDownRatio = 0.94f, tweenDuration = 1.3f;
    bool ignoreVibration = false;
    Vector3 originScale, onDownScale, onUpScale;
    AnimationSlot tween;
};
