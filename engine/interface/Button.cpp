/*
 * Gives buttons, toggles and sliders their behaviour. Pointer calls change isHeld and isOver in
 * Control, and OnStateChanged then sets colour and scale to match. Clicks and drags end in Press,
 * SetOn or SetValue. The latter two store and show the new value before they tell anyone, first
 * through Changed and then through change, which gets the value as text.
 */
#include "engine/interface/Button.h"

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Opacity.h"

namespace Engine
{

REGISTER(Control)
REGISTER(Button)
REGISTER(ToggleGroup)
REGISTER(Toggle)
REGISTER(Slider)

// ---- what all have in common

bool Control::IsInteractable() const
{
    if (!isInteractable || !IsEnabled()) return false;
    // A single Opacity further up that is not touchable switches off every control below it.
    for (const Node* at = &GetNode(); at; at = at->Parent())
        if (const Opacity* opacity = at->Get<Opacity>(); opacity && !opacity->IsTouchable()) return false;
    return true;
}

void Control::SetInteractable(bool value)
{
    isInteractable = value;
    OnStateChanged();
}

void Control::OnPointerDown(PointerEvent&)
{
    isHeld = IsInteractable();
    isOver = true;
    OnStateChanged();
}

void Control::OnPointerUp(PointerEvent&)
{
    isHeld = false;
    OnStateChanged();
}

void Control::Slide(bool onto)
{
    const Color before = StateColor();
    isOver = onto;
    if (isHeld || StateColor() != before) OnStateChanged();
}

void Control::OnEnabled() { OnStateChanged(); }

void Control::OnDisabled()
{
    // FindAbove passes over disabled components, so the release may not be told here.
    isHeld = false;
    OnStateChanged();
}

Ptr<Renderer> Control::Graphic()
{
    if (!graphic) graphic = GetNode().Get<Renderer>();
    return graphic;
}

void Control::ShowColor(Color value)
{
    if (const Ptr<Renderer> shown = Graphic()) shown->SetColor(value);
}

void Control::OnStateChanged()
{
    if (isTinted) ShowColor(StateColor());
    // The former scale is kept until the press is over, and having it means that the control is
    // already scaled. With 0.9, a second call would otherwise make it 0.81.
    if (IsPressed() && !scale && pressedScale != 1)
    {
        scale = GetNode().Scale();
        GetNode().SetScale(*scale * pressedScale);
    }
    else if (!IsPressed() && scale) GetNode().SetScale(*std::exchange(scale, {}));
}

// ---- buttons

void Button::OnPointerClick(PointerEvent& event)
{
    // Fingers and the left button press; the mouse's other buttons, -2 and -3, do not.
    if (event.id >= -1) Press();
}

void Button::Press()
{
    if (!IsInteractable()) return;
    // Clicked may take the button off its node. The reference keeps it alive for the check of
    // HasNode.
    const Ref<Button> held(this);
    if (PlaySound && !sound.empty()) PlaySound(sound);
    Clicked();
    if (HasNode()) click.Invoke(GetNode());
}

// ---- toggles

void Toggle::OnPointerClick(PointerEvent&)
{
    if (!IsInteractable()) return;
    const ToggleGroup* group = GetNode().GetAbove<ToggleGroup>();
    // In a group that must have one on, a click on that one changes nothing.
    if (!isOn || !group || group->AllowsNone()) SetOn(!isOn);
}

void Toggle::SetOn(bool value, bool isTold)
{
    if (isOn == value) return;
    isOn = value;
    Show();
    // Only switching on reaches the group, so the calls for the others go no further. They report
    // false before this one reports true.
    if (ToggleGroup* group = value ? GetNode().GetAbove<ToggleGroup>() : nullptr)
        for (Toggle* other : group->GetNode().GetAllBelow<Toggle>(true))
            if (other != this) other->SetOn(false, isTold);
    if (!isTold) return;
    Changed(value);
    const std::string text = value ? "true" : "false";
    change.Invoke(GetNode(), {&text, 1});
}

void Toggle::Show()
{
    if (onRoot) onRoot->SetActive(isOn);
    if (offRoot) offRoot->SetActive(!isOn);
}

// ---- sliders

void Slider::SetValue(float to, bool isTold)
{
    // least may be the greater of the two, for a slider that runs backwards.
    to = std::clamp(isWhole ? std::round(to) : to, std::min(least, most), std::max(least, most));
    const bool hasChanged = std::exchange(value, to) != to;
    Show();
    if (!hasChanged || !isTold) return;
    Changed(value);
    const std::string text = fmt::format("{}", value);
    change.Invoke(GetNode(), {&text, 1});
}

void Slider::OnPointerDown(PointerEvent& event)
{
    Control::OnPointerDown(event);
    OnDrag(event);
}

void Slider::OnDrag(PointerEvent& event)
{
    if (!IsInteractable()) return;
    const Canvas* canvas = GetNode().GetAbove<Canvas>();
    const Vector2 at = ScreenToLocal(GetNode(), event.position, canvas ? canvas->GetCamera() : Ptr<Camera>(Camera::Main()));
    const Rect area = GetNode().LocalRect();
    // In an area that begins at -50 and is 200 wide, a touch at 0 gives 50 / 200 = 0.25, which
    // between 0 and 10 is 2.5. The 1 prevents a division by zero in an empty area.
    const float share = isUpright ? (at.y - area.y) / std::max(area.height, 1.f) : (at.x - area.x) / std::max(area.width, 1.f);
    SetValue(least + (most - least) * std::clamp(share, 0.f, 1.f));
}

void Slider::Show()
{
    const float share = most == least ? 0 : (value - least) / (most - least);
    if (fill && fill->Mode() == ImageMode::Filled) fill->SetFill(share);
    else if (fill) fill->GetNode().SetAnchors({0, 0}, isUpright ? Vector2(1, share) : Vector2(share, 1));
    if (!handle) return;
    const Vector2 at = isUpright ? Vector2(0.5f, share) : Vector2(share, 0.5f);
    handle->SetAnchors(at, at);
}

}
