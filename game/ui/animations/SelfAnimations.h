#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"
#include "game/Prelude.h"

// Put one of these on a node, and it moves by itself while it is active.

/// A pointing finger: its image fades in and taps again and again.
class Clicking : public Component
{
    DESCRIBE(Clicking, Component, delay)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { sequence.Stop(); }

private:
    float delay = 0.5f; // between two taps
    Vector3 originScale{1, 1, 1};
    Weak<Image> image;
    AnimationSlot sequence;
};

/// Swells twice, rests, and begins again.
class Embossing : public Component
{
    DESCRIBE(Embossing, Component, count, duration, delay, interval)

public:
    Task<> ShowEffectAsync();

protected:
    void OnEnabled() override { ShowEffectAsync().Start(); }
    void OnDisabled() override { sequence.Stop(); }

private:
    int count = -1; // for ever
    float duration = 1, delay = 0, interval = 0; // of one swell, before the first, after each pair
    AnimationSlot sequence;
};

/// Fades the Opacity beside it out and in.
class Flickering : public Component
{
    DESCRIBE(Flickering, Component, duration)

protected:
    void OnCreated() override { canvasGroup = GetNode().Get<Opacity>(); }
    void OnEnabled() override;
    void OnDisabled() override { sequence.Stop(); }

private:
    float duration = 1;
    Weak<Opacity> canvasGroup;
    AnimationSlot sequence;
};

/// Breathes.
class InfiniteScaler : public Component
{
    DESCRIBE(InfiniteScaler, Component)

protected:
    void OnEnabled() override;
    void OnDisabled() override { tween.Stop(); }

private:
    AnimationSlot tween;
};

/// Pops up from nothing each time it appears.
class ScaleOnActivate : public Component
{
    DESCRIBE(ScaleOnActivate, Component, duration, ease)

protected:
    void OnCreated() override { orgScale = GetNode().Scale(); }
    void OnEnabled() override;

private:
    Vector3 orgScale;
    float duration = 0.25f;
    Ease ease{EaseKind::OutBack};
};

/// Turns, in degrees a second.
class ShineRotate : public Component
{
    DESCRIBE(ShineRotate, Component, xSpeed, ySpeed, zSpeed)

protected:
    void OnUpdate() override;

private:
    float xSpeed = 0, ySpeed = 0, zSpeed = 0;
};
