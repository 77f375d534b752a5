/*
 * Three interchangeable ways to bring a popup in and out, which a popup controller starts through
 * IPopupAnimation and waits for. Their settings are the described fields; what depends on the root
 * or the screen is worked out in OnCreated, before the first animation needs it.
 */
#pragma once

#include "engine/animation/Ease.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"
#include "ui_framework/popups/PopupHandler.h"

namespace Q7NModule::Thimbrel
{

/// Springs open over a curtain that darkens. Closes at once.
class DefaultAnimation : public Engine::Component, public IPopupAnimation
{
    DESCRIBE(DefaultAnimation, Component, curtain, root, inCurtainAlpha, inCurtainDuration, inDuration)

public:
    Engine::Task<> AnimationIn() override;
    // The task has already ended, so the controller goes straight on to hide the popup.
    Engine::Task<> AnimationOut() override { return Engine::Task<>::Done(); }

private:
    Engine::Weak<Engine::Image> curtain;
    Engine::Weak<Engine::Node> root;
    float inCurtainAlpha = 0.75f, inCurtainDuration = 0.12f, inDuration = 0.25f;
};

/// Grows and shrinks, and may fade.
class ScaleAnimation : public Engine::Component, public IPopupAnimation
{
    DESCRIBE(ScaleAnimation, Component, curtain, root, inCurtainAlpha, inCurtainDuration, inStartScale, inDuration, inEaseType, inFadeRoot,
             outEndScale, outDuration, outEaseType, outFadeRoot)

public:
    Engine::Task<> AnimationIn() override;
    Engine::Task<> AnimationOut() override;

protected:
    void OnCreated() override;

private:
    Engine::Weak<Engine::Image> curtain;
    Engine::Weak<Engine::Node> root;
    float inCurtainAlpha = 0.75f, inCurtainDuration = 0.125f;
    Engine::Vector3 inStartScale;
    float inDuration = 0.25f;
    Engine::Ease inEaseType{Engine::EaseKind::OutBack};
    bool inFadeRoot = false;
    Engine::Vector3 outEndScale;
    float outDuration = 0;
    Engine::Ease outEaseType{Engine::EaseKind::Linear};
    bool outFadeRoot = false;
    // Not among the described fields, since OnCreated finds it on the root. It stays empty when
    // the root has no Opacity, and the fades are then skipped.
    Engine::Weak<Engine::Opacity> canvasGroup;
};

/// Comes from an edge of the screen and leaves to one.
class SlideAnimation : public Engine::Component, public IPopupAnimation
{
public:
    // RANDOM has to stay first: Towards draws a number from 1 on and turns it into one of the
    // directions behind it.
    NAMED_MEMBER_ENUM(DIRECTION, RANDOM, LEFT, RIGHT, UP, DOWN)

    DESCRIBE(SlideAnimation, Component, root, inDirection, inDuration, inEaseType, outDirection, outDuration, outEaseType)

public:
    static Engine::Vector2 Towards(DIRECTION direction); // one long; RANDOM is drawn anew each time

    Engine::Task<> AnimationIn() override;
    Engine::Task<> AnimationOut() override;

protected:
    void OnCreated() override;

private:
    // A whole screen away: LEFT with a pixelSize of 1920 by 1080 gives (-1920, 0). With RANDOM,
    // two calls may give two different places.
    Engine::Vector2 GetTargetPosition(DIRECTION direction) const { return Towards(direction) * pixelSize; }

    Engine::Weak<Engine::Node> root;
    DIRECTION inDirection = DIRECTION::RANDOM;
    float inDuration = 0.5f;
    Engine::Ease inEaseType{Engine::EaseKind::OutBack};
    DIRECTION outDirection = DIRECTION::RANDOM;
    float outDuration = 0.5f;
    // InBack first pulls a little the other way before it leaves, the mirror of OutBack, which
    // overshoots and settles.
    Engine::Ease outEaseType{Engine::EaseKind::InBack};
    Engine::Vector2 pixelSize;
};

}
