#pragma once

#include "engine/sound/VoicePool.h"

/// The sound module's bank: every clip of assets/sounds with sources of its own, and numbered channels for music.
/// It knows nothing of the player's settings; VQSoundHelper does. For a name that is not there nothing happens but an assertion.
class VQSound
{
    DESCRIBE_RECORD(VQSound, warnOnSkip)

    class ClipInfo
    {
    public:
        explicit ClipInfo(const Engine::Ref<Engine::AudioClip>& clip) : clip(clip), sources("+VQSound", clip->Name()) {}

        bool IsPlaying() const; // and audible
        /// From now on there are so many sources, and no more are made. 0 is no limit.
        void SetMaxChannel(int limit);
        /// Fades and the music's volume act on the first.
        Engine::AudioSource& GetPlayer(size_t index = 0) { return sources.At(index); }

        bool Play(float volume, bool loop, float pitch); // false when all of its limited sources are busy
        void Stop();
        void SetVolume(float volume);
        void SetPitch(float pitch);

    private:
        Engine::Ref<Engine::AudioClip> clip;
        Engine::VoicePool sources;
        int maxCnt = 0;
    };

    static VQSound& Instance(); // with what VQSoundSettings says, if there is such a file

    void Play(std::string_view clipName, float volume, bool loop, float pitch);
    void Stop(std::string_view clipName);
    void StopAll();
    bool IsPlaying(std::string_view clipName);
    void SetMaxChannelForClip(std::string_view clipName, int limit);
    void SetPitch(std::string_view clipName, float pitch, bool useFade);
    void SetVolumeSFX(float volume); // of all that is on no channel, also while it plays

    /// Takes the place of what the channel played. A fade that still runs there jumps to its end.
    void PlayBGM(std::string_view clipName, float volume, int channel, bool loop, bool useFade);
    void StopBGM(int channel, bool useFade, float fadeTime);
    void StopBGMAll(bool useFade);
    bool IsPlayingBGM(int channel) const;
    float VolumeOfBGM() const; // of channel 0, or 0
    void SetVolumeBGM(float volume);

    bool warnOnSkip = true;

private:
    ClipInfo* FindClipInfoByName(std::string_view clipName);
    ClipInfo* OnChannel(int channel) const { return size_t(channel) < clipsForBGM.size() ? clipsForBGM[size_t(channel)] : nullptr; }

    std::map<std::string, std::unique_ptr<ClipInfo>, std::less<>> clipDic; // those that were asked for
    std::vector<ClipInfo*> clipsForBGM;
};
