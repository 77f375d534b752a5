/*
 * Searches a picture of the board for swaps that bring equal colours into a line or a square. Set
 * records each colour both as bits, for testing many places at once, and as a number by place, for
 * counting runs. FindSwaps shifts the bits against each other and notes the useful moves by cell;
 * Execute then has Find count the runs for those moves. When NeedToSwap is false, Execute does
 * without the noted moves and needs no FindSwaps.
 */
#include "match3/matching/MatchJob.h"

using namespace Engine;

namespace Gildrake
{

// Members are initialised in the order of their declaration, so Board is ready when words and
// colorAt take their sizes from it.
MatchJob::MatchJob(bool needToSwap, int width, int height, const std::optional<Gildrake::BoardArea>& boardArea)
    : NeedToSwap(needToSwap), Board(width + Frame, height + 2 * Frame, 24), BoardArea(0, width - 1, 0, height - 1), width(width),
      height(height), words(Board.FieldLength()), colorAt(size_t(Board.Length()))
{
    if (!boardArea) return;
    BoardArea = {std::max(boardArea->minX, 0), std::min(boardArea->maxX, width - 1), std::max(boardArea->minY, 0),
                 std::min(boardArea->maxY, height - 1)};
}

void MatchJob::Set(Coordinate at, ColorIndex color)
{
    unsigned number = 0;
    while (number < Colors.size() && Colors[number] != color.Value()) ++number;
    if (number == Colors.size())
    {
        Board.CreateField(color.Value());
        Colors.push_back(color.Value());
    }
    const auto place = unsigned(PlaceOf(at));
    // The fields of one colour lie together, words of them per colour. With chunks of 32 and 5
    // words, place 70 of the third colour (number 2) is bit 6 of field 2 * 5 + 2 = 12.
    Board.Field(int(number * unsigned(words) + place / BitBoard::CHUNK_SIZE)).SetBits(int(place % BitBoard::CHUNK_SIZE));
    colorAt[place] = uint8_t(number + 1);
}

void MatchJob::FindSwaps()
{
    const int row = Board.Width, end = (height + Frame) * row;
    swaps.assign(size_t(width * height), 0);
    const auto mark = [&](uint64_t places, int first, Move move)
    {
        for (; places; places &= places - 1) swaps[size_t(CellOf(first + std::countr_zero(places)))] |= move;
    };
    std::vector<uint64_t> from(size_t(words) + 8); // of one colour, each word with the one after it
    for (int color = 0; color < int(Colors.size()); ++color)
    {
        // Runs backwards because each entry takes its upper half from the entry after it, which
        // must be filled already. The spare entries at the end stay 0, so reads past the last word
        // find no colour.
        for (int word = words - 1; word >= 0; --word)
            from[size_t(word)] = from[size_t(word) + 1] << BitBoard::CHUNK_SIZE | Board.Field(color * words + word).Value;
        // Starting above the two frame rows keeps the furthest look down, 2 * row places, from
        // going below place 0.
        for (int first = Frame * row; first < end; first += 2 * BitBoard::CHUNK_SIZE)
        {
            // Each bit is a place, and tells whether the colour stands there, or that many steps away.
            const auto at = [&](int steps)
            {
                const size_t place = size_t(first + steps), word = place / BitBoard::CHUNK_SIZE, bit = place % BitBoard::CHUNK_SIZE;
                // The left shift is split in two because bit may be 0, and shifting a 64-bit value
                // by 64 at once is undefined.
                return from[word] >> bit | from[word + 2] << 1 << (63 - bit);
            };
            const uint64_t left = at(-1), right = at(1), up = at(row), down = at(-row);
            const uint64_t upLeft = up & left & at(row - 1), upRight = up & right & at(row + 1);
            const uint64_t downLeft = down & left & at(-row - 1), downRight = down & right & at(-row + 1);
            const uint64_t farUp = up & at(2 * row), farDown = down & at(-2 * row);
            const uint64_t farLeft = left & at(-2), farRight = right & at(2);
            // The place itself is never tested, as it is the gap that a piece would fill. With the
            // colour in columns 0, 2 and 3 of a row, the gap at column 1 has left and farRight
            // set, so cell 0 gets ToRight.
            const uint64_t upright = farUp | farDown | (up & down), across = farLeft | farRight | (left & right);

            // What comes from one side finds nothing there.
            mark(left & (upright | farRight | upRight | downRight), first - 1, ToRight);
            mark(right & (upright | farLeft | upLeft | downLeft), first, FromRight);
            // The move is stored with the lower cell of the pair, hence one row down from the gap;
            // for FromAbove the gap is itself the lower cell.
            mark(down & (across | farUp | upLeft | upRight), first - row, ToAbove);
            mark(up & (across | farDown | downLeft | downRight), first, FromAbove);
        }
    }
}

MatchJob::Results MatchJob::Execute(int cell) const
{
    Results results;
    if (cell < 0 || cell >= width * height) return results;
    const int place = PlaceOf({cell % width, cell / width}), right = place + 1, above = place + Board.Width;
    if (!NeedToSwap)
    {
        if (colorAt[size_t(place)]) results.push_back(Find(place, place));
        return results;
    }
    // FindSwaps must have run by now, since swaps has no entries before it.
    const uint8_t moves = swaps[size_t(cell)];
    if (moves & ToRight) results.push_back(Find(right, place));
    if (moves & FromRight) results.push_back(Find(place, right));
    if (moves & ToAbove) results.push_back(Find(above, place));
    if (moves & FromAbove) results.push_back(Find(place, above));
    return results;
}

JobMatchInteraction MatchJob::Find(int place, int from) const
{
    // The piece's colour must not be 0: the runs stop at the frame because its places hold 0, and
    // Colors is read at one less than this number.
    const uint8_t color = colorAt[size_t(from)];
    const int row = Board.Width;
    JobMatchInteraction found{.TargetIndex = CellOf(from),
                              .AdjacentIndex = NeedToSwap ? CellOf(place) : -1,
                              .Color = ColorIndex(Colors[color - 1u]),
                              .NeedToSwap = NeedToSwap};
    const auto count = [&](Direction direction, int step)
    {
        uint8_t& length = found.Counts[size_t(direction)];
        // Stopping at from keeps the moving piece out of its own run. For a piece going from
        // column 0 to 1 with equals at 2 and 3, LEFT stays 0 and RIGHT becomes 2. Without a swap,
        // from is the place itself and is never met.
        for (int next = place + step; next != from && colorAt[size_t(next)] == color; next += step)
        {
            ++length;
            if (!Temporary.empty() && std::ranges::find(Temporary, CellOf(next)) != Temporary.end()) found.IsTemporary = true;
            if (!IsStraight(direction)) return; // a square needs one
        }
    };
    using enum Direction;
    count(UP, row);
    count(DOWN, -row);
    count(LEFT, -1);
    count(RIGHT, 1);
    count(DOWN_LEFT, -row - 1);
    count(UP_LEFT, row - 1);
    count(UP_RIGHT, row + 1);
    count(DOWN_RIGHT, -row + 1);
    return found;
}

}
