/*
 * Hands the game initializer, at the earliest start stage, a function that makes a new set of
 * ready, play and bonus states on each call.
 */
#include "engine/core/Program.h"
#include "game/play/CustomBonusTimeGameState.h"
#include "game/play/CustomPlayGameState.h"
#include "game/play/CustomReadyGameState.h"
#include "game/rules/definition/CustomGameInitializer.h"

namespace Custom
{

static const AtStart install(StartStage::Earliest, []
{
    CustomGameInitializer::OwnStates = []
    { return std::vector<Ref<GameState>>{New<CustomReadyGameState>(), New<CustomPlayGameState>(), New<CustomBonusTimeGameState>()}; };
});

}
