#include "match3/matching/MatchJob.h"

using namespace Engine;

namespace Gildrake
{

MatchJob::MatchJob(bool needToSwap, int width, int height, const std::optional<Gildrake::BoardArea>& boardArea)
    : NeedToSwap(needToSwap), Board(width, height, 24), BoardArea(0, width - 1, 0, height - 1)
{
    if (!boardArea) return;
    BoardArea = {std::max(boardArea->minX, 0), std::min(boardArea->maxX, width - 1), std::max(boardArea->minY, 0),
                 std::min(boardArea->maxY, height - 1)};
}

void MatchJob::Set(int cell, ColorIndex color)
{
    if (!Board.HasField(color.Value()))
    {
        Board.CreateField(color.Value());
        Colors.push_back(color.Value());
    }
    Board.SetBits(color.Value(), cell);
}

int MatchJob::FindColor(int cell) const
{
    for (int i = 0; i < int(Colors.size()); ++i)
        if (IsSet(Field(i), cell)) return i;
    return Nothing;
}

void MatchJob::Execute(int cell, Results& results) const
{
    const Coordinate at = Board.ToCoordinate(cell);
    if (cell < 0 || !BoardArea.IsInside(at.Column, at.Row)) return;
    const int color = FindColor(cell);
    if (NeedToSwap)
    {
        SwapAndGenerate(color, at, {at.Column + 1, at.Row}, results);
        SwapAndGenerate(color, at, {at.Column, at.Row + 1}, results);
    }
    else if (color != Nothing) Find(color, at, cell, false, results);
}

void MatchJob::SwapAndGenerate(int color, Coordinate at, Coordinate adjacentAt, Results& results) const
{
    if (!BoardArea.IsInside(adjacentAt.Column, adjacentAt.Row)) return;
    const int cell = Board.ToIndex(at.Column, at.Row), adjacent = Board.ToIndex(adjacentAt.Column, adjacentAt.Row);
    const int adjacentColor = FindColor(adjacent);
    if (color != Nothing) Find(color, adjacentAt, cell, color != adjacentColor, results);
    if (adjacentColor != Nothing) Find(adjacentColor, at, adjacent, color != adjacentColor, results);
}

void MatchJob::Find(int color, Coordinate start, int from, bool leavesGap, Results& results) const
{
    const BitField* const field = Field(color);
    const int cell = Board.ToIndex(start.Column, start.Row), gap = leavesGap ? from : Nothing;
    const auto count = [&](int step, int room)
    {
        int length = 0;
        for (int next = cell + step; length < room && next != gap && IsSet(field, next); next += step) ++length;
        return length;
    };
    const int roomLeft = start.Column - BoardArea.minX, roomRight = BoardArea.maxX - start.Column;
    const int roomDown = start.Row - BoardArea.minY, roomUp = BoardArea.maxY - start.Row;
    if (count(-1, roomLeft) + count(1, roomRight) + count(-Board.Width, roomDown) + count(Board.Width, roomUp) < FewestInLine) return;

    JobMatchInteraction interaction(NeedToSwap, ColorIndex(Colors[size_t(color)]));
    for (int i = 0; i < int(Direction::LENGTH); ++i)
    {
        const Direction direction = Direction(i);
        const Coordinate way = Coordinate::Step(direction);
        int room = IsStraight(direction) ? 99 : 1;
        if (way.Column != 0) room = std::min(room, way.Column < 0 ? roomLeft : roomRight);
        if (way.Row != 0) room = std::min(room, way.Row < 0 ? roomDown : roomUp);
        const int step = Board.ToIndex(way.Column, way.Row);
        for (int length = count(step, room); length > 0; --length)
        {
            interaction.Add(direction);
            interaction.IsTemporary |= std::ranges::find(Temporary, cell + length * step) != Temporary.end();
        }
    }
    if (interaction.IsEmpty()) return;
    interaction.TargetIndex = from;
    interaction.AdjacentIndex = NeedToSwap ? cell : -1;
    results.push_back(interaction);
}

}
