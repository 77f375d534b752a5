#pragma once

#include "engine/sound/AudioSource.h"
#include "game/Prelude.h"

/// The game's effects and music, by the names of their recipes in assets/sounds; music is what has "bgm" in its name.
/// The player's switches silence them. A name that is not there is logged.
///     SimpleSound::Play("button_click");
class SimpleSound
{
public:
    /// The same name is not started again within minInterval seconds of game time.
    static void Play(std::string_view name, bool loop = false, float minInterval = 0.05f, float volume = 1, float pitch = 1);
    static void Stop(std::string_view name); // the first source that plays it: one that has ended may hold it too

    /// Stops nothing: whoever changes tracks calls StopBGM first.
    static void PlayBGM(std::string_view name, bool loop = true, float volume = 1);
    static void StopBGM(float fadeSec = 0);

    static Ref<AudioClip> GetClip(std::string_view name); // of an effect; empty when there is none
};
