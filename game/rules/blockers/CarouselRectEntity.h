#pragma once

#include "game/Prelude.h"
#include "match3/blockers/FixedRectTurnChangeHitAvailableTypePiece.h"

namespace Custom
{

/// A carousel that shows its other side after each turn: biscuit horses, which matches break, or glazed ones, which they don't.
class CarouselRectEntity : public FixedRectTurnChangeHitAvailableTypePiece
{
    ENTITY(CarouselRectEntity)
};

}
