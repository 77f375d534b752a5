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
    bool IsEmpty() const { return Color != ColorIndex::NO_COLOR && Counts == decltype(Counts){}; }
};

/// Tries the swaps of one cell after the other on a picture of the board: its colours, as bits, and what is locked. It holds values
/// only, and searching changes none of them.
class MatchJob
{
public:
    using Results = std::vector<JobMatchInteraction>;

    bool NeedToSwap; // otherwise each piece is looked at where it stands
    BitBoard Board;
    Gildrake::BoardArea BoardArea; // nothing beyond it is seen
    int FewestInLine = 0; // a piece with fewer of its colour in its row and its column together is no result
    std::vector<int> Temporary; // the locked cells
    std::vector<int> Colors; // in the order in which they were created on the board

    MatchJob(bool needToSwap, int width, int height, const std::optional<Gildrake::BoardArea>& boardArea);

    void Set(int cell, ColorIndex color);

    /// The piece of the cell to its right and upwards, and the pieces from there to the cell.
    void Execute(int cell, Results& results) const;

private:
    static constexpr int Nothing = -1;

    int FindColor(int cell) const; // its place among the colours
    const BitField* Field(int color) const { return &Board.GetField(color * Board.FieldLength()); }
    static bool IsSet(const BitField* field, int cell)
    {
        return field[unsigned(cell) / BitBoard::CHUNK_SIZE].IsSet(unsigned(cell) % BitBoard::CHUNK_SIZE);
    }
    void SwapAndGenerate(int color, Coordinate at, Coordinate adjacentAt, Results& results) const;

    /// The runs of a colour around a cell to which its piece comes from another. Unless an equal one takes its place, it leaves a gap.
    void Find(int color, Coordinate start, int from, bool leavesGap, Results& results) const;
};

}
