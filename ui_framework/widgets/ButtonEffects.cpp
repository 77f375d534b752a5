#include "ui_framework/widgets/ButtonEffects.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"

namespace Q7NModule
{

using namespace Engine;

REGISTER(ButtonGraphics)
REGISTER(SelectableEffectShadow)

/// A colour that the game has set since is the graphic's own from then on.
void ButtonGraphics::Tinted::Show(const Color& tint)
{
    if (!graphic) return;
    if (graphic->GetColor() != shown) own = graphic->GetColor();
    shown = own * tint;
    graphic->SetColor(shown);
}

void ButtonGraphics::OnStateChanged()
{
    const Ptr<Renderer> graphic = Graphic();
    if (graphic && graphics.empty())
        for (Renderer* below : graphic->GetNode().GetAllBelow<Renderer>(true))
            graphics.push_back({below, below->GetColor(), below->GetColor()});
    const Color before = graphic ? graphic->GetColor() : Color();
    Button::OnStateChanged();
    if (graphic) graphic->SetColor(before); // it goes there with the others
    StartColorTweenRecursive(StateColor());
}

void ButtonGraphics::StartColorTweenRecursive(Color targetColor)
{
    const auto show = [this](const Color& color)
    {
        tint = color;
        for (Tinted& one : graphics) one.Show(tint);
    };
    Tweens::KillTarget(*this);
    if (fadeDuration > 0 && IsActive() && tint != targetColor)
        TweenTo<Color>(*this, [this] { return tint; }, show, targetColor, fadeDuration).SetUnscaled();
    else show(targetColor);
}

void SelectableEffectShadow::OnEnabled()
{
    const Control* const control = GetNode().Get<Control>();
    if (shadows.empty() && control)
        for (Text* text : GetNode().GetAllBelow<Text>(true))
            if (const Vector2 distance = text->Shadow(); distance.x > 0 || distance.y > 0) shadows.push_back({text, distance});
    height = 1;
    Show();
}

void SelectableEffectShadow::OnUpdate()
{
    const Control* const control = GetNode().Get<Control>();
    const float goal = control && control->IsPressed() ? 0 : 1;
    if (height == goal) return;
    const float step = fadeDuration > 0 ? Frame.Delta / fadeDuration : 1;
    height = goal > height ? std::min(height + step, goal) : std::max(height - step, goal);
    Show();
}

void SelectableEffectShadow::Show()
{
    for (const Shadow& shadow : shadows)
        if (shadow.text) shadow.text->SetShadow(shadow.baseDistance * height);
}

}
