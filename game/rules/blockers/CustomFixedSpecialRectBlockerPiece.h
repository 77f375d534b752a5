#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomFixedSpecialRectBlockerPiece : public KindToCome
{
    ENTITY(CustomFixedSpecialRectBlockerPiece)

public:
    CustomFixedSpecialRectBlockerPiece(int durability, int /*durabilityMax*/, int /*width*/, int /*height*/)
        : KindToCome(EntityIndex::FIXED_SPECIAL_RECT_BLOCKER_PIECE, durability)
    {}
};

}
