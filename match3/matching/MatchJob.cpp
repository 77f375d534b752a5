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
        SwapAndGenerate(color, cell, at.Column + 1, at.Row, results);
        SwapAndGenerate(color, cell, at.Column, at.Row + 1, results);
    }
    else if (color != Nothing) Find(color, cell, cell, false, results);
}

void MatchJob::SwapAndGenerate(int color, int cell, int adjacentColumn, int adjacentRow, Results& results) const
{
    if (!BoardArea.IsInside(adjacentColumn, adjacentRow)) return;
    const int adjacent = Board.ToIndex(adjacentColumn, adjacentRow), adjacentColor = FindColor(adjacent);
    if (color != Nothing) Find(color, adjacent, cell, color != adjacentColor, results);
    if (adjacentColor != Nothing) Find(adjacentColor, cell, adjacent, color != adjacentColor, results);
}

void MatchJob::Find(int color, int cell, int from, bool leavesGap, Results& results) const
{
    JobMatchInteraction interaction(NeedToSwap, ColorIndex(Colors[size_t(color)]));
    const BitField* const field = Field(color);
    const Coordinate start = Board.ToCoordinate(cell);
    for (int i = 0; i < int(Direction::LENGTH); ++i)
    {
        const Direction direction = Direction(i);
        const Coordinate step = Coordinate::Step(direction);
        Coordinate at = start + step;
        for (int left = IsStraight(direction) ? 99 : 1; left > 0 && BoardArea.IsInside(at.Column, at.Row); --left, at = at + step)
        {
            const int next = Board.ToIndex(at.Column, at.Row);
            if (!IsSet(field, next) || (leavesGap && next == from)) break;
            interaction.Add(direction);
            interaction.IsTemporary |= std::ranges::find(Temporary, next) != Temporary.end();
        }
    }
    if (interaction.IsEmpty()) return;

    interaction.TargetIndex = from;
    interaction.AdjacentIndex = NeedToSwap ? cell : -1;
    results.push_back(interaction);
}

}
