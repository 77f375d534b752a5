/*
 * Registers the pretzel with a prototype of durability 2 and one fixed rating, whatever its
 * remaining durability.
 */
#include "game/rules/blockers/CustomResistanceBlocker.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry pretzel(BlockerKind::All, EntityIndex::LINE_RESISTANCE_PIECE, []
{
    return BlockerKind{
        .words = {{"pretzel"}}, .prototype = New<CustomResistanceBlocker>(2), .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

}
