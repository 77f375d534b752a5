/*
 * Keeps durability and kind in KindToCome, the kind as a display type that EntityType turns back
 * into Type.
 */
#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomTurnOnPiece : public KindToCome
{
    ENTITY(CustomTurnOnPiece)

public:
    enum class Type { Normal, Rocket, Special };
    CustomTurnOnPiece(Type type, int durability) : KindToCome(EntityIndex::TURN_ON_PIECE, durability, int(type)) {}
    Type EntityType() const { return Type(DisplayType()); }
};

}
