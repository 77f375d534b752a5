/*
 * Registers the ice-pop blocker, whose prototype starts with a random colour, and rates it for
 * rockets as a colour blocker.
 */
#include "game/rules/blockers/CustomColorBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry icePop(BlockerKind::All, EntityIndex::COLOR_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"ice-pop"}},
                       .prototype = New<CustomColorBlockerPiece>(3, ColorIndex::RANDOM),
                       .worthToRockets = FlyawayPriorityGroup::ColorBlocker};
});

}
