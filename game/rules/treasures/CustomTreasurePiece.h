#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomTreasurePiece : public KindToCome
{
    ENTITY(CustomTreasurePiece)

public:
    enum class TYPE { R1X1, R2X2 };
    explicit CustomTreasurePiece(TYPE type) : KindToCome(EntityIndex::TREASURE_PIECE, 0, int(type)) {}
    bool CanMove() const override { return true; }
    TYPE Type() const { return TYPE(DisplayType()); }
};

}
