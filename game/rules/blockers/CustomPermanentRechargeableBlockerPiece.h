#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomPermanentRechargeableBlockerPiece : public KindToCome
{
    ENTITY(CustomPermanentRechargeableBlockerPiece)

public:
    explicit CustomPermanentRechargeableBlockerPiece(int durability)
        : KindToCome(EntityIndex::PERMANENT_RECHARGEABLE_BLOCKER_PIECE, durability)
    {}
    bool IsExpired() const { return false; }
    int DurabilityOverCount() const { return 0; }
    void ResetDurabilityOverCount() {}
};

}
