/*
 * Registers the cake stand, whose prototype starts with the dome up. Its rating is worked out for
 * each candidate, because the dome changes with the turns: while it is down, rockets never target
 * the cake.
 */
#include "game/rules/blockers/CustomMovableTurnInvincibleBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry stand(BlockerKind::All, EntityIndex::MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE, []
{
    return BlockerKind{.words = {{"stand"}},
                       .prototype = New<CustomMovableTurnInvincibleBlockerPiece>(1, false),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    {
        return candidate.As<CustomMovableTurnInvincibleBlockerPiece>().IsInvincible() ? FlyawayPriorityGroup::NeverTarget
                                                                                      : FlyawayPriorityGroup::MovableBlocker;
    }};
});

}
