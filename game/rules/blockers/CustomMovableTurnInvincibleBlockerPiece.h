#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomMovableTurnInvincibleBlockerPiece : public KindToCome
{
    ENTITY(CustomMovableTurnInvincibleBlockerPiece)

public:
    CustomMovableTurnInvincibleBlockerPiece(int durability, bool isInvincibleOnSpawn)
        : KindToCome(EntityIndex::MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE, durability), isInvincible(isInvincibleOnSpawn)
    {}
    bool IsInvincible() const { return isInvincible; }

private:
    bool isInvincible;
};

}
