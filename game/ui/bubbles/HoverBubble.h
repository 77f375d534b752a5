#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Opacity.h"
#include "game/Prelude.h"

/// A small bubble that pops up over a list or a popup, with its foot where something was touched. It closes after two seconds, or at a
/// touch elsewhere. The template "HoverBubble" has one button; "HoverBubbleFrame" is empty, for a text or for several buttons.
///     bubble->Show(row.Position(), [teamId] { … });
class HoverBubble : public Component
{
    DESCRIBE(HoverBubble, Component, canvas, opacity, darkens, OnClickBubble)

public:
    void Show(Vector3 at, std::function<void()> whenTapped = {});
    void Show(std::function<void()> whenTapped = {}) { Show(Vector3(), std::move(whenTapped)); }
    void Hide();
    void OnClickBubble();

protected:
    void OnDisabled() override;

private:
    static constexpr float PopSeconds = 0.2f, StaySeconds = 2;

    Weak<Engine::Canvas> canvas;
    Weak<Opacity> opacity;
    bool darkens = false; // the screen behind it
    std::function<void()> whenTapped;
    AnimationSlot punch, fade, stay;
};
