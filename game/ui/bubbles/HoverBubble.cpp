/*
 * Pops a bubble up above its surroundings with a blocker right beneath it, and closes it after a
 * time, at a tap on it or at a touch on the blocker. Those ways meet in Hide, whose fade ends by
 * deactivating the node; OnDisabled then clears timer and blocker once more, also when something
 * else switched the node off.
 */
#include "game/ui/bubbles/HoverBubble.h"

#include "engine/drawing/Fades.h"
#include "game/Prelude.h"
#include "game/ui/UIBlocker.h"

REGISTER(HoverBubble)

void HoverBubble::Show(Vector3 at, std::function<void()> call)
{
    whenTapped = std::move(call);
    const Node* const parent = GetNode().Parent();
    // The search starts at the parent so that it does not find the bubble's own canvas. Around
    // order 10 the bubble gets 110 and its blocker 109.
    if (const Canvas* const around = parent ? parent->GetAbove<Canvas>() : nullptr)
        canvas->SetSorting(around->GetSortingLayer(), around->SortingOrder() + 100);
    UIBlocker::Setup(Id(), [self = Weak<HoverBubble>(this)]
    {
        if (self) self->Hide();
    }, canvas->GetSortingLayer(), canvas->SortingOrder() - 1, darkens, 0.8f, PopSeconds);

    if (at != Vector3()) GetNode().SetPosition(at); // else it stays where it was
    GetNode().SetScale(1);
    GetNode().SetActive(true);
    opacity->SetAlpha(0);
    punch = PunchScale(GetNode(), {0.05f, 0.05f, 0.05f}, PopSeconds, 1);
    fade = FadeTo(*opacity, 1, PopSeconds);
    stay = DelayedCall(PopSeconds + StaySeconds, [this] { Hide(); }).SetTarget(*this);
}

void HoverBubble::Hide()
{
    if (!IsActive()) return;
    stay.Stop();
    UIBlocker::Hide(Id());
    punch = PunchScale(GetNode(), {0.1f, 0.1f, 0.1f}, PopSeconds, 1);
    fade = FadeTo(*opacity, 0, PopSeconds).OnComplete([this] { GetNode().SetActive(false); });
}

void HoverBubble::OnClickBubble()
{
    Hide();
    // Emptied before the call, so a second tap during the fade does not call it again.
    if (const auto call = std::exchange(whenTapped, nullptr)) call();
}

void HoverBubble::OnDisabled()
{
    stay.Stop();
    UIBlocker::Hide(Id());
}
