#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

namespace Engine
{

/// Plays one clip at a time. Without a sound device everything works but for the sound itself, in real time.
class AudioSource : public Component
{
    DESCRIBE(AudioSource, Component, clip, volume, pitch, loops)

public:
    AudioSource();
    ~AudioSource() override;

    Ptr<AudioClip> Clip() const { return clip; }
    void SetClip(Ref<AudioClip> value);
    void SetLoops(bool value);
    float Volume() const { return volume; }
    void SetVolume(float value);
    float Pitch() const { return pitch; }
    void SetPitch(float value);

    void Play(); // from the beginning
    void Stop();
    bool IsPlaying() const;

    /// Scales all sources.
    static void SetMasterVolume(float value);
    static void PauseAll(bool isPaused); // while the game is in the background
    /// A pause that the game itself asks for, and that a return from the background does not end.
    static void SetListenerPaused(bool value);
    static bool IsListenerPaused();

    /// Opens the device; false when there is none.
    static bool OpenDevice();
    static void CloseDevice();

protected:
    void OnDisabled() override { Stop(); }

private:
    struct Voice;
    friend class AudioMixer;

    Ref<AudioClip> clip;
    float volume = 1, pitch = 1;
    bool loops = false;
    std::shared_ptr<Voice> voice; // shared with the thread that mixes
};

}
