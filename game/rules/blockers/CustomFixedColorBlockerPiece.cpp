/*
 * Registers the biscuit under its word; the prototype's colour is RANDOM, and rockets rate it as a
 * colour blocker.
 */
#include "game/rules/blockers/CustomFixedColorBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry biscuit(BlockerKind::All, EntityIndex::FIXED_COLOR_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"biscuit"}},
                       .prototype = New<CustomFixedColorBlockerPiece>(ColorIndex::RANDOM),
                       .worthToRockets = FlyawayPriorityGroup::ColorBlocker};
});

}
