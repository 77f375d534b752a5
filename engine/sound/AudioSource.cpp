#include "engine/sound/AudioSource.h"

#include "engine/core/Calendar.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/scene/Scene.h"

#include <SDL.h>

#include <atomic>
#include <mutex>

namespace Engine
{

struct AudioSource::Voice
{
    std::shared_ptr<const std::span<const AudioClip::Frame>> frames;
    std::shared_ptr<const MappedFile> file;
    double at = 0;
    float volume = 1, pitch = 1;
    bool loops = false, isPlaying = false;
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
        device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &got, 0);
        if (device) SDL_PauseAudioDevice(device, 0);
        return device != 0;
    }

    void Close()
    {
        if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
    }

    void Play(const std::shared_ptr<Voice>& voice)
    {
        std::lock_guard lock(mutex);
        CatchUp();
        voice->at = 0;
        voice->isPlaying = voice->frames != nullptr;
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
    static void Advance(Voice& voice, double frames)
    {
        voice.at += frames * std::abs(voice.pitch);
        if (voice.at < double(voice.frames->size())) return;
        if (voice.loops) voice.at = std::fmod(voice.at, double(voice.frames->size()));
        else voice.isPlaying = false;
    }

    /// Without a device the voices go on by the clock.
    void CatchUp()
    {
        const double now = Monotonic::MachineSeconds();
        const double seconds = now - std::exchange(last, now);
        if (device || isPaused || isListenerPaused) return;
        for (const auto& voice : voices)
            if (voice->isPlaying) Advance(*voice, seconds * AudioClip::Rate);
        std::erase_if(voices, [](const auto& voice) { return !voice->isPlaying; });
    }

    void Mix(std::span<AudioClip::Frame> out)
    {
        std::lock_guard lock(mutex);
        sum.assign(out.size() * 2, 0);
        if (!isPaused && !isListenerPaused)
            for (const auto& voice : voices)
            {
                const float gain = voice->volume * master;
                const double before = voice->at;
                for (size_t i = 0; i < out.size() && voice->isPlaying; ++i)
                {
                    const size_t at = size_t(voice->at), next = at + 1 < voice->frames->size() ? at + 1 : voice->loops ? 0 : at;
                    const float t = float(voice->at - double(at));
                    const AudioClip::Frame &a = (*voice->frames)[at], &b = (*voice->frames)[next];
                    sum[2 * i] += (float(a.left) + (float(b.left) - float(a.left)) * t) * gain;
                    sum[2 * i + 1] += (float(a.right) + (float(b.right) - float(a.right)) * t) * gain;
                    Advance(*voice, 1);
                }
                if (voice->file)
                    voice->file->MoveOn(size_t(before) * sizeof(AudioClip::Frame), size_t(voice->at) * sizeof(AudioClip::Frame));
            }
        std::erase_if(voices, [](const auto& voice) { return !voice->isPlaying; });
        // many sounds at once are pressed together rather than cut off
        const auto press = [](float value)
        {
            constexpr float knee = 24000;
            const float size = std::abs(value);
            if (size > knee) value = std::copysign(knee + (32767 - knee) * (1 - std::exp((knee - size) / (32767 - knee))), value);
            return int16_t(value);
        };
        for (size_t i = 0; i < out.size(); ++i) out[i] = {press(sum[2 * i]), press(sum[2 * i + 1])};
    }

    SDL_AudioDeviceID device = 0;
    std::mutex mutex;
    std::vector<std::shared_ptr<Voice>> voices;
    std::vector<float> sum;
    double last = Monotonic::MachineSeconds();
};

REGISTER(AudioSource)

AudioSource::AudioSource() : voice(std::make_shared<Voice>()) {}

AudioSource::~AudioSource()
{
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
    AudioMixer::Main().With(*voice, [&](Voice& at) { at.loops = value; });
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
    AudioMixer::Main().With(*voice, [&](Voice& at)
    {
        at.frames = clip->frames;
        at.file = clip->file;
        at.volume = volume;
        at.pitch = pitch;
        at.loops = loops;
    });
    AudioMixer::Main().Play(voice);
}

void AudioSource::Stop()
{
    AudioMixer::Main().With(*voice, [](Voice& at) { at.isPlaying = false; });
}
bool AudioSource::IsPlaying() const
{
    return AudioMixer::Main().With(*voice, [](Voice& at) { return at.isPlaying; });
}
void AudioSource::SetMasterVolume(float value) { AudioMixer::Main().master = value; }
void AudioSource::PauseAll(bool isPaused) { AudioMixer::Main().isPaused = isPaused; }
void AudioSource::SetListenerPaused(bool value) { AudioMixer::Main().isListenerPaused = value; }
bool AudioSource::IsListenerPaused() { return AudioMixer::Main().isListenerPaused; }
bool AudioSource::OpenDevice() { return AudioMixer::Main().Open(); }
void AudioSource::CloseDevice() { AudioMixer::Main().Close(); }

static const AtStart install(StartStage::Earliest, [] { Scenes::Paused.Add(AudioSource::PauseAll); });

// ---- clips

using Frames = std::span<const AudioClip::Frame>;

static std::string OnBothSides(std::string_view samples)
{
    std::string stereo;
    stereo.reserve(2 * samples.size());
    for (size_t at = 0; at + 2 <= samples.size(); at += 2) stereo.append(samples, at, 2).append(samples, at, 2);
    return stereo;
}

struct Samples
{
    int channels = 0;
    std::string_view bytes;

    Frames InPlace() const { return {reinterpret_cast<const AudioClip::Frame*>(bytes.data()), bytes.size() / sizeof(AudioClip::Frame)}; }
};

static Samples SamplesIn(std::string_view wav)
{
    const auto number = [&](size_t at, int bytes)
    {
        uint32_t value = 0;
        if (at + size_t(bytes) <= wav.size()) std::memcpy(&value, wav.data() + at, size_t(bytes));
        return value;
    };
    if (!wav.starts_with("RIFF") || wav.substr(8, 4) != "WAVE") throw std::runtime_error("it is no WAV file");
    Samples samples;
    for (size_t at = 12; at + 8 <= wav.size();) // each chunk begins on an even byte
    {
        const std::string_view name = wav.substr(at, 4);
        const size_t length = std::min<size_t>(number(at + 4, 4), wav.size() - at - 8);
        if (name == "fmt ")
        {
            samples.channels = int(number(at + 10, 2));
            if (number(at + 8, 2) != 1 || number(at + 22, 2) != 16 || number(at + 12, 4) != AudioClip::Rate || samples.channels < 1 ||
                samples.channels > 2)
                throw std::runtime_error("it is not of 16 bits at 44100 Hz");
        }
        else if (name == "data" && samples.channels > 0) samples.bytes = wav.substr(at + 8, length);
        at += 8 + length + length % 2;
    }
    if (samples.bytes.size() < size_t(std::max(samples.channels, 1)) * sizeof(int16_t)) throw std::runtime_error("it holds no sound");
    return samples;
}

Ref<AudioClip> AudioClip::Read(std::string wav, const std::string&)
{
    const auto kept = std::make_shared<std::pair<std::string, Frames>>(std::move(wav), Frames());
    Samples samples = SamplesIn(kept->first);
    if (samples.channels == 1)
    {
        kept->first = OnBothSides(samples.bytes);
        samples.bytes = kept->first;
    }
    kept->second = samples.InPlace();
    Ref<AudioClip> clip = New<AudioClip>();
    clip->frames = {kept, &kept->second};
    return clip;
}

Ref<AudioClip> AudioClip::Open(const std::filesystem::path& path)
{
    constexpr size_t most = 1 << 20; // a sound that has to come at once is never fetched first
    const auto file = std::make_shared<const MappedFile>(path);
    const Samples samples = SamplesIn(file->Bytes());
    if (file->Bytes().size() <= most || samples.channels == 1) return Read(std::string(file->Bytes()), path);
    Ref<AudioClip> clip = New<AudioClip>();
    clip->frames = std::make_shared<const Frames>(samples.InPlace());
    clip->file = file;
    return clip;
}

Ref<AudioClip> AudioClip::Named(std::string_view name) { return Resources::Load<AudioClip>(fmt::format("sounds/{}", name)); }

std::vector<std::string> AudioClip::Names()
{
    std::vector<std::string> names;
    for (const std::string& path : Resources::List("sounds"))
        if (path.ends_with(".wav")) names.push_back(std::filesystem::path(path).stem().string());
    return names;
}

}
