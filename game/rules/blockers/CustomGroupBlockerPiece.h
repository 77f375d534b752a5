#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomGroupBlockerPiece : public KindToCome
{
    ENTITY(CustomGroupBlockerPiece)

public:
    explicit CustomGroupBlockerPiece(int durability) : KindToCome(EntityIndex::GROUP_BLOCKER_PIECE, durability) {}
};

}
