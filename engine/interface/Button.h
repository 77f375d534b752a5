#pragma once

#include "engine/core/Event.h"
#include "engine/drawing/Image.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Binding.h"

namespace Engine
{

/// What can be pressed, switched or moved. It shows its state by a change of colour and size.
class Control : public Component, public IPointerDown, public IPointerUp, public IPointerHover
{
    DESCRIBE(Control, Component, isInteractable, graphic, isTinted, normalColor, pressedColor, disabledColor, pressedScale)

public:
    /// False also while an Opacity above lets no touches through.
    bool IsInteractable() const;
    bool IsInteractableSelf() const { return isInteractable; }
    void SetInteractable(bool value);
    bool IsPressed() const { return isHeld && isOver; } // it rises while the finger that holds it has slid off
    Ptr<Renderer> Graphic();
    bool IsOver() const { return isOver; } // the mouse or a finger
    virtual Color StateColor() const { return !isInteractable ? disabledColor : IsPressed() ? pressedColor : normalColor; }
    virtual float FadeDuration() const { return 0; } // seconds that a change of its colour takes
    void SetPressedScale(float value) { pressedScale = value; } // 1 where something else shows the press

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter() override { Slide(true); }
    void OnPointerExit() override { Slide(false); }

protected:
    explicit Control(float pressedScale = 0.95f) : pressedScale(pressedScale) {}
    void OnEnabled() override;
    void OnDisabled() override;
    virtual void OnStateChanged();
    virtual void ShowColor(Color value); // that of its state

private:
    void Slide(bool onto);

    bool isInteractable = true;
    Weak<Renderer> graphic; // by default the one on its node
    bool isTinted = true; // else its graphic keeps the colour that it has
    Color normalColor, pressedColor{0.85f, 0.85f, 0.85f}, disabledColor{0.6f, 0.6f, 0.6f, 0.8f};
    float pressedScale;
    bool isHeld = false, isOver = false;
    std::optional<Vector3> scale;
};

class Button : public Control, public IPointerClick
{
    DESCRIBE(Button, Control, click, sound)

public:
    /// How the game plays a press. Every button has the same sound, unless its template names another, or none.
    [[clang::no_destroy]] static inline std::function<void(const std::string& name)> PlaySound;

    Event<> Clicked; // before the operation that the template names
    const Binding& Click() const { return click; }
    void SetClick(Binding value) { click = std::move(value); }

    void OnPointerClick(PointerEvent& event) override;
    void Press(); // as if it had been touched

private:
    Binding click;
    std::string sound = "button_click";
};

/// Toggles of one group are on one at a time.
class ToggleGroup : public Component
{
    DESCRIBE(ToggleGroup, Component, allowsNone)

public:
    bool AllowsNone() const { return allowsNone; }

private:
    bool allowsNone = false;
};

class Toggle : public Control, public IPointerClick
{
    DESCRIBE(Toggle, Control, isOn, onRoot, offRoot, change)

public:
    bool IsOn() const { return isOn; }
    void SetOn(bool value, bool isTold = true);
    Event<bool> Changed;

    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnCreated() override { Show(); }

private:
    void Show();

    bool isOn = false;
    Weak<Node> onRoot, offRoot; // shown while it is on or off
    Binding change; // called with the new value
};

class Slider : public Control, public IDrag
{
    DESCRIBE(Slider, Control, value, least, most, isWhole, isUpright, fill, handle, change)

public:
    Slider() : Control(1) {}
    float Value() const { return value; }
    void SetValue(float to, bool isTold = true);
    void SetRange(float from, float to)
    {
        least = from;
        most = to;
        SetValue(value);
    }
    Event<float> Changed;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerExit() override {} // it goes on following the finger
    void OnDrag(PointerEvent& event) override;

protected:
    void OnCreated() override { Show(); }
    void OnResized() override { Show(); }

private:
    void Show();

    float value = 0, least = 0, most = 1;
    bool isWhole = false, isUpright = false;
    Weak<Image> fill; // an image of mode Filled, or a rectangle that is stretched
    Weak<Node> handle;
    Binding change;
};

}
