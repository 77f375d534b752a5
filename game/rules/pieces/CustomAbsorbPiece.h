/*
 * Hands the absorb piece's entity index to KindToCome and adds nothing else.
 */
#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomAbsorbPiece : public KindToCome
{
    ENTITY(CustomAbsorbPiece)

public:
    CustomAbsorbPiece() : KindToCome(EntityIndex::ABSORB_PIECE) {}
};

}
