#pragma once

#include "engine/animation/Tween.h"
#include "engine/sound/AudioSource.h"

namespace Engine
{

/// Sources that outlive every scene and are taken again once they have played. They are called Name_0, Name_1…, below a node that
/// pools of one holder's name share. The pool only grows.
class VoicePool
{
public:
    explicit VoicePool(std::string holderName, std::string name = "Voice") : holderName(std::move(holderName)), name(std::move(name)) {}

    std::vector<AudioSource*> Sources() const; // the oldest first
    AudioSource* FindIdle() const;
    AudioSource& At(size_t index); // makes those that are lacking, silent

    /// On the first idle source, or on a new one.
    AudioSource& Play(const Ref<AudioClip>& clip, bool loop, float volume, float pitch = 1);

private:
    Node& Holder() const;

    std::string holderName, name;
    std::vector<Weak<AudioSource>> sources;
};

// Evenly, from where it is.
Tween& FadeVolume(AudioSource& source, float volume, float seconds);
Tween& GlidePitch(AudioSource& source, float pitch, float seconds);

}
