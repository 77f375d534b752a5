#pragma once

#include "engine/scene/Binding.h"
#include "engine/scene/Component.h"
#include "game/Prelude.h"

/// Lets an animation make a sound: <event at="0.2" call="PlaySound(boing3)"/>
class AnimatorSound : public Component
{
    DESCRIBE(AnimatorSound, Component, PlaySound)

public:
    void PlaySound(const std::string& clipName);
};

/// Lets an animation that many templates share call what each of them names:
///     <AnimationEventInvoker onInvoke="OnOpened"><additionalCallbacks key="lid" callback="OnLidOff, Burst"/></AnimationEventInvoker>
class AnimationEventInvoker : public Component
{
    DESCRIBE(AnimationEventInvoker, Component, onInvoke, additionalCallbacks, InvokeEvent, InvokeAdditionalEvent)

public:
    struct CallbackData
    {
        DESCRIBE_RECORD(CallbackData, key, callback)
        std::string key;
        std::vector<Binding> callback;
    };

    void InvokeEvent() { Invoke(onInvoke); }
    void InvokeAdditionalEvent(const std::string& key); // of every entry that has it

private:
    void Invoke(const std::vector<Binding>& calls);

    std::vector<Binding> onInvoke;
    std::vector<CallbackData> additionalCallbacks;
};

std::string CheckValue(const std::vector<AnimationEventInvoker::CallbackData>& entries, const Object& owner);
