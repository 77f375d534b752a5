#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"

// Put one of these on a node, and it moves by itself while it is active.

/// A pointing finger: its image fades in and taps again and again.
class Clicking : public Engine::Component
{
    DESCRIBE(Clicking, Component, delay)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { sequence.Stop(); }

private:
    float delay = 0.5f; // between two taps
    Engine::Vector3 originScale{1, 1, 1};
    Engine::Weak<Engine::Image> image;
    Engine::AnimationSlot sequence;
};

/// Swells twice, rests, and begins again.
class Embossing : public Engine::Component
{
    DESCRIBE(Embossing, Component, count, duration, delay, interval)

public:
    Engine::Task<> ShowEffectAsync();

protected:
    void OnEnabled() override { ShowEffectAsync().Start(); }
    void OnDisabled() override { sequence.Stop(); }

private:
    int count = -1; // for ever
    float duration = 1, delay = 0, interval = 0; // of one swell, before the first, after each pair
    Engine::AnimationSlot sequence;
};

/// Fades the Opacity beside it out and in.
class Flickering : public Engine::Component
{
    DESCRIBE(Flickering, Component, duration)

protected:
    void OnCreated() override { canvasGroup = GetNode().Get<Engine::Opacity>(); }
    void OnEnabled() override;
    void OnDisabled() override { sequence.Stop(); }

private:
    float duration = 1;
    Engine::Weak<Engine::Opacity> canvasGroup;
    Engine::AnimationSlot sequence;
};

/// Breathes.
class InfiniteScaler : public Engine::Component
{
    DESCRIBE(InfiniteScaler, Component)

protected:
    void OnEnabled() override;
    void OnDisabled() override { tween.Stop(); }

private:
    Engine::AnimationSlot tween;
};

/// Pops up from nothing each time it appears.
class ScaleOnActivate : public Engine::Component
{
    DESCRIBE(ScaleOnActivate, Component, duration, ease)

protected:
    void OnCreated() override { orgScale = GetNode().Scale(); }
    void OnEnabled() override;

private:
    Engine::Vector3 orgScale;
    float duration = 0.25f;
    Engine::Ease ease{Engine::EaseKind::OutBack};
};

/// Turns, in degrees a second.
class ShineRotate : public Engine::Component
{
    DESCRIBE(ShineRotate, Component, xSpeed, ySpeed, zSpeed)

protected:
    void OnUpdate() override;

private:
    float xSpeed = 0, ySpeed = 0, zSpeed = 0;
};
