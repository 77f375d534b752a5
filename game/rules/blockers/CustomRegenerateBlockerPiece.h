#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomRegenerateBlockerPiece : public KindToCome
{
    ENTITY(CustomRegenerateBlockerPiece)

public:
    CustomRegenerateBlockerPiece() : KindToCome(EntityIndex::REGENERATE_BLOCKER_PIECE) {}
    int MaxDurability() const { return Durability(); }
    void ResetDamaged() {}
};

}
