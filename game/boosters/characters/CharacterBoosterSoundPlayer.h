/*
 * Offers a character's clips methods without parameters, listed in DESCRIBE; those that make a
 * sound hand its name to the private Play, which EnableSound can silence.
 */
#pragma once

#include "engine/scene/Component.h"
#include "game/Prelude.h"

/// The sounds that a character's clips call for.
class CharacterBoosterSoundPlayer : public Component
{
    DESCRIBE(CharacterBoosterSoundPlayer, Component, throwBoosterSound, characterVoice, PlayThrowBooster, PlayCharacterVoice,
             PlayCharacterLaugh, PlayLevelClearFireworkSound, PlayLevelClearSound)

public:
    bool EnableSound = true;

    void PlayThrowBooster() { Play(throwBoosterSound); }
    // Passes 3 as minInterval, where the other sounds take the default of 0.05.
    void PlayCharacterVoice() { Play(characterVoice, 3); }
    void PlayCharacterLaugh() {} // they laugh without a sound
    void PlayLevelClearFireworkSound() { Play("level_complete_firework1"); }
    void PlayLevelClearSound() { Play("clear_ribbon"); }

private:
    void Play(std::string_view name, float minInterval = 0.05f) const;

    std::string throwBoosterSound = "red_booster", characterVoice = "red_voice";
};
