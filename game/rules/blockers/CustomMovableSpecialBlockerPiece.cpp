#include "game/rules/blockers/CustomMovableSpecialBlockerPiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry muffin(BlockerKind::All, EntityIndex::MOVABLE_SPECIAL_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"muffin"}},
                       .prototype = New<CustomMovableSpecialBlockerPiece>(1),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    { return candidate.Durability() == 1 ? FlyawayPriorityGroup::SpecialBlocker : FlyawayPriorityGroup::MovableBlocker; }};
});

}
