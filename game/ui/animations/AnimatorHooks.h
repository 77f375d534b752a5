#pragma once

#include "engine/scene/Binding.h"
#include "engine/scene/Component.h"

/// Lets an animation make a sound: <event at="0.2" call="PlaySound(boing3)"/>
class AnimatorSound : public Engine::Component
{
    DESCRIBE(AnimatorSound, Component, PlaySound)

public:
    void PlaySound(const std::string& clipName);
};

/// Lets an animation that many templates share call what each of them names:
///     <AnimationEventInvoker onInvoke="OnOpened"><additionalCallbacks key="lid" callback="OnLidOff, Burst"/></AnimationEventInvoker>
class AnimationEventInvoker : public Engine::Component
{
    DESCRIBE(AnimationEventInvoker, Component, onInvoke, additionalCallbacks, InvokeEvent, InvokeAdditionalEvent)

public:
    struct CallbackData
    {
        DESCRIBE_RECORD(CallbackData, key, callback)
        std::string key;
        std::vector<Engine::Binding> callback;
    };

    void InvokeEvent() { Invoke(onInvoke); }
    void InvokeAdditionalEvent(const std::string& key); // of every entry that has it

private:
    void Invoke(const std::vector<Engine::Binding>& calls);

    std::vector<Engine::Binding> onInvoke;
    std::vector<CallbackData> additionalCallbacks;
};

std::string CheckValue(const std::vector<AnimationEventInvoker::CallbackData>& entries, const Engine::Object& owner);
