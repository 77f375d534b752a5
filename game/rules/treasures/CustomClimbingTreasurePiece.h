#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomClimbingTreasurePiece : public KindToCome
{
    ENTITY(CustomClimbingTreasurePiece)

public:
    CustomClimbingTreasurePiece(int /*width*/, int /*height*/) : KindToCome(EntityIndex::CLIMBING_TREASURE_PIECE) {}
};

}
