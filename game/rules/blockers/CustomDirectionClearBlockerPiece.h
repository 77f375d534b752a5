#pragma once

#include "game/rules/entities/PlainPieceCollector.h"
#include "match3/blockers/DirectionClearBlockerPiece.h"

namespace Custom
{

/// A cannon, two tiles long. It is loaded with the pieces of its colour, and fires when it has enough.
class CustomDirectionClearBlockerPiece : public PlainPieceCollector<DirectionClearBlockerPiece>
{
    ENTITY(CustomDirectionClearBlockerPiece)

public:
    CustomDirectionClearBlockerPiece(int durability, ColorIndex color, Gildrake::Direction direction);

    void OnBeforeDestroy(IPlayGameController& controller) override;

protected:
    bool CanTurnOnto(const Tile& tile) const override { return !tile.Piece() || tile.HasEntity(EntityIndex::NORMAL_PIECE); }
};

}
