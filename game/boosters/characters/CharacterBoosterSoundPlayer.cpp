/*
 * Passes a sound name on to SimpleSound, unless EnableSound is off.
 */
#include "game/boosters/characters/CharacterBoosterSoundPlayer.h"

#include "game/data/SimpleSound.h"

REGISTER(CharacterBoosterSoundPlayer)

void CharacterBoosterSoundPlayer::Play(std::string_view name, float minInterval) const
{
    if (EnableSound) SimpleSound::Play(name, false, minInterval);
}
