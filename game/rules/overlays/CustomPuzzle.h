#pragma once

#include "game/Prelude.h"
#include "match3/blockers/Puzzle.h"

namespace Custom
{

/// A rainbow marshmallow that sleeps under the sugar.
class CustomPuzzle : public Puzzle
{
    ENTITY(CustomPuzzle)

public:
    CustomPuzzle(int width, int height) : Puzzle(width, height) {}
    std::array<float, 4> GetScoreColor() const override { return {0, 1, 1, 1}; }
};

}
