#pragma once

#include "match3/matching/BitBoard.h"
#include "match3/model/BoardArea.h"
#include "match3/model/ColorIndex.h"

namespace Gildrake
{

/// What one piece would find around a cell: how many equal colours follow one another in each direction.
struct JobMatchInteraction
{
    int TargetIndex = -1; // where the piece stands
    int AdjacentIndex = -1; // where a swap would take it
    ColorIndex Color;
    bool IsTemporary = false; // one of them is locked
    bool NeedToSwap = false;
    std::array<uint8_t, 8> Counts{}; // by direction

    JobMatchInteraction(bool needToSwap, ColorIndex color) : Color(color), NeedToSwap(needToSwap) {}
    void Add(Direction direction) { ++Counts[size_t(direction)]; }
};

/// Tries the swaps of one cell after the other on a picture of the board: its colours, and what is locked. It holds values only, and
/// searching changes none of them.
class MatchJob
{
public:
    using Results = std::vector<JobMatchInteraction>;

    /// A piece with fewer of its colour in its row and its column together is no result.
    static constexpr int FewestInLine = 2;

    bool NeedToSwap; // otherwise each piece is looked at where it stands
    BitBoard Board;
    Gildrake::BoardArea BoardArea; // nothing beyond it is seen
    std::vector<int> Temporary; // the locked cells
    std::vector<int> Colors; // in the order in which they were created on the board

    MatchJob(bool needToSwap, int width, int height, const std::optional<Gildrake::BoardArea>& boardArea);

    void Set(int cell, ColorIndex color);

    /// The piece of the cell to its right and upwards, and the pieces from there to the cell.
    void Execute(int cell, Results& results) const;

private:
    static constexpr int8_t Nothing = -1;
    static constexpr int Frame = 2; // cells without colour around the board, so that a look at the next two needs no care

    int PlaceOf(Coordinate at) const { return at.Column + Frame + (at.Row + Frame) * (Board.Width + 2 * Frame); }
    void Swap(Coordinate at, Coordinate adjacentAt, Results& results) const;

    /// Whether a piece that comes to a place from another finds enough of its colour there. Most don't, so this is all that is asked of
    /// them.
    bool HasLine(int8_t color, int place, int from) const;

    /// The runs of a colour around a cell to which its piece comes from another. Unless an equal one takes its place, it leaves a gap.
    void Find(int8_t color, Coordinate start, Coordinate from, bool leavesGap, Results& results) const;

    std::vector<int8_t> colorAt; // by place, as numbers of the list of colours
};

}
