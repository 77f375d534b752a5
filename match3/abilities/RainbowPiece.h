#pragma once

#include "match3/abilities/SpecialPiece.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

namespace Gildrake
{

/// Clears a whole colour. It has none itself, so it matches with nothing and is set off by a merge.
class RainbowPiece : public SpecialPiece<ZeroParameter>
{
    ENTITY(RainbowPiece)

public:
    RainbowPiece() : SpecialPiece(EntityIndex::RAINBOW_PIECE) {}

    bool CanMatch() const override { return false; }
    bool PreventSendSplashHit() const override { return true; }
};

/// A rainbow that carries the colour which it clears.
class ColoredRainbowPiece : public SpecialPiece<ColorParameter>, public IColor
{
    ENTITY(ColoredRainbowPiece)

public:
    explicit ColoredRainbowPiece(ColorIndex color = ColorIndex::RANDOM) : SpecialPiece(EntityIndex::RAINBOW_PIECE)
    {
        parameter.Color = color;
    }

    ColorIndex Color() const override { return parameter.Color; }
    void SetColor(ColorIndex color) override { parameter.Color = color; }
};

}
