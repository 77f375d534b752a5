#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomColorBlockerPiece : public KindToCome
{
    ENTITY(CustomColorBlockerPiece)

public:
    CustomColorBlockerPiece(int durability, ColorIndex) : KindToCome(EntityIndex::COLOR_BLOCKER_PIECE, durability) {}
};

}
