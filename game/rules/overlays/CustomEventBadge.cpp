/*
 * Ties the word badge to the attachment kind, with a plain CustomEventBadge as its prototype.
 */
#include "game/rules/overlays/CustomEventBadge.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

static const ListEntry badge(BlockerKind::All, EntityIndex::ATTACHMENT,
                             [] { return BlockerKind{.words = {{"badge"}}, .prototype = New<CustomEventBadge>()}; });

}
