/*
 * Keeps a shared list of interface parts and tells them to hide or return, in the order they
 * subscribed. UIHideComponent joins it while it exists and plays one TweenAnimation forward to
 * hide, backwards to return.
 */
#include "game/ui/animations/UIHideController.h"

#include "game/Prelude.h"

REGISTER(UIHideComponent)

void UIHideController::Subscribe(IHideControl& component)
{
    components.push_back(&component);
    ++changes;
}

void UIHideController::Unsubscribe(IHideControl& component)
{
    // Removes one entry per call; a part that is not listed changes nothing.
    const auto found = std::ranges::find(components, &component);
    if (found == components.end()) return;
    components.erase(found);
    ++changes;
}

void UIHideController::TellAll(void (IHideControl::*operation)())
{
    const int before = changes;
    // A called part may subscribe or leave, which shifts the list under the index, so any change
    // ends the round.
    for (size_t i = 0; i < components.size() && changes == before; ++i) Guard([&] { (components[i]->*operation)(); });
    if (changes != before) Q7NLogger::LogWarning("UIHideController: a part came or went while the parts were told; the rest was skipped");
}

Ptr<TweenAnimation> UIHideComponent::TweenAnimator()
{
    if (!tweenAnimator) tweenAnimator = GetNode().Get<TweenAnimation>();
    return tweenAnimator;
}

void UIHideComponent::Hide()
{
    if (const Ptr<TweenAnimation> animator = TweenAnimator()) animator->PlayForward();
}

void UIHideComponent::Restore()
{
    if (const Ptr<TweenAnimation> animator = TweenAnimator()) animator->PlayBackwards();
}
