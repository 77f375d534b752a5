/*
 * Hands the fill piece's index to KindToCome, and names the area sizes and colour choices that its
 * constructor takes.
 */
#pragma once

#include "game/rules/entities/KindToCome.h"

namespace Custom
{

class CustomFillColorPiece : public KindToCome
{
    ENTITY(CustomFillColorPiece)

public:
    enum class RectType { R3X3, R2X2 };
    enum class ColorFindType { MostColor, LeastColor };
    CustomFillColorPiece(ColorIndex, RectType, ColorFindType) : KindToCome(EntityIndex::FILL_COLOR_PIECE) {}
};

}
