#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomSpecialHitAdjacentPieceSpreader : public KindToCome
{
    ENTITY(CustomSpecialHitAdjacentPieceSpreader)

public:
    explicit CustomSpecialHitAdjacentPieceSpreader(ColorIndex) : KindToCome(EntityIndex::SPECIAL_HIT_ADJACENT_PIECE_SPREADER) {}
    bool IsActive(const IPlayGameController&) const { return false; }
};

}
