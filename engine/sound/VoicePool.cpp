/*
 * Plays clips on a growing set of reusable audio sources. Play asks FindIdle for a living source
 * that is not playing, and otherwise has At append one; then it sets clip, loop, volume and pitch
 * before it starts the source. The pool holds its sources weakly, so the lookups skip destroyed
 * ones and At strikes them out.
 */
#include "engine/sound/VoicePool.h"

#include "engine/scene/Scene.h"

namespace Engine
{

std::vector<AudioSource*> VoicePool::Sources() const
{
    std::vector<AudioSource*> all;
    for (const Weak<AudioSource>& source : sources)
        if (source) all.push_back(source.IfAlive());
    return all;
}

AudioSource* VoicePool::FindIdle() const
{
    for (const Weak<AudioSource>& source : sources)
        if (source && !source->IsPlaying()) return source.IfAlive();
    return nullptr;
}

Node& VoicePool::Holder() const
{
    // One map serves all pools of the program, so equal names lead to the same node. A node that
    // was destroyed is made anew at the next call.
    static std::map<std::string, Weak<Node>> holders;
    Weak<Node>& holder = holders[holderName];
    if (!holder)
    {
        holder = Node::Create(holderName);
        Scenes::Keep(*holder);
    }
    return *holder;
}

AudioSource& VoicePool::At(size_t index)
{
    // Dead entries go first, so that index counts living sources: with three listed and one dead,
    // Play asks for At(2), which strikes one out and adds one.
    std::erase_if(sources, [](const Weak<AudioSource>& source) { return !source; });
    while (sources.size() <= index)
    {
        AudioSource& added = Node::Create(fmt::format("{}_{}", name, sources.size()), Holder())->Add<AudioSource>();
        added.SetVolume(0);
        sources.emplace_back(&added);
    }
    return *sources[index];
}

AudioSource& VoicePool::Play(const Ref<AudioClip>& clip, bool loop, float volume, float pitch)
{
    AudioSource* const idle = FindIdle();
    AudioSource& source = idle ? *idle : At(Sources().size());
    source.SetClip(clip);
    source.SetLoops(loop);
    source.SetVolume(volume);
    source.SetPitch(pitch);
    source.Play();
    return source;
}

Tween& FadeVolume(AudioSource& source, float volume, float seconds)
{
    return TweenTo<float>(source, [&source] { return source.Volume(); }, [&source](const float& value) { source.SetVolume(value); }, volume,
                          seconds)
        .SetEase(EaseKind::Linear);
}

Tween& GlidePitch(AudioSource& source, float pitch, float seconds)
{
    return TweenTo<float>(source, [&source] { return source.Pitch(); }, [&source](const float& value) { source.SetPitch(value); }, pitch,
                          seconds)
        .SetEase(EaseKind::Linear);
}

}
