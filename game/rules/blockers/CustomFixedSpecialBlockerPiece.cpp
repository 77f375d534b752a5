/*
 * Registers the egg basket under its word, with a prototype of durability 3, rated for rockets as
 * a special blocker.
 */
#include "game/rules/blockers/CustomFixedSpecialBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry egg(BlockerKind::All, EntityIndex::FIXED_SPECIAL_BLOCKER_PIECE, []
{
    return BlockerKind{
        .words = {{"egg"}}, .prototype = New<CustomFixedSpecialBlockerPiece>(3), .worthToRockets = FlyawayPriorityGroup::SpecialBlocker};
});

}
