/*
 * Opens the box of a hard muffin and rates muffins for rockets by what is left of them.
 */
#include "game/rules/blockers/CustomMovableSpecialBlockerPiece.h"

#include "game/levels/CurrentGameData.h"
#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

HitResult CustomMovableSpecialBlockerPiece::CheckHitNonSpecial()
{
    // Hard means a durability above 1, so a muffin at 2 drops to 1 and is then plain. A plain one
    // is left unchanged and logged.
    if (IsHard()) return AddPreventIfCan(WearDown());
    Q7NLogger::LogError("(CustomMovableSpecialBlockerPiece.CheckHitNonSpecial) CustomMovableSpecialBlockerPiece CheckHitNonSpecial on "
                        "Durability {}!! (level:{})",
                        Durability(), CurrentGameData::LevelIndex());
    return HitResult::PREVENT;
}

static const ListEntry muffin(BlockerKind::All, EntityIndex::MOVABLE_SPECIAL_BLOCKER_PIECE, []
{
    // A muffin still in its box ranks with the movable blockers, and a plain one with the special
    // blockers.
    return BlockerKind{.words = {{"muffin"}},
                       .prototype = New<CustomMovableSpecialBlockerPiece>(1),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    { return candidate.Durability() == 1 ? FlyawayPriorityGroup::SpecialBlocker : FlyawayPriorityGroup::MovableBlocker; }};
});

}
