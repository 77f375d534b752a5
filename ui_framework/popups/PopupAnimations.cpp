/*
 * Each opening puts the root into its start state within the call, starts the tweens and returns a
 * task that ends with the root's own movement. Curtain and fade tweens run beside it and nobody
 * waits for them. Closings that move the root wait for the end themselves, because they then put
 * back what the next opening may not set.
 */
#include "ui_framework/popups/PopupAnimations.h"

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Fades.h"
#include "engine/drawing/Opacity.h"

namespace Q7NModule::Thimbrel
{

using namespace Engine;

REGISTER(DefaultAnimation)
REGISTER(ScaleAnimation)
REGISTER(SlideAnimation)

static void Darken(const Weak<Image>& curtain, float alpha, float duration)
{
    if (!curtain) return;
    curtain->SetColor({0, 0, 0, 0});
    ColorTo(*curtain, {0, 0, 0, alpha}, duration);
}

Task<> DefaultAnimation::AnimationIn()
{
    Darken(curtain, inCurtainAlpha, inCurtainDuration);
    root->SetScale(0);
    Sequence& opening = Sequence::Make();
    opening.SetId("Thimbrel_PopupOpen").SetTarget(*root);
    // The three parts add up to inDuration: with 0.25 they take 0.12, 0.08 and 0.05 seconds.
    opening.Append(ScaleTo(*root, 1.02f, inDuration * 0.48f));
    opening.Append(ScaleTo(*root, 0.995f, inDuration * 0.32f));
    opening.Append(ScaleTo(*root, 1, inDuration * 0.2f));
    return opening.Ended();
}

void ScaleAnimation::OnCreated()
{
    if (!root) return;
    // One flag is enough to add the component. An Opacity that is already on the root is picked up
    // even when both flags are off.
    if (inFadeRoot || outFadeRoot) root->GetOrAdd<Opacity>();
    canvasGroup = root->Get<Opacity>();
}

Task<> ScaleAnimation::AnimationIn()
{
    Darken(curtain, inCurtainAlpha, inCurtainDuration);
    if (inFadeRoot && canvasGroup)
    {
        canvasGroup->SetAlpha(0);
        FadeTo(*canvasGroup, 1, inDuration);
    }
    root->SetScale(inStartScale);
    return ScaleTo(*root, 1, inDuration).SetEase(inEaseType).Ended();
}

Task<> ScaleAnimation::AnimationOut()
{
    if (curtain) ColorTo(*curtain, {0, 0, 0, 0}, outDuration);
    if (outFadeRoot && canvasGroup) FadeTo(*canvasGroup, 0, outDuration);
    co_await ScaleTo(*root, outEndScale, outDuration).SetEase(outEaseType).Ended();
    // An opening without inFadeRoot does not touch the alpha, so a popup that faded out would stay
    // unseen when shown again.
    if (canvasGroup) canvasGroup->SetAlpha(1);
}

void SlideAnimation::OnCreated()
{
    const Camera* const camera = Camera::Main();
    // A screen of 1920 by 1080 with a viewport of half its width gives 960 by 1080.
    pixelSize = Screen::Size() * (camera ? camera->Viewport().Size() : Vector2(1, 1));
}

Vector2 SlideAnimation::Towards(DIRECTION direction)
{
    if (direction == DIRECTION::RANDOM) direction = DIRECTION(Random::Range(1, 5));
    switch (direction)
    {
    case DIRECTION::LEFT: return {-1, 0};
    case DIRECTION::RIGHT: return {1, 0};
    case DIRECTION::UP: return {0, 1};
    case DIRECTION::DOWN: return {0, -1};
    default: return {};
    }
}

Task<> SlideAnimation::AnimationIn()
{
    root->SetAnchoredPosition(GetTargetPosition(inDirection));
    return MoveAnchoredTo(*root, {}, inDuration).SetEase(inEaseType).Ended();
}

Task<> SlideAnimation::AnimationOut()
{
    root->SetAnchoredPosition({});
    co_await MoveAnchoredTo(*root, GetTargetPosition(outDirection), outDuration).SetEase(outEaseType).Ended();
    // The root is held weakly and may have gone during the wait.
    if (root) root->SetAnchoredPosition({});
}

}
