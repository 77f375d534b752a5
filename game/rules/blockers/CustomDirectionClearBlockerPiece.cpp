/*
 * Stretches the piece to two tiles along its direction and gives it a clearing ability for that
 * direction just before it is destroyed.
 */
#include "game/rules/blockers/CustomDirectionClearBlockerPiece.h"

#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

CustomDirectionClearBlockerPiece::CustomDirectionClearBlockerPiece(int durability, ColorIndex color, Gildrake::Direction direction)
    : PlainPieceCollector(durability, color, direction)
{
    // UP or DOWN makes it two high, LEFT or RIGHT two wide; the other side keeps its size.
    if (direction == Direction::DOWN || direction == Direction::UP) parameter.height = 2;
    if (direction == Direction::LEFT || direction == Direction::RIGHT) parameter.width = 2;
}

void CustomDirectionClearBlockerPiece::OnBeforeDestroy(IPlayGameController& controller)
{
    // Made this late, the ability takes the direction the piece has at the end.
    SetAbility(New<CustomDirectionClearAbility>(Direction()));
}

static const ListEntry cannon(BlockerKind::All, EntityIndex::DIRECTION_CLEAR_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"cannon"}},
                       .prototype = New<CustomDirectionClearBlockerPiece>(6, ColorIndex::RANDOM, Direction::UP),
                       .worthToRockets = FlyawayPriorityGroup::NeverTarget};
});

}
