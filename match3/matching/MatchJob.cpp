#include "match3/matching/MatchJob.h"

using namespace Engine;

namespace Gildrake
{

MatchJob::MatchJob(bool needToSwap, int width, int height, const std::optional<Gildrake::BoardArea>& boardArea)
    : NeedToSwap(needToSwap), Board(width + Frame, height + 2 * Frame, 24), BoardArea(0, width - 1, 0, height - 1), width(width),
      height(height), words(Board.FieldLength())
{
    if (!boardArea) return;
    BoardArea = {std::max(boardArea->minX, 0), std::min(boardArea->maxX, width - 1), std::max(boardArea->minY, 0),
                 std::min(boardArea->maxY, height - 1)};
}

void MatchJob::Set(Coordinate at, ColorIndex color)
{
    const auto known = std::ranges::find(Colors, color.Value());
    const int number = int(known - Colors.begin()), place = PlaceOf(at);
    if (known == Colors.end())
    {
        Board.CreateField(color.Value());
        Colors.push_back(color.Value());
    }
    const int word = WordOf(number, place);
    BitField field = Board.GetField(word);
    field.SetBits(int(unsigned(place) % BitBoard::CHUNK_SIZE));
    Board.SetField(word, field);
}

void MatchJob::FindSwaps()
{
    const int row = Board.Width, end = (height + Frame) * row;
    swaps.assign(size_t(width * height), 0);
    const auto mark = [&](uint32_t places, int first, Move move)
    {
        for (; places; places &= places - 1) swaps[size_t(CellOf(first + std::countr_zero(places)))] |= move;
    };
    std::vector<uint64_t> from(size_t(words) + 4); // of one colour, each word with the one after it
    for (int color = 0; color < int(Colors.size()); ++color)
    {
        for (int word = words - 1; word >= 0; --word)
            from[size_t(word)] = from[size_t(word) + 1] << BitBoard::CHUNK_SIZE | Board.GetField(color * words + word).Value;
        for (int first = Frame * row; first < end; first += BitBoard::CHUNK_SIZE)
        {
            // Each bit is a place, and tells whether the colour stands there, or that many steps away.
            const auto at = [&](int steps)
            {
                const auto place = size_t(first + steps);
                return uint32_t(from[place / BitBoard::CHUNK_SIZE] >> place % BitBoard::CHUNK_SIZE);
            };
            const uint32_t here = at(0), left = at(-1), right = at(1), up = at(row), down = at(-row);
            const uint32_t upLeft = up & left & at(row - 1), upRight = up & right & at(row + 1);
            const uint32_t downLeft = down & left & at(-row - 1), downRight = down & right & at(-row + 1);
            const uint32_t farUp = up & at(2 * row), farDown = down & at(-2 * row);
            const uint32_t farLeft = left & at(-2), farRight = right & at(2);
            const uint32_t upright = farUp | farDown | (up & down), across = farLeft | farRight | (left & right);

            // What comes from one side finds nothing there, but for an equal piece that takes its place.
            const uint32_t equal = here & (upright | across | upLeft | upRight | downLeft | downRight);
            mark(left & (equal | upright | farRight | upRight | downRight), first - 1, ToRight);
            mark(right & (equal | upright | farLeft | upLeft | downLeft), first, FromRight);
            mark(down & (equal | across | farUp | upLeft | upRight), first - row, ToAbove);
            mark(up & (equal | across | farDown | downLeft | downRight), first, FromAbove);
        }
    }
}

void MatchJob::Execute(int cell, Results& results) const
{
    if (cell < 0 || cell >= width * height || (NeedToSwap && !swaps[size_t(cell)])) return;
    const int place = PlaceOf({cell % width, cell / width}), right = place + 1, above = place + Board.Width;
    if (!NeedToSwap)
    {
        if (ColorAt(place) >= 0) Find(place, place, results);
        return;
    }
    const uint8_t moves = swaps[size_t(cell)];
    if (moves & ToRight) Find(right, place, results);
    if (moves & FromRight) Find(place, right, results);
    if (moves & ToAbove) Find(above, place, results);
    if (moves & FromAbove) Find(place, above, results);
}

int MatchJob::ColorAt(int place) const
{
    for (int color = 0; color < int(Colors.size()); ++color)
        if (Has(color, place)) return color;
    return -1;
}

void MatchJob::Find(int place, int from, Results& results) const
{
    using enum Direction;
    const int color = ColorAt(from), row = Board.Width, gap = Has(color, place) ? -1 : from;
    JobMatchInteraction interaction(NeedToSwap, ColorIndex(Colors[size_t(color)]));
    const auto count = [&](Direction direction, int step, int limit = 99)
    {
        for (int next = place + step; limit > 0 && next != gap && Has(color, next); next += step, --limit)
        {
            interaction.Add(direction);
            interaction.IsTemporary |= !Temporary.empty() && std::ranges::find(Temporary, CellOf(next)) != Temporary.end();
        }
    };
    count(UP, row);
    count(DOWN, -row);
    count(LEFT, -1);
    count(RIGHT, 1);
    count(DOWN_LEFT, -row - 1, 1);
    count(UP_LEFT, row - 1, 1);
    count(UP_RIGHT, row + 1, 1);
    count(DOWN_RIGHT, -row + 1, 1);
    interaction.TargetIndex = CellOf(from);
    interaction.AdjacentIndex = NeedToSwap ? CellOf(place) : -1;
    results.push_back(interaction);
}

}
