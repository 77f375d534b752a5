/*
 * Registers the colour lock under its word, with a prototype of durability 1 for ColorIndex::ALL
 * and no worth to rockets.
 */
#include "game/rules/overlays/CustomCollectColorLock.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry colorLock(BlockerKind::All, EntityIndex::COLLECT_COLOR_LOCK, []
{
    return BlockerKind{.words = {{"color-lock"}},
                       .prototype = New<CustomCollectColorLock>(1, ColorIndex::ALL),
                       .worthToRockets = FlyawayPriorityGroup::NeverTarget};
});

}
