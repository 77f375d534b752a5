#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Opacity.h"

/// A small button that pops up over a list, where it was touched: the template "HoverBubble". It closes after two seconds, or at a touch
/// elsewhere.
///     bubble->Show(row.Position(), [teamId] { … });
class HoverBubble : public Engine::Component
{
    DESCRIBE(HoverBubble, Engine::Component, canvas, opacity, OnClickBubble)

public:
    void Show(Engine::Vector3 at, std::function<void()> whenTapped);
    void Hide();
    void OnClickBubble();

protected:
    void OnDisabled() override;

private:
    static constexpr float PopSeconds = 0.2f, StaySeconds = 2;

    Engine::Weak<Engine::Canvas> canvas;
    Engine::Weak<Engine::Opacity> opacity;
    std::function<void()> whenTapped;
    Engine::AnimationSlot punch, fade, stay;
};
