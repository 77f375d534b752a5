#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

/// Turns a button grey, and back to the look that its template gave it.
class ButtonColorChanger : public Component
{
    DESCRIBE(ButtonColorChanger, Component, button, buttonImage, texts)

public:
    void Init(); // notes that look, once
    /// With a handler, that is all the button calls from now on, grey or not. Without one, a grey button cannot be pressed.
    void SetEnabled(bool isOn, std::function<void()> onClick = {});

private:
    struct Lettering
    {
        Color color, outlineColor, shadowColor;
        float outline;
        Vector2 shadow;
    };

    void ShowOn(Text& text, bool isOn) const;

    Weak<Button> button;
    Weak<Image> buttonImage;
    std::vector<Weak<Text>> texts;

    bool isInitialized = false;
    Ref<Sprite> enabledSprite;
    std::optional<Lettering> enabledMaterial; // of the first text
};
