#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomPermanentNormalPieceSpreader : public KindToCome
{
    ENTITY(CustomPermanentNormalPieceSpreader)

public:
    CustomPermanentNormalPieceSpreader() : KindToCome(EntityIndex::PERMANENT_NORMAL_PIECE_SPREADER) {}
    static inline bool IsActiveSpreader = false;
};

}
