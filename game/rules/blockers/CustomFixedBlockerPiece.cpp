/*
 * Registers the waffle under its word, with a prototype that has a durability of 1, so one hit
 * finishes it.
 */
#include "game/rules/blockers/CustomFixedBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry waffle(BlockerKind::All, EntityIndex::FIXED_BLOCKER_PIECE, []
{
    return BlockerKind{
        .words = {{"waffle"}}, .prototype = New<CustomFixedBlockerPiece>(1), .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

}
