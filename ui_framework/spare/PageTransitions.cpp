/*
 * Hides the change from one page to the next behind a canvas sorted in front, either by fading a
 * coloured image or by resizing a hole in a black one. TransitionOut covers and TransitionIn
 * uncovers, and both run the same coroutine with its ends swapped. The canvas is built on first
 * use, then switched on for a half and off after it.
 */
#include "ui_framework/spare/PageTransitions.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Masks.h"

namespace Q7NModule::Thimbrel
{

using namespace Engine;

/// A canvas over pages and popups.
static Ref<Node> MakeCanvas(const char* name)
{
    const Ref<Node> canvas = Node::Create(name);
    canvas->Add<Canvas>().SetSorting(SortingLayer::Front, 1000);
    return canvas;
}

void FadeTransition::SetFadeColor(Color value)
{
    fadeColor = value;
    // The image's alpha belongs to the running fade and is kept; the alpha of value never reaches
    // the image.
    if (fadeImage) fadeImage->SetColor(value.WithAlpha(fadeImage->GetColor().a));
}

Task<> FadeTransition::Fade(float from, float to)
{
    if (!fadeImage)
    {
        const Ref<Node> image = Node::Create("Image", MakeCanvas("[FadeTransition]"));
        image->Stretch();
        fadeImage = &image->Add<Image>();
    }
    const Ref<Node> canvas(fadeImage->GetNode().Parent());
    const double start = Frame.Time;
    fadeImage->SetColor(fadeColor.WithAlpha(from));
    canvas->SetActive(true);
    // The image is weak and may die during a wait, so it is tested again before it is touched.
    while (fadeImage && fadeImage->GetColor().a != to)
    {
        // With a Duration of 1, 0.25 seconds give 0.25 / 0.5 = 0.5, half the fade. The clamp ends
        // at exactly 1, which lets the alpha meet its goal and the loop stop.
        const float share = Duration > 0 ? std::clamp(float(Frame.Time - start) / (Duration / 2), 0.f, 1.f) : 1;
        fadeImage->SetAlpha(Lerp(from, to, share));
        co_await Frame.Next();
    }
    canvas->SetActive(false);
}

Task<> SpotlightTransition::Change(bool isOpening)
{
    if (!mask)
    {
        const Ref<Node> hole = Node::Create("Mask", MakeCanvas("[SpotlightTransition]"));
        hole->Add<Image>().SetSprite("Spot");
        ShapeClip& clip = hole->Add<ShapeClip>();
        clip.SetImageShown(false);
        // Inverted, the clip shows its child MaskBg outside the spot, so the spot is the hole.
        clip.SetInverted(true);
        const Ref<Node> background = Node::Create("MaskBg", hole);
        background->SetSize({3000, 3000});
        background->Add<Image>().SetColor({0, 0, 0, 1});
        mask = hole;
    }
    const Ref<Node> canvas(mask->Parent());
    const Vector2 screen = canvas->Size();
    // On a canvas of 1920 by 1080 this is 2304, more than the diagonal of about 2203, so the open
    // hole clears the corners.
    const float wide = 1.2f * std::max(screen.x, screen.y);
    const Vector2 open{wide, wide};
    mask->SetSize(isOpening ? Vector2() : open);
    canvas->SetActive(true);
    co_await SizeTo(*mask, isOpening ? open : Vector2(), Duration / 2).SetEase(isOpening ? EaseKind::InQuad : EaseKind::OutQuad).Ended();
    canvas->SetActive(false);
}

Task<> SpotlightTransition::TransitionIn(Ptr<PageHandler>) { return Change(true); }
Task<> SpotlightTransition::TransitionOut(Ptr<PageHandler>) { return Change(false); }

}
