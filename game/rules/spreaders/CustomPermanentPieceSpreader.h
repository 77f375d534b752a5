#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomPermanentPieceSpreader : public KindToCome
{
    ENTITY(CustomPermanentPieceSpreader)

public:
    enum class TYPE { DurableCover, Candy };
    explicit CustomPermanentPieceSpreader(TYPE type) : KindToCome(EntityIndex::PERMANENT_PIECE_SPREADER, 0, int(type)) {}
    bool IsActive() const { return false; }
};

}
