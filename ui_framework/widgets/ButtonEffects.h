#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"

namespace Q7NModule
{

/// A button whose icons and labels take on the colour of its state too.
class ButtonGraphics : public Engine::Button, public Engine::ISelect
{
    DESCRIBE(ButtonGraphics, Button, highlightedColor, selectedColor, fadeDuration)

public:
    Engine::Color StateColor() const override;
    float FadeDuration() const override { return fadeDuration; }

    void OnSelect() override { SetSelected(true); }
    void OnDeselect() override { SetSelected(false); }

protected:
    void ShowColor(Engine::Color value) override { StartColorTweenRecursive(value, !IsActive() || graphics.empty()); }

private:
    struct Tinted
    {
        void Show(const Engine::Color& tint);

        Engine::Weak<Engine::Renderer> graphic;
        Engine::Color own, shown;
    };

    void SetSelected(bool value);
    void StartColorTweenRecursive(Engine::Color targetColor, bool instant);
    std::vector<Tinted>& Graphics();

    Engine::Color highlightedColor{0.95f, 0.95f, 0.95f}; // under the mouse
    Engine::Color selectedColor; // after it was pressed, until something else is
    float fadeDuration = 0.1f; // seconds
    std::vector<Tinted> graphics;
    Engine::Color tint;
    bool isSelected = false;
};

/// Beside a button or toggle: while it is held, its face sinks onto the shadows of its texts. They have to fall to the right or upwards.
class SelectableEffectShadow : public Engine::Component,
                               public Engine::IPointerDown,
                               public Engine::IPointerUp,
                               public Engine::IPointerHover
{
    DESCRIBE(SelectableEffectShadow, Component)

public:
    void OnPointerDown(Engine::PointerEvent&) override { Follow(hovered, true); }
    void OnPointerUp(Engine::PointerEvent&) override { Follow(hovered, false); }
    void OnPointerEnter() override { Follow(true, pressed); }
    void OnPointerExit() override { Follow(false, pressed); }

protected:
    void OnEnabled() override { ResetDistance(); }

private:
    struct Shadow
    {
        Engine::Weak<Engine::Text> text;
        Engine::Vector2 baseDistance;
    };

    void Follow(bool isHovered, bool isPressed);
    void ResetDistance();
    void SetHeight(float value);
    std::vector<Shadow>& Shadows();

    bool hovered = false, pressed = false;
    std::vector<Shadow> shadows;
    float height = 1; // 0 when it is down
};

}
