#include "match3/matching/MatchJob.h"

using namespace Engine;

namespace Gildrake
{

MatchJob::MatchJob(bool needToSwap, int width, int height, const std::optional<Gildrake::BoardArea>& boardArea)
    : NeedToSwap(needToSwap), Board(width, height, 24), BoardArea(0, width - 1, 0, height - 1),
      colorAt(size_t(width + 2 * Frame) * size_t(height + 2 * Frame), Nothing)
{
    if (!boardArea) return;
    BoardArea = {std::max(boardArea->minX, 0), std::min(boardArea->maxX, width - 1), std::max(boardArea->minY, 0),
                 std::min(boardArea->maxY, height - 1)};
}

void MatchJob::Set(int cell, ColorIndex color)
{
    const auto known = std::ranges::find(Colors, color.Value());
    const int number = int(known - Colors.begin());
    if (known == Colors.end())
    {
        Board.CreateField(color.Value());
        Colors.push_back(color.Value());
    }
    const int word = number * Board.FieldLength() + cell / BitBoard::CHUNK_SIZE;
    BitField field = Board.GetField(word);
    field.SetBits(cell % BitBoard::CHUNK_SIZE);
    Board.SetField(word, field);
    colorAt[size_t(PlaceOf(Board.ToCoordinate(cell)))] = int8_t(number);
}

void MatchJob::Execute(int cell, Results& results) const
{
    const Coordinate at = Board.ToCoordinate(cell);
    if (cell < 0 || !BoardArea.IsInside(at.Column, at.Row)) return;
    if (NeedToSwap)
    {
        if (at.Column < BoardArea.maxX) Swap(at, {at.Column + 1, at.Row}, results);
        if (at.Row < BoardArea.maxY) Swap(at, {at.Column, at.Row + 1}, results);
    }
    else if (const int8_t color = colorAt[size_t(PlaceOf(at))]; color != Nothing && HasLine(color, PlaceOf(at), Nothing))
        Find(color, at, at, false, results);
}

void MatchJob::Swap(Coordinate at, Coordinate adjacentAt, Results& results) const
{
    const int place = PlaceOf(at), adjacent = PlaceOf(adjacentAt);
    const int8_t color = colorAt[size_t(place)], adjacentColor = colorAt[size_t(adjacent)];
    const bool areEqual = color == adjacentColor;
    if (color != Nothing && HasLine(color, adjacent, areEqual ? Nothing : place)) Find(color, adjacentAt, at, !areEqual, results);
    if (adjacentColor != Nothing && HasLine(adjacentColor, place, areEqual ? Nothing : adjacent))
        Find(adjacentColor, at, adjacentAt, !areEqual, results);
}

bool MatchJob::HasLine(int8_t color, int place, int from) const
{
    const int row = Board.Width + 2 * Frame;
    int count = 0;
    for (const int step : {1, -1, row, -row})
        if (const int next = place + step; colorAt[size_t(next)] == color && next != from)
            count += colorAt[size_t(next + step)] == color ? 2 : 1;
    return count >= FewestInLine;
}

void MatchJob::Find(int8_t color, Coordinate start, Coordinate from, bool leavesGap, Results& results) const
{
    using enum Direction;
    JobMatchInteraction interaction(NeedToSwap, ColorIndex(Colors[size_t(color)]));
    const BitField* const field = &Board.GetField(color * Board.FieldLength());
    const int cell = Board.ToIndex(start.Column, start.Row), gap = leavesGap ? Board.ToIndex(from.Column, from.Row) : Nothing;
    const auto count = [&](Direction direction, int step, int room)
    {
        for (int next = cell + step; room > 0 && next != gap; next += step, --room)
        {
            if (!field[unsigned(next) / BitBoard::CHUNK_SIZE].IsSet(next % BitBoard::CHUNK_SIZE)) break;
            interaction.Add(direction);
            interaction.IsTemporary |= !Temporary.empty() && std::ranges::find(Temporary, next) != Temporary.end();
        }
    };
    const int left = start.Column - BoardArea.minX, right = BoardArea.maxX - start.Column;
    const int down = start.Row - BoardArea.minY, up = BoardArea.maxY - start.Row, row = Board.Width;
    count(UP, row, up);
    count(DOWN, -row, down);
    count(LEFT, -1, left);
    count(RIGHT, 1, right);
    count(DOWN_LEFT, -row - 1, std::min({1, down, left}));
    count(UP_LEFT, row - 1, std::min({1, up, left}));
    count(UP_RIGHT, row + 1, std::min({1, up, right}));
    count(DOWN_RIGHT, -row + 1, std::min({1, down, right}));
    interaction.TargetIndex = Board.ToIndex(from.Column, from.Row);
    interaction.AdjacentIndex = NeedToSwap ? cell : -1;
    results.push_back(interaction);
}

}
