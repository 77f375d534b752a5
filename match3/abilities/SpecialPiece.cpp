/*
 * Sets up the coloured special pieces and decides what they fire. The bomb and the short cross get
 * their ability in the constructor; the line and the cross build theirs in OnBeforeDestroy,
 * because direction and colour can still change until then.
 */
#include "match3/abilities/SpecialPiece.h"

#include "engine/core/Random.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/GildrakeRandom.h"

using namespace Engine;

namespace Gildrake
{

LinePiece::LinePiece(ColorIndex color, Gildrake::LineDirection lineDirection) : ColoredSpecialPiece(EntityIndex::LINE_PIECE, color)
{
    SetLineDirection(lineDirection);
}

LineDirection LinePiece::CalculateRandomLineDirection(IGameController& controller, Gildrake::LineDirection lineDirection)
{
    if (lineDirection != LineDirection::RANDOM) return lineDirection;
    IPlayGameController* play = dynamic_cast<IPlayGameController*>(&controller);
    // A draw of 0 gives a row, anything else a column. During play the number comes from the
    // controller's own source, otherwise from the engine's.
    const int drawn = play ? play->Random().Next(0, 2) : Engine::Random::Range(0, 2);
    return drawn ? LineDirection::VERTICAL : LineDirection::HORIZONTAL;
}

std::string LinePiece::ToString() const { return fmt::format("(LinePiece: {}, C:{})", NameOf(Index()), Color().ToString()); }

int LinePiece::CompareTo(const Entity* other) const
{
    // Null or another kind gives -1 before anything else is compared.
    const LinePiece* line = other && other->Index() == Index() ? other->As<LinePiece>() : nullptr;
    if (!line) return -1;
    if (const int difference = ColoredSpecialPiece::CompareTo(other)) return difference;
    return int(LineDirection()) - int(line->LineDirection());
}

void LinePiece::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    SetLineDirection(CalculateRandomLineDirection(controller, LineDirection()));
}

void LinePiece::OnCreateInGame(IPlayGameController& controller)
{
    ColoredSpecialPiece::OnCreateInGame(controller);
    // Does nothing when the direction is already settled, so a piece keeps the one it has.
    SetLineDirection(CalculateRandomLineDirection(controller, LineDirection()));
}

// The piece's own tile is left out of the line.
void LinePiece::OnBeforeDestroy(IPlayGameController& controller) { SetAbility(New<RemoveLineAbility>(LineDirection(), false)); }

BombPiece::BombPiece(ColorIndex color) : ColoredSpecialPiece(EntityIndex::BOMB_PIECE, color)
{
    // Range 2 as a diamond: 1 + 4 + 8 = 13 tiles.
    SetAbility(New<RemoveRhombusBombAbility>(2, true));
}

void CrossPiece::OnBeforeDestroy(IPlayGameController& controller) { SetAbility(New<RemoveDiagonalCrossAbility>(Color())); }

ShortCrossPiece::ShortCrossPiece(ColorIndex color) : ColoredSpecialPiece(EntityIndex::SHORT_CROSS_PIECE, color)
{
    SetAbility(New<RemoveShortCrossAbility>(true));
}

}
