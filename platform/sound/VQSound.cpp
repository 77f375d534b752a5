/*
 * Plays sounds and music by clip name. The first request for a name loads the clip and gives it a
 * ClipInfo with sources of its own in clipDic, and later calls reach that same object. Music uses
 * these objects too: clipsForBGM holds bare pointers into clipDic, one for each channel, and they
 * stay valid because no entry is erased here. Fades run as tweens under an id for each channel,
 * and PlayBGM and StopBGM finish the running one before they begin anything new.
 */
#include "platform/sound/VQSound.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/core/native/NativeInterface.h"

using namespace Engine;
using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;

static constexpr float usualFadeTime = 0.5f, pauseBetweenTracks = 0.3f;

// Channel 0 gives "BGM_Fade_0", so a Kill with this id leaves the fades of other channels alone.
static std::string FadeId(int channel) { return fmt::format("BGM_Fade_{}", channel); }

// ---- one clip

bool VQSound::ClipInfo::IsPlaying() const
{
    // A source running at volume 0 does not count, so a track at the silent start of its fade-in
    // is reported as not playing.
    return std::ranges::any_of(sources.Sources(), [](const AudioSource* source) { return source->Volume() > 0 && source->IsPlaying(); });
}

void VQSound::ClipInfo::SetMaxChannel(int limit)
{
    maxCnt = limit;
    // The limit counts from 1 and the index from 0: a limit of 4 asks for source 3. Without the
    // test a limit of 0 would wrap round to a huge index.
    if (limit > 0) GetPlayer(size_t(limit) - 1);
}

bool VQSound::ClipInfo::Play(float volume, bool loop, float pitch)
{
    // With a limit set, a sound that finds no idle source is dropped, and those already running
    // are left alone.
    if (maxCnt > 0 && !sources.FindIdle())
    {
        if (Instance().warnOnSkip)
            Q7NLogger::LogWarning("VQSoundHelper : ChannelCount({}) for clip[{}] exceeded. skipping..", maxCnt, clip->Name());
        return false;
    }
    sources.Play(clip, loop, volume, pitch);
    return true;
}

void VQSound::ClipInfo::Stop()
{
    for (AudioSource* source : sources.Sources())
    {
        if (!source->IsPlaying()) continue;
        source->SetVolume(0);
        source->Stop();
    }
}

void VQSound::ClipInfo::SetVolume(float volume)
{
    for (AudioSource* source : sources.Sources()) source->SetVolume(volume);
}

void VQSound::ClipInfo::SetPitch(float pitch)
{
    for (AudioSource* source : sources.Sources()) source->SetPitch(pitch);
}

// ---- the bank

VQSound& VQSound::Instance()
{
    // The lambda runs once, at the first call. If there is no settings text, the bank keeps its
    // defaults.
    static VQSound instance = []
    {
        VQSound bank;
        if (const std::string text = Resources::ReadText("VQSoundSettings"); !text.empty()) Guard([&] { FromJson(bank, ParseJson(text)); });
        return bank;
    }();
    return instance;
}

VQSound::ClipInfo* VQSound::FindClipInfoByName(std::string_view clipName)
{
    // Stop and IsPlaying come through here as well, so merely asking about a clip loads it and
    // makes its entry. A name that fails gets no entry and is looked up again next time.
    if (const auto found = clipDic.find(clipName); found != clipDic.end()) return found->second.get();
    const Ref<AudioClip> clip = AudioClip::Named(clipName);
    if (!Assertion::Check(bool(clip), fmt::format("Can't found audio clip - {}", clipName))) return nullptr;
    return (clipDic[std::string(clipName)] = std::make_unique<ClipInfo>(clip)).get();
}

void VQSound::Play(std::string_view clipName, float volume, bool loop, float pitch)
{
    if (ClipInfo* const info = FindClipInfoByName(clipName)) info->Play(volume, loop, pitch);
}

void VQSound::Stop(std::string_view clipName)
{
    if (ClipInfo* const info = FindClipInfoByName(clipName)) info->Stop();
}

void VQSound::StopAll()
{
    // Music stops too, since its clips live in the same map. The channels keep their pointers.
    for (const auto& [name, info] : clipDic) info->Stop();
}

bool VQSound::IsPlaying(std::string_view clipName)
{
    const ClipInfo* const info = FindClipInfoByName(clipName);
    return info && info->IsPlaying();
}

void VQSound::SetMaxChannelForClip(std::string_view clipName, int limit)
{
    if (ClipInfo* const info = FindClipInfoByName(clipName)) info->SetMaxChannel(limit);
}

void VQSound::SetPitch(std::string_view clipName, float pitch, bool useFade)
{
    ClipInfo* const info = FindClipInfoByName(clipName);
    if (!info) return;
    const std::string id = fmt::format("SetPitch_{}", clipName);
    Tweens::Kill(id, true);
    if (useFade) GlidePitch(info->GetPlayer(), pitch, usualFadeTime).SetId(id);
    else info->SetPitch(pitch);
}

void VQSound::SetVolumeSFX(float volume)
{
    // A clip counts as music as long as its pointer stands in a channel, and StopBGM does not
    // clear that.
    for (const auto& [name, info] : clipDic)
        if (std::ranges::count(clipsForBGM, info.get()) == 0) info->SetVolume(volume);
}

// ---- music

void VQSound::PlayBGM(std::string_view clipName, float volume, int channel, bool loop, bool useFade)
{
    if (Vorteq::NativeInterface::IsMusicPlaying()) return;
    // Channel 2 on an empty list makes three places, with 0 and 1 left null.
    if (channel >= std::ssize(clipsForBGM)) clipsForBGM.resize(size_t(channel) + 1);
    // Looked up before the channel is touched, so an unknown name leaves the old track playing.
    ClipInfo* const next = FindClipInfoByName(clipName);
    if (!next) return Q7NLogger::LogError("VQSound.PlayBGM fail : clip not found {}", clipName);
    ClipInfo* const previous = std::exchange(clipsForBGM.at(size_t(channel)), next);
    const bool wasHeard = previous && previous->IsPlaying(); // else it was still to come, and makes way unheard
    // Finishing the old fade can run its waiting callback and start the previous track, so
    // wasHeard has to be read before this.
    Tweens::Kill(FadeId(channel), true);

    // Everything is captured by value because the sequence calls this after PlayBGM has returned.
    // Stop comes before Play since previous and next may be the same clip, which would otherwise
    // be silenced again.
    const auto change = [=](float startVolume) // silent before a fade, which would have nothing to do else
    {
        if (previous) previous->Stop();
        next->Play(startVolume, loop, 1);
    };
    if (!useFade) return change(volume);
    Sequence& fade = Sequence::Make();
    fade.SetId(FadeId(channel));
    // A full change takes 0.5 s down, 0.3 s of silence and 0.5 s up, 1.3 s in all. IsPlaying is
    // asked again because the fade just finished may have been one that ended in Stop.
    if (wasHeard && previous->IsPlaying())
        fade.Append(FadeVolume(previous->GetPlayer(), 0, usualFadeTime)).Wait(pauseBetweenTracks).Call([change] { change(0); });
    else change(0);
    fade.Append(FadeVolume(next->GetPlayer(), volume, usualFadeTime));
}

void VQSound::StopBGM(int channel, bool useFade, float fadeTime)
{
    // The cast turns a negative channel into a huge number, so it leaves here too.
    if (size_t(channel) >= clipsForBGM.size()) return;
    ClipInfo* const info = OnChannel(channel);
    if (!Assertion::Check(info != nullptr, "")) return;
    const bool wasHeard = info->IsPlaying();
    Tweens::Kill(FadeId(channel), true); // always: between two tracks nothing plays, yet one is about to
    // A track that was not heard before the Kill is stopped at once, even if the Kill has just
    // started it.
    if (useFade && wasHeard && info->IsPlaying())
        FadeVolume(info->GetPlayer(), 0, fadeTime).SetId(FadeId(channel)).OnComplete([info] { info->Stop(); });
    else info->Stop();
}

void VQSound::StopBGMAll(bool useFade)
{
    for (int channel = 0; channel < std::ssize(clipsForBGM); ++channel) StopBGM(channel, useFade, usualFadeTime);
}

bool VQSound::IsPlayingBGM(int channel) const { return OnChannel(channel) && OnChannel(channel)->IsPlaying(); }

float VQSound::VolumeOfBGM() const { return OnChannel(0) ? OnChannel(0)->GetPlayer().Volume() : 0; }

void VQSound::SetVolumeBGM(float volume)
{
    for (ClipInfo* const info : clipsForBGM)
        if (info) info->GetPlayer().SetVolume(volume);
}
