/*
 * Ties the words ice-cream and special-ice-cream to display types 0 and 1, the values of TYPE, and
 * rates the lock for rockets as a movable blocker.
 */
#include "game/rules/overlays/CustomPassableBlockerLock.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry iceCream(BlockerKind::All, EntityIndex::PASSABLE_BLOCKER_LOCK, []
{
    return BlockerKind{.words = {{"ice-cream", 0}, {"special-ice-cream", 1}},
                       .prototype = New<CustomPassableBlockerLock>(1, CustomPassableBlockerLock::TYPE::Normal),
                       .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

}
