#pragma once

#include "match3/model/IGameController.h"

/// A level as a person draws it: what it is about, and then the board with a letter a cell, the top row first.
///
///     moves 20
///     colors red yellow green* blue             a star makes a colour more frequent
///     goal green 30                             or any, line, bomb, rocket, special, cake, case, apple
///     goal merge line bomb 2
///     rain rocket 2 3                           up to two rockets at a time fall in, one every three moves; also bomb and special
///     +++++++
///     ???????
///     ??###??
///     ^????-?
///
/// Cells: + a creator, # a hole, ~ a hole through which pieces fall, . an empty one, ? a piece of a drawn colour, r y g b p o pieces of
/// a colour, - and | line pieces, * a bomb, ^ a rocket, @ a rainbow, A a candied apple. C is the lower left cell of a candle cake and
/// S of a cookie case; their three other cells are written as ".
struct LevelSketch
{
    /// The level's JSON text. Throws for a sketch that is none, and says in which line.
    static std::string ToJson(std::string_view sketch);

    /// What a sketch can say of a level.
    static std::string Of(const Gildrake::IGameController& level);
};
