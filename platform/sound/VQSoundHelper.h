#pragma once

#include "platform/sound/Vibration.h"

#include <string_view>

/// The player's switches and volumes, which hold for all sound of the game, and the module's bank played under them: teams, their events
/// and the rankings have their own sounds from there.
class VQSoundHelper
{
public:
    static constexpr std::string_view HapticKey = "Sound.enableHaptic";

    static bool EnableSFX();
    static bool EnableBGM();
    static bool EnableHaptic();
    static void SetEnableSFX(bool value);
    static void SetEnableBGM(bool value); // off fades the channels out; on starts nothing
    static void SetEnableHaptic(bool value);

    static float VolumeMaster(); // scales everything that the engine plays
    static float VolumeSFX();
    static float VolumeBGM();
    static void SetVolumeMaster(float value);
    static void SetVolumeSFX(float value);
    static void SetVolumeBGM(float value);

    static void PlayBGM(std::string_view clipName, int channel = 0, bool loop = true, bool useFade = true);
    static void StopBGM(int channel = 0, bool useFade = true, float fadeTime = 0.5f);
    static void StopBGMAll(bool useFade = true);

    static void Play(std::string_view clipName, bool loop = false, float pitch = 1) { Play(clipName, 1.f, loop, pitch); }
    static void Play(std::string_view clipName, float volume, bool loop = false, float pitch = 1);
    static void PlayOnce(std::string_view clipName, float volume = 1, bool loop = false, float pitch = 1); // unless it plays already
    static void Stop(std::string_view clipName);
    static void StopAll();
    static bool IsPlaying(std::string_view clipName);
    static void SetMaxChannelForClip(std::string_view clipName, int limit);

    static void Vibrate(int64_t milliseconds, Vibration::IOSVibrationType type);
};
