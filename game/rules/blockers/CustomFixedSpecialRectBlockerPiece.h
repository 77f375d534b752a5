/*
 * Keeps the base class's behaviour but sets which abilities count against repeated hits.
 */
#pragma once

#include "game/rules/blockers/BlockerHits.h"
#include "match3/blockers/RectBlockers.h"

namespace Custom
{

/// A gingerbread house, which matches beside it leave alone.
class CustomFixedSpecialRectBlockerPiece : public FixedSpecialRectBlockerPiece
{
    ENTITY(CustomFixedSpecialRectBlockerPiece)

public:
    using FixedSpecialRectBlockerPiece::FixedSpecialRectBlockerPiece;

protected:
    // An ability that hits one tile at a time is exempt from the multi-hit guard.
    bool PreventMultiHitByAbility(Ability* hitAbility) const override { return !HitsOneTile(hitAbility); }
};

}
