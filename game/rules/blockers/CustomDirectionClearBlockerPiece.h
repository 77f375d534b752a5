#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomDirectionClearBlockerPiece : public KindToCome
{
    ENTITY(CustomDirectionClearBlockerPiece)

public:
    CustomDirectionClearBlockerPiece(int durability, ColorIndex, Direction)
        : KindToCome(EntityIndex::DIRECTION_CLEAR_BLOCKER_PIECE, durability)
    {}
};

}
