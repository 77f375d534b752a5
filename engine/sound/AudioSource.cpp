/*
 * Mixes the playing sources into one stereo stream for SDL, and without a device moves them on by
 * the clock, so that sounds still end in time. A source shares its Voice, the state of its
 * playing, with the one AudioMixer, and both touch it only under the mixer's mutex. A change first
 * catches up with the clock, then alters the voice. The device's thread decodes ahead on copies
 * without the lock, then takes it to add up the voices and drop those that have ended.
 */
#include "engine/sound/AudioSource.h"

#include "engine/core/Calendar.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioStream.h"

#include <SDL.h>

#include <atomic>
#include <mutex>

namespace Engine
{

struct AudioSource::Voice
{
    std::shared_ptr<AudioStream> stream; // only the device's thread asks it for anything
    double at = 0, length = 0; // frames; in a loop, those of all rounds
    float volume = 1, pitch = 1;
    bool loops = false, isPlaying = false;

    /// From which it makes so many frames, beginning with the one it has reached.
    std::span<const AudioClip::Frame> Next(size_t count) const
    {
        // Reading starts at a whole frame; the 3 to spare cover the fraction of at and the
        // neighbour that the mixing blends in. 1024 frames at pitch 1.5 need 1536 + 3 = 1539.
        const size_t from = size_t(at), needed = size_t(double(count) * std::abs(pitch)) + 3;
        return stream->Frames(from, loops ? needed : std::min(needed, size_t(length) - from));
    }
};

/// Adds up all voices on the device's thread.
class AudioMixer
{
public:
    using Voice = AudioSource::Voice;

    static AudioMixer& Main()
    {
        [[clang::no_destroy]] static AudioMixer mixer; // the device's thread may still ask for it at the very end
        return mixer;
    }

    bool Open()
    {
        if (device) return true;
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
        SDL_AudioSpec wanted{}, got{};
        wanted.freq = AudioClip::Rate;
        wanted.format = AUDIO_S16SYS;
        wanted.channels = 2;
        wanted.samples = 1024;
        wanted.callback = [](void*, Uint8* stream, int bytes)
        { Main().Mix({reinterpret_cast<AudioClip::Frame*>(stream), size_t(bytes) / sizeof(AudioClip::Frame)}); };
        // With 0 allowed changes SDL converts for the hardware itself, so Mix can count on 16-bit
        // stereo at 48,000. The device starts paused, so no callback comes before the next line.
        device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, 0);
        if (device) SDL_PauseAudioDevice(device, 0);
        return device != 0;
    }

    void Close()
    {
        // Must not hold the mutex: SDL waits here for the callback to finish, and the callback
        // takes it. device is 0 from here on, so the clock takes over.
        if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
    }

    /// From the beginning. What the voice played before ends with this call, after the lock.
    void Play(const std::shared_ptr<Voice>& voice, Voice what)
    {
        std::lock_guard lock(mutex);
        // Before the swap, or without a device the new sound would be charged with time from
        // before its start. It may also drop this voice from the list, so the search comes after.
        CatchUp();
        std::swap(*voice, what);
        if (std::ranges::find(voices, voice) == voices.end()) voices.push_back(voice);
    }

    /// Changes a voice while the device does not read it.
    template <class Change> auto With(Voice& voice, Change&& change)
    {
        std::lock_guard lock(mutex);
        CatchUp();
        return change(voice);
    }

    std::atomic<float> master = 1;
    std::atomic<bool> isPaused = false, isListenerPaused = false;

private:
    bool IsSilent() const { return isPaused || isListenerPaused; }

    /// Ahead of the mixing, which keeps the main thread waiting when it has something to say to a voice.
    void DecodeFor(size_t count)
    {
        if (IsSilent()) return;
        {
            std::lock_guard lock(mutex);
            for (const auto& voice : voices)
                if (voice->isPlaying) heard.push_back(*voice);
        }
        // The copies hold their streams, so a Play meanwhile cannot free one in use. Mix then asks
        // for the same frames and finds them decoded; only a change in between leaves it work
        // under the lock.
        for (const Voice& voice : heard) voice.Next(count);
        heard.clear();
    }

    /// What they were playing, for the caller to let go.
    std::vector<std::shared_ptr<AudioStream>> DropEnded()
    {
        std::vector<std::shared_ptr<AudioStream>> streams;
        std::erase_if(voices, [&](const auto& voice)
        {
            if (!voice->isPlaying) streams.push_back(std::move(voice->stream));
            return !voice->isPlaying;
        });
        return streams;
    }

    static void Advance(Voice& voice, double frames)
    {
        // A negative pitch plays forward as well, and at 0 the voice stands still. At pitch 2 a
        // clip of 48,000 frames is over after 24,000.
        voice.at += frames * std::abs(voice.pitch);
        if (!voice.loops && voice.at >= voice.length) voice.isPlaying = false;
    }

    /// Without a device the voices go on by the clock.
    void CatchUp()
    {
        const double now = Monotonic::MachineSeconds();
        // last moves even if nothing advances, so time measured while silent is not made up later.
        const double seconds = now - std::exchange(last, now);
        if (device || IsSilent()) return;
        for (const auto& voice : voices)
            if (voice->isPlaying) Advance(*voice, seconds * AudioClip::Rate);
        DropEnded();
    }

    void Mix(std::span<AudioClip::Frame> out)
    {
        DecodeFor(out.size());
        std::vector<std::shared_ptr<AudioStream>> ended; // let go after the lock
        std::lock_guard lock(mutex);
        sum.assign(out.size() * 2, 0);
        if (!IsSilent())
            for (const auto& voice : voices)
            {
                if (!voice->isPlaying) continue;
                const float gain = voice->volume * master;
                const std::span<const AudioClip::Frame> frames = voice->Next(out.size());
                const double start = std::floor(voice->at);
                for (size_t i = 0; i < out.size() && voice->isPlaying; ++i)
                {
                    const double place = voice->at - start;
                    // The last frame of a sound has no neighbour and is blended with itself. A
                    // place of 2.25 takes a quarter of frame 3 and the rest of frame 2.
                    const size_t at = size_t(place), next = std::min(at + 1, frames.size() - 1);
                    const float t = float(place - double(at));
                    const AudioClip::Frame &a = frames[at], &b = frames[next];
                    sum[2 * i] += (float(a.left) + (float(b.left) - float(a.left)) * t) * gain;
                    sum[2 * i + 1] += (float(a.right) + (float(b.right) - float(a.right)) * t) * gain;
                    Advance(*voice, 1);
                }
            }
        ended = DropEnded();
        // many sounds at once are pressed together rather than cut off
        const auto press = [](float value)
        {
            constexpr float knee = 24000;
            const float size = std::abs(value);
            // Up to the knee nothing changes; above it the curve leaves with slope 1 and nears
            // 32767, so the cast cannot overflow. 32,000 becomes about 29,247, and 48,000 about
            // 32,199.
            if (size > knee) value = std::copysign(knee + (32767 - knee) * (1 - std::exp((knee - size) / (32767 - knee))), value);
            return int16_t(value);
        };
        for (size_t i = 0; i < out.size(); ++i) out[i] = {press(sum[2 * i]), press(sum[2 * i + 1])};
    }

    SDL_AudioDeviceID device = 0;
    std::mutex mutex;
    std::vector<std::shared_ptr<Voice>> voices;
    std::vector<Voice> heard; // as they were when the device's thread began to decode
    std::vector<float> sum;
    double last = Monotonic::MachineSeconds();
};

REGISTER(AudioSource)

AudioSource::AudioSource() : voice(std::make_shared<Voice>()) {}

AudioSource::~AudioSource()
{
    // The mixer may still hold its share of the voice, so it is only told to stop; a later
    // DropEnded takes it off the list.
    AudioMixer::Main().With(*voice, [](Voice& at) { at.isPlaying = false; });
}

void AudioSource::SetClip(Ref<AudioClip> value)
{
    if (value == clip) return;
    Stop();
    clip = std::move(value);
}

void AudioSource::SetLoops(bool value)
{
    loops = value;
    AudioMixer::Main().With(*voice, [&](Voice& at)
    {
        at.loops = value;
        // at has counted all rounds: 250,000 in a clip of 100,000 becomes 50,000. A voice that
        // never played has length 0, for which fmod would give no number.
        if (!value && at.length > 0) at.at = std::fmod(at.at, at.length); // this round is its last
    });
}

void AudioSource::SetVolume(float value)
{
    volume = value;
    AudioMixer::Main().With(*voice, [&](Voice& at) { at.volume = value; });
}

void AudioSource::SetPitch(float value)
{
    pitch = value;
    AudioMixer::Main().With(*voice, [&](Voice& at) { at.pitch = value; });
}

void AudioSource::Play()
{
    if (!clip) return;
    // Each Play gets a new stream, as the device's thread may still be reading the old one. The
    // file is opened at the first Frames, not here.
    AudioMixer::Main().Play(voice, {.stream = std::make_shared<AudioStream>(clip->recording),
                                    .length = double(clip->recording->frames),
                                    .volume = volume,
                                    .pitch = pitch,
                                    .loops = loops,
                                    .isPlaying = true});
}

void AudioSource::Stop()
{
    AudioMixer::Main().With(*voice, [](Voice& at) { at.isPlaying = false; });
}
bool AudioSource::IsPlaying() const
{
    // With catches up first, so without a device the question itself finds the end: 2.5 seconds
    // after the start, a clip of 96,000 frames has been advanced by 120,000.
    return AudioMixer::Main().With(*voice, [](Voice& at) { return at.isPlaying; });
}
void AudioSource::SetMasterVolume(float value) { AudioMixer::Main().master = value; }
void AudioSource::PauseAll(bool isPaused) { AudioMixer::Main().isPaused = isPaused; }
void AudioSource::SetListenerPaused(bool value) { AudioMixer::Main().isListenerPaused = value; }
bool AudioSource::IsListenerPaused() { return AudioMixer::Main().isListenerPaused; }
bool AudioSource::OpenDevice() { return AudioMixer::Main().Open(); }
void AudioSource::CloseDevice() { AudioMixer::Main().Close(); }

static const AtStart install(StartStage::Earliest, [] { Scenes::Paused.Add(AudioSource::PauseAll); });

}
