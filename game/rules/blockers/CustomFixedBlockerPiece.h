#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomFixedBlockerPiece : public KindToCome
{
    ENTITY(CustomFixedBlockerPiece)

public:
    explicit CustomFixedBlockerPiece(int durability) : KindToCome(EntityIndex::FIXED_BLOCKER_PIECE, durability) {}
};

}
