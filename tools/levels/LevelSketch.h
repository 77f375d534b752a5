#pragma once

#include "match3/model/IGameController.h"

#include <filesystem>

/// A level as a person draws it: what it is about, and then the board with a letter a cell, the top row first.
///
///     moves 20
///     colors red yellow green* blue             a star makes a colour more frequent
///     goal green 30
///     goal waffle                               without a number: as many as there are
///     goal hit oven 8                           destroy, hit, clear, wear or fill; by default what the game asks of that kind
///     goal merge line bomb 2
///     part 0 7 red 12                           columns 0 to 7 are a board of their own, with this goal; several follow each other
///     rain rocket 2 3 minCount=1                up to two at a time fall in, one every three moves
///     set difficulty hard=true                  any other setting of the level
///     W = waffle durability=3, sugar            a letter of one's own: all that stands in such a cell
///     L = color-lock color=red durability=20 order=2 size=3x2
///     J = jelly path=rruu                       from this cell on: right, left, up, down
///     +++++++
///     ???????
///     ??###??
///     ^?WW?-?
///     layer                                     more on the same board; here a dot adds nothing
///     .......
///     ....J..
///     .......
///     L......
///
/// Layers can also stand side by side, with blanks between them. A line that begins with "// " is a remark.
///
/// Cells: + a creator, # a hole, ~ a hole through which pieces fall, . an empty one, ? a piece of a drawn colour, r y g b p o pieces of
/// a colour, - and | line pieces, * a bomb, ^ a rocket, @ a rainbow, A a candied apple, C a candle cake, S a cookie case. A rectangle is
/// drawn in its lower left cell, and takes the place of what is drawn on its layer in the others; " may mark these.
///
/// SketchWords.h says what things are called. Beside them a letter can be a `hole` or a `gap`, and `falls left down` says where pieces
/// leave the cell. `creator makes=donut+rocket` is one that does not make everything that rains.
struct LevelSketch
{
    /// Loads the sketch as a level, with the kinds of the controller's game. Throws for a sketch that is none, and says in which line.
    static void Load(Gildrake::IGameController& level, std::string_view sketch);

    /// The same with goals that are made beforehand and come before those of the sketch. Here there may be none at all.
    static void Load(Gildrake::IGameController& level, std::string_view sketch, std::vector<Engine::Ref<Gildrake::Mission>> goals);

    /// The level's JSON text.
    static std::string ToJson(std::string_view sketch);
    /// The same of a file that holds a sketch, or that text already.
    static std::string FileToJson(const std::filesystem::path& file);

    /// What a sketch can say of a level.
    static std::string Of(const Gildrake::IGameController& level);
};
