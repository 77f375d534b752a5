/*
 * Describes a bubble that can be laid out and shown in one call, or shown as it stands by a caller
 * who laid it out before. Showing and hiding are virtual and return tasks, so a derived bubble can
 * bring its own motion and still be awaited in the same way.
 */
#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Opacity.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

namespace MessageBubble
{

enum class Location : int { Middle, Left, Right };
enum class TailLocation : int { Below, Above, HideTail };
enum class BubbleLength : int { Tiny, Short, Long, Full };

/// A box with a short text and a tail, which pops in and out. MessageBubbleHelper shows it.
class MessageBubble : public Component
{
    DESCRIBE(MessageBubble, Component, messageBoxTfm, messageText, bubbleTailTop, bubbleTailBottom)

public:
    static constexpr float ShowDur = 0.25f, HideDur = 0.1f;
    static constexpr float TinyBoxWidth = 360, ShortBoxWidth = 420, LongBoxWidth = 520, FullBoxWidth = 650;

    virtual Task<> ShowAsync(std::string message, Location location, float tailX, TailLocation tailLocation, BubbleLength bubbleLength,
                             float height, float fontSize);
    // ShowAsync ends in this call too, so an override changes both ways of showing.
    virtual Task<> ShowAsyncWithoutSetting() { return PopTo(1, ShowDur); }
    // Leaves the node active at scale and alpha 0; giving it back is up to the caller.
    virtual Task<> HideAsync() { return PopTo(0, HideDur); }

    void SetDefault(); // out of sight
    void SetMessage(std::string message) { messageText->SetText(std::move(message)); }

protected:
    void OnCreated() override;
    Task<> Fade(float alpha, float duration);

private:
    static float WidthOf(BubbleLength bubbleLength);
    Task<> PopTo(float share, float duration);

    Weak<Node> messageBoxTfm, bubbleTailTop, bubbleTailBottom;
    Weak<Text> messageText;
    // Taken from the bubble's own node in OnCreated; Fade needs it.
    Weak<Opacity> canvasGroup;
    AnimationSlot scaling, fading;
};

}
