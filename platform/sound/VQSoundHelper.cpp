/*
 * Keeps the player's switches and volumes in the store and lets sound through to VQSound as they
 * allow. Reads and writes go through SoundSettings, whose first use also applies the master
 * volume. Nothing is cached here, so a changed value holds from the next call on. The volume
 * setters touch the engine or the bank only when the stored value really changes, while stopping
 * is passed on whatever the switches say.
 */
#include "platform/sound/VQSoundHelper.h"

#include "engine/store/Store.h"
#include "platform/sound/VQSound.h"

using namespace Engine;

static constexpr std::string_view sfxKey = "Sound.enableSFX", bgmKey = "Sound.enableBGM", masterVolumeKey = "Sound.volumeMaster",
                                  sfxVolumeKey = "Sound.volumeSFX", bgmVolumeKey = "Sound.volumeBGM";

/// The master volume holds from the first question on, which comes before anything is played.
static Store& SoundSettings()
{
    // The initialiser runs once, and its comma expression sets the volume and then yields true. It
    // reads the store directly, because VolumeOf would enter this function again while its static
    // is still being initialised.
    [[maybe_unused]] static const bool isStarted = (AudioSource::SetMasterVolume(Store::Main().GetFloat(masterVolumeKey, 1)), true);
    return Store::Main();
}

// A key that was never written counts as on, and a stored number other than 1 as off.
static bool IsOn(std::string_view key) { return SoundSettings().GetInt(key, 1) == 1; }
static float VolumeOf(std::string_view key) { return SoundSettings().GetFloat(key, 1); }

// Whether it has changed.
static bool ChangeSwitch(std::string_view key, bool value)
{
    // Switching on what is on by default writes nothing, so the key may stay absent from the
    // store.
    if (IsOn(key) == value) return false;
    SoundSettings().SetInt(key, value);
    return true;
}
static bool ChangeVolume(std::string_view key, float value)
{
    // The comparison is exact, so even a tiny step of a slider is stored and passed on.
    if (VolumeOf(key) == value) return false;
    SoundSettings().SetFloat(key, value);
    return true;
}

bool VQSoundHelper::EnableSFX() { return IsOn(sfxKey); }
bool VQSoundHelper::EnableBGM() { return IsOn(bgmKey); }
bool VQSoundHelper::EnableHaptic() { return IsOn(HapticKey); }
// Only the stored switch changes. Sounds that are already running play on, and the next Play asks
// the switch.
void VQSoundHelper::SetEnableSFX(bool value) { ChangeSwitch(sfxKey, value); }
void VQSoundHelper::SetEnableHaptic(bool value) { ChangeSwitch(HapticKey, value); }

void VQSoundHelper::SetEnableBGM(bool value)
{
    // ChangeSwitch stands first so that the value is stored in both directions; the second test
    // only decides about the fade.
    if (ChangeSwitch(bgmKey, value) && !value) StopBGMAll(true);
}

float VQSoundHelper::VolumeMaster() { return VolumeOf(masterVolumeKey); }
float VQSoundHelper::VolumeSFX() { return VolumeOf(sfxVolumeKey); }
float VQSoundHelper::VolumeBGM() { return VolumeOf(bgmVolumeKey); }

void VQSoundHelper::SetVolumeMaster(float value)
{
    if (ChangeVolume(masterVolumeKey, value)) AudioSource::SetMasterVolume(value);
}

void VQSoundHelper::SetVolumeSFX(float value)
{
    if (ChangeVolume(sfxVolumeKey, value)) VQSound::Instance().SetVolumeSFX(value);
}

void VQSoundHelper::SetVolumeBGM(float value)
{
    if (ChangeVolume(bgmVolumeKey, value)) VQSound::Instance().SetVolumeBGM(value);
}

void VQSoundHelper::PlayBGM(std::string_view clipName, int channel, bool loop, bool useFade)
{
    // The volume is read at the start of the track. Later changes reach it through SetVolumeBGM.
    if (EnableBGM()) VQSound::Instance().PlayBGM(clipName, VolumeBGM(), channel, loop, useFade);
}

void VQSoundHelper::StopBGM(int channel, bool useFade, float fadeTime) { VQSound::Instance().StopBGM(channel, useFade, fadeTime); }
void VQSoundHelper::StopBGMAll(bool useFade) { VQSound::Instance().StopBGMAll(useFade); }

void VQSoundHelper::Play(std::string_view clipName, float volume, bool loop, float pitch)
{
    // The two volumes multiply: a setting of 0.5 and a sound asked for at 0.8 give 0.4.
    if (EnableSFX()) VQSound::Instance().Play(clipName, VolumeSFX() * volume, loop, pitch);
}

void VQSoundHelper::PlayOnce(std::string_view clipName, float volume, bool loop, float pitch)
{
    if (!IsPlaying(clipName)) Play(clipName, volume, loop, pitch);
}

void VQSoundHelper::Stop(std::string_view clipName) { VQSound::Instance().Stop(clipName); }
void VQSoundHelper::StopAll() { VQSound::Instance().StopAll(); }
bool VQSoundHelper::IsPlaying(std::string_view clipName) { return VQSound::Instance().IsPlaying(clipName); }
void VQSoundHelper::SetMaxChannelForClip(std::string_view clipName, int limit)
{
    VQSound::Instance().SetMaxChannelForClip(clipName, limit);
}

void VQSoundHelper::Vibrate(int64_t milliseconds, Vibration::IOSVibrationType type)
{
    if (Vibration::IsHapticSupported() && EnableHaptic()) Vibration::Vibrate(milliseconds, type);
}
