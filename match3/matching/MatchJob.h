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
};

/// Finds the swaps of a whole board at once, on a picture of it: which cells hold each colour, and what is locked. It holds values only,
/// and searching changes none of them.
class MatchJob
{
public:
    using Results = boost::container::static_vector<JobMatchInteraction, 4>;

    bool NeedToSwap; // otherwise each piece is looked at where it stands
    BitBoard Board; // with an empty frame, where every run ends
    Gildrake::BoardArea BoardArea; // nothing beyond it is seen
    std::vector<int> Temporary; // the locked cells
    std::vector<int> Colors; // in the order in which they were created on the board

    MatchJob(bool needToSwap, int width, int height, const std::optional<Gildrake::BoardArea>& boardArea);

    void Set(Coordinate at, ColorIndex color);

    /// Once everything is set.
    void FindSwaps();

    /// Whether Execute would find nothing, as for most cells of a board whose swaps are looked for.
    bool HasNoSwap(int cell) const { return size_t(cell) < swaps.size() && !swaps[size_t(cell)]; }

    /// The piece of the cell to its right and upwards, and the pieces from there to the cell, each where it may match.
    Results Execute(int cell) const;

private:
    static constexpr int Frame = 2; // rows below and above, columns between one row and the next

    /// The moves of a cell, as bits.
    enum Move : uint8_t { ToRight = 1, FromRight = 2, ToAbove = 4, FromAbove = 8 };

    int PlaceOf(Coordinate at) const { return at.Column + (at.Row + Frame) * Board.Width; }
    int CellOf(int place) const { return place % Board.Width + (place / Board.Width - Frame) * width; }

    /// The runs around a place to which a piece comes from another. It leaves a gap there, even when an equal piece takes its place: a
    /// match that stands ready is no move.
    JobMatchInteraction Find(int place, int from) const;

    int width, height, words; // of one colour
    std::vector<uint8_t> colorAt; // by place: the number in Colors and one, 0 for none
    std::vector<uint8_t> swaps; // by cell: those that bring three into line or four into a square
};

}
