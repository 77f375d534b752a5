#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomFixedSpecialBlockerPiece : public KindToCome
{
    ENTITY(CustomFixedSpecialBlockerPiece)

public:
    explicit CustomFixedSpecialBlockerPiece(int durability) : KindToCome(EntityIndex::FIXED_SPECIAL_BLOCKER_PIECE, durability) {}
};

}
