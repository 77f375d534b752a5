#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomFixedColorBlockerPiece : public KindToCome
{
    ENTITY(CustomFixedColorBlockerPiece)

public:
    explicit CustomFixedColorBlockerPiece(ColorIndex) : KindToCome(EntityIndex::FIXED_COLOR_BLOCKER_PIECE) {}
};

}
