#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomMovableSpecialBlockerPiece : public KindToCome
{
    ENTITY(CustomMovableSpecialBlockerPiece)

public:
    explicit CustomMovableSpecialBlockerPiece(int durability) : KindToCome(EntityIndex::MOVABLE_SPECIAL_BLOCKER_PIECE, durability) {}
};

}
