/*
 * Two effects that carry a button's state beyond its own face. ButtonGraphics picks a colour for
 * the state and multiplies it into the renderers below its graphic, remembering their own colours
 * so that tints do not pile up. SelectableEffectShadow turns pointer events into a height between
 * 0 and 1, by which it scales the shadows of the texts. Both gather their targets on first use and
 * stop a running tween before they start another.
 */
#include "ui_framework/widgets/ButtonEffects.h"

#include "engine/animation/Tween.h"

namespace Q7NModule
{

using namespace Engine;

REGISTER(ButtonGraphics)
REGISTER(SelectableEffectShadow)

// ---- the colours

Color ButtonGraphics::StateColor() const
{
    // Disabled and pressed come before the mouse, and the mouse before the selection.
    if (!IsInteractableSelf() || IsPressed()) return Button::StateColor();
    return IsOver() ? highlightedColor : isSelected ? selectedColor : Button::StateColor();
}

void ButtonGraphics::SetSelected(bool value)
{
    isSelected = value;
    OnStateChanged();
}

/// Also what is hidden now: shown later, it would be the only bright thing on a disabled button.
std::vector<ButtonGraphics::Tinted>& ButtonGraphics::Graphics()
{
    if (const Ptr<Renderer> target = Graphic(); target && graphics.empty())
        for (Renderer* below : target->GetNode().GetAllBelow<Renderer>(true))
            graphics.push_back({below, below->GetColor(), below->GetColor()});
    return graphics;
}

/// What the game has changed since is the graphic's own from then on.
void ButtonGraphics::Tinted::Show(const Color& tint)
{
    if (!graphic) return;
    const Color now = graphic->GetColor();
    // Compared by channel, so a change to one leaves the rest alone. If own alpha 1 is shown as
    // 0.5 and the game sets 0.2, own alpha becomes 0.2 and the next tint of 0.5 shows 0.1.
    for (float Color::* const part : {&Color::r, &Color::g, &Color::b, &Color::a})
        if (now.*part != shown.*part) own.*part = now.*part;
    shown = own * tint;
    graphic->SetColor(shown);
}

void ButtonGraphics::StartColorTweenRecursive(Color targetColor, bool instant)
{
    const auto show = [this](const Color& color)
    {
        tint = color;
        for (Tinted& one : Graphics()) one.Show(tint);
    };
    Tweens::KillTarget(*this);
    // Even with an unchanged tint show runs, which takes in colours that the game has set
    // meanwhile.
    if (instant || fadeDuration <= 0 || tint == targetColor) show(targetColor);
    else TweenTo<Color>(*this, [this] { return tint; }, show, targetColor, fadeDuration).SetUnscaled();
}

// ---- the shadows

/// Also those of hidden texts, which would not sink with the others once they are shown.
std::vector<SelectableEffectShadow::Shadow>& SelectableEffectShadow::Shadows()
{
    if (shadows.empty())
        for (Text* text : Ptr(GetNode().Get<Control>())->Graphic()->GetNode().GetAllBelow<Text>(true))
            if (const Vector2 distance = text->Shadow(); distance.x > 0 || distance.y > 0) shadows.push_back({text, distance});
    return shadows;
}

void SelectableEffectShadow::SetHeight(float value)
{
    height = value;
    for (const Shadow& shadow : Shadows())
        if (shadow.text) shadow.text->SetShadow(shadow.baseDistance * height);
}

void SelectableEffectShadow::ResetDistance()
{
    hovered = pressed = false;
    Tweens::KillTarget(*this);
    if (height != 1) SetHeight(1);
}

void SelectableEffectShadow::Follow(bool isHovered, bool isPressed)
{
    hovered = isHovered;
    pressed = isPressed;
    Tweens::KillTarget(*this);
    // Down only while held and hovered, so sliding off raises it again. Time shrinks with the way
    // left: from 0.4 up to 1 at a FadeDuration of 0.1 takes 0.06 seconds.
    const float goal = hovered && pressed ? 0 : 1, time = Ptr(GetNode().Get<Control>())->FadeDuration() * std::abs(goal - height);
    if (time > 0)
        TweenTo<float>(*this, [this] { return height; }, [this](const float& now) { SetHeight(now); }, goal, time)
            .SetEase(EaseKind::Linear);
    else if (height != goal) SetHeight(goal);
}

}
