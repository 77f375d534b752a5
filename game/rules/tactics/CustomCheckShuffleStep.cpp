/*
 * Registers the shuffle check as the Shuffle step after a move.
 */
#include "game/rules/tactics/CustomCheckShuffleStep.h"

#include "game/rules/definition/AfterMoveSteps.h"

namespace Custom
{

static const ListEntry shuffles(AfterMoveSteps, AfterMove::Shuffle, New<CustomCheckShuffleStep>);

}
