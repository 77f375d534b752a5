#pragma once

#include "game/Prelude.h"
#include "match3/matching/MatchConditions.h"
#include "match3/matching/ShuffleRule.h"

/// A shape that clears its tiles and leaves no special piece behind, for boards on which every second counts.
template <class Shape> class NonSpecial final : public Shape
{
public:
    NonSpecial() : Shape(false) {}
    Ref<Gildrake::Entity> MakeEntity(Gildrake::IPlayGameController&, const Gildrake::MatchInteraction&) const override { return {}; }
};

using NonSpecialFiveStraightMatchCondition = NonSpecial<Gildrake::FiveStraightMatchCondition>;
using NonSpecialFourStraightMatchCondition = NonSpecial<Gildrake::FourStraightMatchCondition>;
using NonSpecialSquareMatchCondition = NonSpecial<Gildrake::SquareMatchCondition>;
using NonSpecialThreeDoubleMatchCondition = NonSpecial<Gildrake::ThreeDoubleMatchCondition>;

/// Mixes the part of the board that comes next, and plants a move there when chance brings none.
class MiniGameShuffleOnInitialize final : public Gildrake::ShuffleRuleMatch3InjectCondition
{};
