#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomChangeColorBlockerPiece : public KindToCome
{
    ENTITY(CustomChangeColorBlockerPiece)

public:
    explicit CustomChangeColorBlockerPiece(ColorIndex) : KindToCome(EntityIndex::CHANGE_COLOR_BLOCKER_PIECE) {}
};

}
