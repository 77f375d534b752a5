#pragma once

#include "game/Prelude.h"
#include "tools/levels/LevelSketch.h"
#include "tools/levels/SketchWords.h"

namespace Custom
{

/// Loads rows as a sketch in which every letter of the alphabet stands for what pieceOf makes of it.
inline void DrawRows(IGameController& level, const std::vector<std::string>& rows, Ref<Entity> (*pieceOf)(char), int moves,
                     const Entity& goal, int goalCount)
{
    const SketchWords words(level.Initializer());
    const std::string board = fmt::format("{}", fmt::join(rows, "\n"));
    std::string sketch = fmt::format("moves {}\ngoal destroy {} {}\n", moves, words.Write(goal, SketchWords::Use::Goal), goalCount);
    for (const char letter : std::set(board.begin(), board.end()))
        if (std::isalpha(letter)) sketch += fmt::format("{} = {}\n", letter, words.Write(*pieceOf(letter)));
    LevelSketch::Load(level, sketch + board);
}

}
