/*
 * Plays one sound per method and keeps no state, so the calls may come in any order.
 */
#include "game/views/play/ClearRibbon.h"

#include "game/data/SimpleSound.h"

namespace Custom
{

REGISTER(ClearRibbon)

void ClearRibbon::Enter() { SimpleSound::Play("level_complete"); }
void ClearRibbon::Firework1() { SimpleSound::Play("level_complete_firework1"); }
void ClearRibbon::Firework2() { SimpleSound::Play("level_complete_firework2"); }

}
