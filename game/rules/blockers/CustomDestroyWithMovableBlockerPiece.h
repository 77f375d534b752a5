#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

/// Breaks into other pieces.
class CustomDestroyWithMovableBlockerPiece : public KindToCome
{
    ENTITY(CustomDestroyWithMovableBlockerPiece)

public:
    enum class SpreadType { None, Donut, SpecialShade, Chocolate, NormalShade, NormalShadeSpreader };
    CustomDestroyWithMovableBlockerPiece(int durability, int /*size*/, SpreadType type)
        : KindToCome(EntityIndex::DESTROY_WITH_SHADE_BLOCKER_PIECE, durability, int(type))
    {}
    int DurabilityMax() const { return Durability(); }
    const Entity* WillCreateEntity() const { return nullptr; }
    int GetSpreadCount() const { return 0; }
};

}
