/*
 * Registers the toaster and rates it for flyers: at durability 1 it is a MostTarget, since one
 * more hit counts before it regenerates, otherwise a MovableBlocker.
 */
#include "game/rules/blockers/CustomRegenerateBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry toaster(BlockerKind::All, EntityIndex::REGENERATE_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"toaster"}},
                       .prototype = New<CustomRegenerateBlockerPiece>(),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    { return candidate.Durability() == 1 ? FlyawayPriorityGroup::MostTarget : FlyawayPriorityGroup::MovableBlocker; }};
});

}
