/*
 * Lets animation events play a sound by its name or invoke the bindings kept under a key, and
 * gathers the problems found in those bindings.
 */
#include "game/ui/animations/AnimatorHooks.h"

#include "game/data/SimpleSound.h"

REGISTER(AnimatorSound)
REGISTER(AnimationEventInvoker)

void AnimatorSound::PlaySound(const std::string& clipName) { SimpleSound::Play(clipName); }

void AnimationEventInvoker::InvokeAdditionalEvent(const std::string& key)
{
    // It does not stop at the first match, so entries that share a key are invoked in their order.
    for (const CallbackData& entry : additionalCallbacks)
        if (entry.key == key) Invoke(entry.callback);
}

void AnimationEventInvoker::Invoke(const std::vector<Binding>& calls)
{
    // Asked before each call, since the one before may have cost this component its node.
    for (const Binding& call : calls)
        if (HasNode()) call.Invoke(GetNode());
}

std::string CheckValue(const std::vector<AnimationEventInvoker::CallbackData>& entries, const Object& owner)
{
    std::string problems;
    for (const auto& entry : entries) problems += CheckValue(entry.callback, owner);
    return problems;
}
