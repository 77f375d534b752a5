#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

/// Holds treasures, and lets one out with every hit.
class CustomDestroyWithSpreadTreasurePiece : public KindToCome
{
    ENTITY(CustomDestroyWithSpreadTreasurePiece)

public:
    explicit CustomDestroyWithSpreadTreasurePiece(int durability) : KindToCome(EntityIndex::DESTROY_WITH_SPREAD_TREASURE_PIECE, durability)
    {}
    int SpreadCount() const { return 0; }
};

}
