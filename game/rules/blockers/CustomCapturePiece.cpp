/*
 * Registers one blocker kind under two words, numbered 1 and 2, with a prototype of display type
 * 1.
 */
#include "game/rules/blockers/CustomCapturePiece.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry captive(BlockerKind::All, EntityIndex::CAPTURE_PIECE, []
{ return BlockerKind{.words = {{"captive", 1}, {"other-captive", 2}}, .prototype = New<CustomCapturePiece>(1)}; });

}
