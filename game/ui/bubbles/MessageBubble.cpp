/*
 * Lays out a message box and pops it in and out by scale and alpha together. ShowAsync first hides
 * the box, then sets text, place, size and tail, and only then pops it in, so the changes are not
 * seen. PopTo serves both directions.
 */
#include "game/ui/bubbles/MessageBubble.h"

#include "engine/drawing/Fades.h"
#include "game/Prelude.h"

using namespace Custom;

namespace MessageBubble
{

REGISTER(MessageBubble)

void MessageBubble::OnCreated()
{
    canvasGroup = GetNode().Get<Opacity>();
    if (!canvasGroup) Q7NLogger::LogError("(OnCreated) canvasGroup is null!");
}

void MessageBubble::SetDefault()
{
    messageBoxTfm->SetScale(0);
    if (auto* opacity = GetNode().Get<Opacity>()) opacity->SetAlpha(0); // also before it has been in play
}

float MessageBubble::WidthOf(BubbleLength bubbleLength)
{
    // Long shares the default branch with any value that has no case of its own.
    switch (bubbleLength)
    {
    case BubbleLength::Tiny: return TinyBoxWidth;
    case BubbleLength::Short: return ShortBoxWidth;
    case BubbleLength::Full: return FullBoxWidth;
    default: return LongBoxWidth;
    }
}

Task<> MessageBubble::ShowAsync(std::string message, Location location, float tailX, TailLocation tailLocation, BubbleLength bubbleLength,
                                float height, float fontSize)
{
    SetDefault();
    SetMessage(std::move(message));
    messageText->SetFontSize(fontSize);
    const float x = location == Location::Left ? -100 : location == Location::Right ? 100 : 0;
    messageBoxTfm->SetAnchoredPosition({x, 0, 0});
    messageBoxTfm->SetSize({WidthOf(bubbleLength), height});
    // At most one tail shows; HideTail matches neither side, so both go off. The shown one takes
    // tailX but keeps its own height.
    for (const auto& [tail, side] : {std::pair(bubbleTailTop, TailLocation::Above), std::pair(bubbleTailBottom, TailLocation::Below)})
    {
        tail->SetActive(side == tailLocation);
        if (side == tailLocation) tail->SetAnchoredPosition({tailX, tail->AnchoredPosition().y, 0});
    }
    co_await ShowAsyncWithoutSetting();
}

Task<> MessageBubble::PopTo(float share, float duration)
{
    // The share is scale and alpha alike: 1 shows, 0 hides. Only the fade is awaited, which is
    // enough because both tweens last equally long.
    scaling = ScaleTo(*messageBoxTfm, share, duration).SetEase(EaseKind::OutSine);
    return Fade(share, duration);
}

Task<> MessageBubble::Fade(float alpha, float duration)
{
    Tween& fade = FadeTo(*canvasGroup, alpha, duration);
    // The slot holds the running fade, while the local reference is what is awaited.
    fading = fade;
    co_await fade.Ended();
}

}
