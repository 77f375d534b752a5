#include "game/data/SimpleSound.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/scene/Scene.h"
#include "game/Prelude.h"

using namespace Engine;

namespace
{

/// The sources of one kind, on a node that outlives every scene. They are taken again when they have played.
struct Sources
{
    const char* name;
    Weak<Node> holder;
    std::vector<Weak<AudioSource>> all;

    AudioSource& Prepare(const Ref<AudioClip>& clip, bool loop, float volume)
    {
        AudioSource& source = Free();
        source.SetClip(clip);
        source.SetLoops(loop);
        source.SetVolume(volume);
        return source;
    }

    AudioSource* Playing(std::string_view clip) const
    {
        for (const Weak<AudioSource>& source : all)
            if (source && source->IsPlaying() && source->Clip()->Name() == clip) return source.Get();
        return nullptr;
    }

private:
    AudioSource& Free()
    {
        for (const Weak<AudioSource>& source : all)
            if (source && !source->IsPlaying()) return *source;
        if (!holder)
        {
            all.clear();
            const Ref<Node> made = Node::Create(name);
            Scenes::Keep(*made);
            holder = made;
        }
        AudioSource& added = holder->Add<AudioSource>();
        all.emplace_back(&added);
        return added;
    }
};

Sources effects{"SFX_Audio"}, music{"BGM Audio"};

/// When each name was last started, in game time.
std::map<std::string, double, std::less<>> lastPlayTime;

}

Ref<AudioClip> SimpleSound::GetClip(std::string_view name)
{
    Ref<AudioClip> clip = AudioClip::Named(name);
    if (!clip) Q7NLogger::LogError("해당 사운드를 찾을 수 없음: {}", name);
    return clip;
}

void SimpleSound::Play(std::string_view name, bool loop, float minInterval, float volume, float pitch)
{
    const Ref<AudioClip> clip = GetClip(name);
    if (!clip || !IsSfxEnabled()) return;
    const auto last = lastPlayTime.find(name);
    if (last != lastPlayTime.end() && Frame.Time - last->second < minInterval) return;
    lastPlayTime.insert_or_assign(std::string(name), Frame.Time);
    AudioSource& source = effects.Prepare(clip, loop, volume);
    source.SetPitch(pitch);
    source.Play();
}

void SimpleSound::Stop(std::string_view name)
{
    for (const Sources* sources : {&music, &effects})
        if (AudioSource* source = sources->Playing(name)) return source->Stop();
}

void SimpleSound::PlayBGM(std::string_view name, bool loop, float volume)
{
    const Ref<AudioClip> clip = GetClip(name);
    if (!clip || !IsBgmEnabled()) return;
    if (const AudioSource* playing = music.Playing(name); playing && !Tweens::IsTweening(*playing)) return;
    music.Prepare(clip, loop, volume).Play();
}

void SimpleSound::StopBGM(float fadeSec)
{
    for (const Weak<AudioSource>& source : music.all)
    {
        if (!source) continue;
        Tweens::KillTarget(*source);
        if (!source->IsPlaying()) continue;
        if (fadeSec <= 0)
        {
            source->Stop();
            continue;
        }
        AudioSource* const fading = source.Get();
        TweenTo<float>(*fading, [fading] { return fading->Volume(); }, [fading](const float& volume) { fading->SetVolume(volume); }, 0,
                       fadeSec)
            .SetEase(EaseKind::Linear)
            .OnComplete([fading] { fading->Stop(); });
    }
}
