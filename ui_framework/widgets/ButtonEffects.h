#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"

namespace Q7NModule
{

/// A button whose icons and labels take on the colour of its state too.
class ButtonGraphics : public Engine::Button
{
    DESCRIBE(ButtonGraphics, Button, fadeDuration)

protected:
    void OnStateChanged() override;

private:
    void StartColorTweenRecursive(Engine::Color targetColor);

    float fadeDuration = 0.1f; // seconds
    struct Tinted
    {
        void Show(const Engine::Color& tint);

        Engine::Weak<Engine::Renderer> graphic;
        Engine::Color own, shown;
    };
    std::vector<Tinted> graphics;
    Engine::Color tint;
};

/// Beside a button or toggle: while it is held it sinks onto the shadows of its texts.
class SelectableEffectShadow : public Engine::Component
{
    DESCRIBE(SelectableEffectShadow, Component, fadeDuration)

protected:
    void OnEnabled() override;
    void OnUpdate() override;

private:
    void Show();

    float fadeDuration = 0.1f;
    struct Shadow
    {
        Engine::Weak<Engine::Text> text;
        Engine::Vector2 baseDistance;
    };
    std::vector<Shadow> shadows;
    float height = 1; // 0 when it is down
};

}
