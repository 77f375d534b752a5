/*
 * Offers popups two motions behind the same AnimationIn and AnimationOut, whose tasks end when the
 * motion does. Both measure what they need in OnCreated and reuse it in each run, so creation has
 * to come before playing.
 */
#pragma once

#include "engine/animation/Tween.h"
#include "game/Prelude.h"
#include "ui_framework/popups/PopupAnimations.h"

/// A popup that is there at once and swells a little.
class CustomScaleAnimation : public Component, public Q7NModule::Thimbrel::IPopupAnimation
{
    DESCRIBE(CustomScaleAnimation, Component, root)

public:
    Task<> AnimationIn() override;
    // Closing has no motion, so whoever awaits it gets a finished task.
    Task<> AnimationOut() override { return Task<>::Done(); }

protected:
    // Needs root to be assigned already. Noted before AnimationIn changes the scale, so repeated
    // runs do not add up.
    void OnCreated() override { originScale = root->Scale(); }

private:
    Weak<Node> root;
    Vector3 originScale;
};

/// A panel that slides in over a curtain, with bars that come from above and below. Each of them may be left out.
class CustomSlideAnimation : public Component, public Q7NModule::Thimbrel::IPopupAnimation
{
    DESCRIBE(CustomSlideAnimation, Component, curtain, root, topSlideRoot, bottomSlideRoot, inCurtainAlpha, inCurtainDuration,
             inAfterCurtainDelay, inDirection, inDuration, inEaseType, inAmplitude, outCurtainDuration, outBeforeCurtainDelay, outDirection,
             outDuration, outEaseType, outAmplitude)

public:
    Task<> AnimationIn() override;
    Task<> AnimationOut() override { return PlayFadeAnim(false); }

protected:
    void OnCreated() override { pixelSize = GetPixelSize(); }

private:
    using DIRECTION = Q7NModule::Thimbrel::SlideAnimation::DIRECTION;

    Vector2 GetPixelSize() const;
    Vector2 GetTargetPosition(DIRECTION direction) const;
    Vector2 GetTargetPosition(const Node& sideRoot) const;
    Ptr<Tween> GetCurtainTween(bool inAnim) const;
    Ptr<Tween> GetRootTween(bool inAnim) const;
    Ptr<Tween> GetSideRootTween(bool inAnim, Ptr<Node> sideRoot) const;
    // The resting place is anchored position zero; outside is where an opening starts and a
    // closing ends.
    Tween& Slide(bool inAnim, Node& panel, Vector2 outside) const;
    Task<> PlayFadeAnim(bool inAnim);

    Weak<Image> curtain;
    Weak<Node> root, topSlideRoot, bottomSlideRoot;
    // The delay counts from the start of the curtain's fade, not its end: at 0 curtain and panel
    // begin together.
    float inCurtainAlpha = 0.8f, inCurtainDuration = 0.125f, inAfterCurtainDelay = 0;
    DIRECTION inDirection = DIRECTION::RANDOM;
    float inDuration = 0.4f;
    EaseKind inEaseType = EaseKind::OutBack;
    float inAmplitude = 1;
    // Counts from the start of the panel's slide; a value above outDuration would leave the
    // curtain standing alone for a while.
    float outCurtainDuration = 0.15f, outBeforeCurtainDelay = 0.2f;
    DIRECTION outDirection = DIRECTION::RANDOM;
    float outDuration = 0.4f;
    EaseKind outEaseType = EaseKind::InBack;
    float outAmplitude = 1;
    Vector2 pixelSize;
};
