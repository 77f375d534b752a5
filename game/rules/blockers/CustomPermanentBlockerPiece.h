#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomPermanentBlockerPiece : public KindToCome
{
    ENTITY(CustomPermanentBlockerPiece)

public:
    enum class TYPE { Normal, Special };
    explicit CustomPermanentBlockerPiece(TYPE type) : KindToCome(EntityIndex::PERMANENT_BLOCKER_PIECE, 0, int(type)) {}
    TYPE Type() const { return TYPE(DisplayType()); }
};

}
