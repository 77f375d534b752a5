#pragma once

#include "engine/animation/Tween.h"
#include "ui_framework/popups/PopupAnimations.h"

/// A popup that is there at once and swells a little.
class CustomScaleAnimation : public Engine::Component, public Q7NModule::Thimbrel::IPopupAnimation
{
    DESCRIBE(CustomScaleAnimation, Component, root)

public:
    Engine::Task<> AnimationIn() override;
    Engine::Task<> AnimationOut() override { return Engine::Task<>::Done(); }

protected:
    void OnCreated() override { originScale = root->Scale(); }

private:
    Engine::Weak<Engine::Node> root;
    Engine::Vector3 originScale;
};

/// A panel that slides in over a curtain, with bars that come from above and below. Each of them may be left out.
class CustomSlideAnimation : public Engine::Component, public Q7NModule::Thimbrel::IPopupAnimation
{
    DESCRIBE(CustomSlideAnimation, Component, curtain, root, topSlideRoot, bottomSlideRoot, inCurtainAlpha, inCurtainDuration,
             inAfterCurtainDelay, inDirection, inDuration, inEaseType, inAmplitude, outCurtainDuration, outBeforeCurtainDelay, outDirection,
             outDuration, outEaseType, outAmplitude)

public:
    Engine::Task<> AnimationIn() override;
    Engine::Task<> AnimationOut() override { return PlayFadeAnim(false); }

protected:
    void OnCreated() override { pixelSize = GetPixelSize(); }

private:
    using DIRECTION = Q7NModule::Thimbrel::SlideAnimation::DIRECTION;

    Engine::Vector2 GetPixelSize() const;
    Engine::Vector2 GetTargetPosition(DIRECTION direction) const;
    Engine::Vector2 GetTargetPosition(const Engine::Node& sideRoot) const;
    Engine::Ptr<Engine::Tween> GetCurtainTween(bool inAnim) const;
    Engine::Ptr<Engine::Tween> GetRootTween(bool inAnim) const;
    Engine::Ptr<Engine::Tween> GetSideRootTween(bool inAnim, Engine::Ptr<Engine::Node> sideRoot) const;
    Engine::Tween& Slide(bool inAnim, Engine::Node& panel, Engine::Vector2 outside) const;
    Engine::Task<> PlayFadeAnim(bool inAnim);

    Engine::Weak<Engine::Image> curtain;
    Engine::Weak<Engine::Node> root, topSlideRoot, bottomSlideRoot;
    float inCurtainAlpha = 0.8f, inCurtainDuration = 0.125f, inAfterCurtainDelay = 0;
    DIRECTION inDirection = DIRECTION::RANDOM;
    float inDuration = 0.4f;
    Engine::EaseKind inEaseType = Engine::EaseKind::OutBack;
    float inAmplitude = 1;
    float outCurtainDuration = 0.15f, outBeforeCurtainDelay = 0.2f;
    DIRECTION outDirection = DIRECTION::RANDOM;
    float outDuration = 0.4f;
    Engine::EaseKind outEaseType = Engine::EaseKind::InBack;
    float outAmplitude = 1;
    Engine::Vector2 pixelSize;
};
