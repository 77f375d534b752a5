#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"

/// Turns a button grey, and back to the look that its template gave it.
class ButtonColorChanger : public Engine::Component
{
    DESCRIBE(ButtonColorChanger, Component, button, buttonImage, texts)

public:
    void Init(); // notes that look, once
    /// With a handler, that is all the button calls from now on, grey or not. Without one, a grey button cannot be pressed.
    void SetEnabled(bool isOn, std::function<void()> onClick = {});

private:
    struct Lettering
    {
        Engine::Color color, outlineColor, shadowColor;
        float outline;
        Engine::Vector2 shadow;
    };

    void ShowOn(Engine::Text& text, bool isOn) const;

    Engine::Weak<Engine::Button> button;
    Engine::Weak<Engine::Image> buttonImage;
    std::vector<Engine::Weak<Engine::Text>> texts;

    bool isInitialized = false;
    Engine::Ref<Engine::Sprite> enabledSprite;
    std::optional<Lettering> enabledMaterial; // of the first text
};
