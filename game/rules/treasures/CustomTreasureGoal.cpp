/*
 * Registers the treasure goal under two words, whose numbers 0 and 1 match the values of TYPE.
 */
#include "game/rules/treasures/CustomTreasureGoal.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry exits(BlockerKind::All, EntityIndex::TREASURE_GOAL, []
{
    return BlockerKind{.words = {{"exit", 0}, {"hidden-exit", 1}},
                       .prototype = New<CustomTreasureGoal>(Direction::NONE, CustomTreasureGoal::TYPE::Visible)};
});

}
