/*
 * Hands the colour collector's entity index to KindToCome and adds nothing else.
 */
#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomCollectColorPiece : public KindToCome
{
    ENTITY(CustomCollectColorPiece)

public:
    CustomCollectColorPiece() : KindToCome(EntityIndex::COLLECT_COLOR_PIECE) {}
};

}
