#pragma once

#include "game/Prelude.h"

namespace Custom
{

class CustomLinePiece;

struct BoosterUtility
{
    /// Turns a line piece towards the row or the column with more of what the missions need, also of those next to it to which the
    /// player could move it.
    static void SetSmartLineDirection(CustomLinePiece& linePiece, const Tile& boosterTile, const IPlayGameController& controller);
};

}
