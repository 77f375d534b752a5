#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomMovableBlockerPiece : public KindToCome
{
    ENTITY(CustomMovableBlockerPiece)

public:
    enum class TYPE { None = -1, Chocolate, Donut, Cookie, Candy };
    CustomMovableBlockerPiece(int durability, TYPE displayType)
        : KindToCome(EntityIndex::MOVABLE_BLOCKER_PIECE, durability, int(displayType))
    {}
};

}
