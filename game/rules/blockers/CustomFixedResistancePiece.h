#pragma once

#include "game/rules/board/ResistanceUtility.h"
#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomFixedResistancePiece : public KindToCome, public IResistancePiece
{
    ENTITY(CustomFixedResistancePiece)

public:
    CustomFixedResistancePiece() : KindToCome(EntityIndex::FIXED_RESISTANCE_PIECE) {}
};

}
