/*
 * Registers the gingerbread house under its word; the prototype covers two by two tiles and starts
 * at its full durability of 5.
 */
#include "game/rules/blockers/CustomFixedSpecialRectBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry house(BlockerKind::All, EntityIndex::FIXED_SPECIAL_RECT_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"house"}},
                       .prototype = New<CustomFixedSpecialRectBlockerPiece>(5, 5, 2, 2),
                       .worthToRockets = FlyawayPriorityGroup::SpecialBlocker};
});

}
