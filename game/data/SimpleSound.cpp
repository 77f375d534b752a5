/*
 * Plays clips by name through two separate pools, one for effects and one for music. The name
 * decides the pool, and the switches in VQSoundHelper are asked at the moment of playing. Effects
 * are held apart by the time each name last started, while music is guarded by whether its source
 * is playing or fading.
 */
#include "game/data/SimpleSound.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/interface/Button.h"
#include "engine/sound/VoicePool.h"
#include "game/Prelude.h"
#include "platform/sound/VQSoundHelper.h"

namespace
{

VoicePool sfxAudios("SFX_Audio"), bgmAudios("BGM Audio");
std::map<std::string, double, std::less<>> lastPlayTime; // in game time

bool IsMusic(std::string_view name) { return name.find("bgm") != name.npos; }

// A name of the other kind gives null just as an unknown one does: Play with a "bgm" name logs an
// error and stays silent.
Ref<AudioClip> FindClip(std::string_view name, bool isMusic) { return IsMusic(name) == isMusic ? AudioClip::Named(name) : nullptr; }

Ref<AudioClip> FindOrComplain(std::string_view name, bool isMusic)
{
    Ref<AudioClip> clip = FindClip(name, isMusic);
    if (!clip) Q7NLogger::LogError("해당 사운드를 찾을 수 없음: {}", name);
    return clip;
}

}

// Buttons use Play's defaults, so two clicks within 0.05 s sound once.
static const AtStart letsButtonsClick(StartStage::BeforeFirstScene,
                                      [] { Button::PlaySound = [](const std::string& name) { SimpleSound::Play(name); }; });

Ref<AudioClip> SimpleSound::GetClip(std::string_view name)
{
    Ref<AudioClip> clip = FindClip(name, false);
    if (!clip) Q7NLogger::Log("해당 클립을 찾을 수 없음: {}", name);
    return clip;
}

void SimpleSound::Play(std::string_view name, bool loop, float minInterval, float volume, float pitch)
{
    const Ref<AudioClip> clip = FindOrComplain(name, false);
    if (!clip || !VQSoundHelper::EnableSFX()) return;
    double& last = lastPlayTime[std::string(name)];
    // A refused call does not move the time on: after a start at 10.00, a call at 10.03 is dropped
    // and one at 10.06 plays.
    if (float(Frame.Time - last) < minInterval) return;
    last = Frame.Time;
    sfxAudios.Play(clip, loop, volume, pitch);
}

void SimpleSound::Stop(std::string_view name)
{
    const Ref<AudioClip> clip = FindOrComplain(name, IsMusic(name));
    if (!clip) return;
    bool isHeld = false;
    for (AudioSource* source : (IsMusic(name) ? bgmAudios : sfxAudios).Sources())
    {
        if (source->Clip().Get() != clip.Get()) continue;
        isHeld = true;
        if (source->IsPlaying()) return source->Stop();
    }
    // An effect that has already ended is ordinary and goes unreported.
    if (!isHeld && IsMusic(name)) Q7NLogger::LogError("해당 사운드가 재생 중이 아님: {}", name);
}

void SimpleSound::PlayBGM(std::string_view name, bool loop, float volume)
{
    const Ref<AudioClip> clip = FindOrComplain(name, true);
    if (!clip || !VQSoundHelper::EnableBGM()) return;
    // A track that is fading out does not count as playing, so asking for it again starts it on a
    // source anew.
    for (const AudioSource* source : bgmAudios.Sources())
        if (source->Clip().Get() == clip.Get() && source->IsPlaying() && !Tweens::IsTweening(*source)) return;
    for (const AudioSource* source : bgmAudios.Sources())
        if (!source->IsPlaying()) Tweens::KillTarget(*source); // a fade that outlasts its track would stop the next one
    bgmAudios.Play(clip, loop, volume);
}

void SimpleSound::StopBGM(float fadeSec)
{
    for (AudioSource* source : bgmAudios.Sources())
    {
        // Comes before the check for playing, so that a source whose track has ended loses its old
        // fade too.
        Tweens::KillTarget(*source);
        if (!source->IsPlaying()) continue;
        if (fadeSec == 0) source->Stop();
        else FadeVolume(*source, 0, std::abs(fadeSec)).OnComplete([source] { source->Stop(); });
    }
}
