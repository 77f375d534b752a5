/*
 * Ties the word puzzle to its entity kind, with a prototype of one by one.
 */
#include "game/rules/overlays/CustomPuzzle.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry puzzle(BlockerKind::All, EntityIndex::PUZZLE,
                              [] { return BlockerKind{.words = {{"puzzle"}}, .prototype = New<CustomPuzzle>(1, 1)}; });

}
