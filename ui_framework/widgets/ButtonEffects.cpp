#include "ui_framework/widgets/ButtonEffects.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"

namespace Q7NModule
{

using namespace Engine;

REGISTER(ButtonGraphics)
REGISTER(SelectableEffectShadow)

void ButtonGraphics::OnStateChanged()
{
    const Ptr<Renderer> graphic = Graphic();
    if (graphic && graphics.empty())
        for (Renderer* below : graphic->GetNode().GetAllBelow<Renderer>(true)) graphics.push_back({below, below->GetColor()});
    Button::OnStateChanged();
    StartColorTweenRecursive(StateColor());
}

void ButtonGraphics::StartColorTweenRecursive(Color targetColor)
{
    const auto show = [this](const Color& color)
    {
        tint = color;
        for (const Tinted& one : graphics)
            if (one.graphic) one.graphic->SetColor(one.own * tint);
    };
    Tweens::KillTarget(*this);
    if (fadeDuration > 0 && IsActive()) TweenTo<Color>(*this, [this] { return tint; }, show, targetColor, fadeDuration).SetUnscaled();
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
