/*
 * Registers four sweets as one kind of blocker; the number beside each word is the TYPE value, so
 * "cookie" is 2.
 */
#include "game/rules/blockers/CustomMovableBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry sweets(BlockerKind::All, EntityIndex::MOVABLE_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"chocolate", 0}, {"donut", 1}, {"cookie", 2}, {"candy", 3}},
                       .prototype = New<CustomMovableBlockerPiece>(1, CustomMovableBlockerPiece::TYPE::Donut),
                       .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

}
