#pragma once

#include "game/rules/board/ResistanceUtility.h"
#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomResistanceBlocker : public KindToCome, public IResistancePiece
{
    ENTITY(CustomResistanceBlocker)

public:
    explicit CustomResistanceBlocker(int durability) : KindToCome(EntityIndex::LINE_RESISTANCE_PIECE, durability) {}
};

}
