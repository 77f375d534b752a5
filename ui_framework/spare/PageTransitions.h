#pragma once

#include "engine/drawing/Image.h"
#include "ui_framework/pages/PageController.h"

namespace Q7NModule::Thimbrel
{

/// Covers the old page with a colour and uncovers the new one. Each half takes half of the time.
class FadeTransition final : public IPageTransition
{
public:
    explicit FadeTransition(float duration = 1) : Duration(duration) {}

    const float Duration;
    Engine::Color FadeColor() const { return fadeColor; }
    void SetFadeColor(Engine::Color value); // seen at once, also in the middle of a change

    Engine::Task<> TransitionIn(Engine::Ptr<PageHandler> page) override { return Fade(1, 0); }
    Engine::Task<> TransitionOut(Engine::Ptr<PageHandler> outPage) override { return Fade(0, 1); }

private:
    Engine::Task<> Fade(float from, float to);

    Engine::Color fadeColor{0, 0, 0, 1};
    Engine::Weak<Engine::Image> fadeImage; // made when it is first needed, and again after a change of scenes
};

/// Closes a round hole in the dark over the old page and opens it over the new one.
class SpotlightTransition final : public IPageTransition
{
public:
    explicit SpotlightTransition(float duration = 1) : Duration(duration) {}

    const float Duration;

    Engine::Task<> TransitionIn(Engine::Ptr<PageHandler> page) override;
    Engine::Task<> TransitionOut(Engine::Ptr<PageHandler> outPage) override;

private:
    Engine::Task<> Change(bool isOpening);

    Engine::Weak<Engine::Node> mask;
};

}
