#include "match3/matching/MatchJob.h"

namespace Gildrake
{

MatchJob::MatchJob(bool needToSwap, int width, const Gildrake::BoardArea& boardArea)
    : NeedToSwap(needToSwap), Board(width, boardArea.maxY + 1, 24), BoardArea(boardArea)
{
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
    for (int i = 0; i < int(Colors.size()); ++i) if (IsSet(i, cell)) return i;
    return Nothing;
}

void MatchJob::Execute(int cell, Results& results) const
{
    const int color = FindColor(cell);
    const Coordinate at = Board.ToCoordinate(cell);
    if (NeedToSwap)
    {
        SwapAndGenerate(color, cell, at.Column + 1, at.Row, results);
        SwapAndGenerate(color, cell, at.Column, at.Row + 1, results);
    }
    else if (color != Nothing && BoardArea.IsInside(at.Column, at.Row)) Find(color, cell, Nothing, results);
}

void MatchJob::SwapAndGenerate(int color, int cell, int adjacentColumn, int adjacentRow, Results& results) const
{
    const Coordinate at = Board.ToCoordinate(cell);
    if (!BoardArea.IsInside(at.Column, at.Row) || !BoardArea.IsInside(adjacentColumn, adjacentRow)) return;
    const int adjacent = Board.ToIndex(adjacentColumn, adjacentRow), adjacentColor = FindColor(adjacent);
    if (color != Nothing) Find(color, adjacent, cell, results);
    if (adjacentColor != Nothing) Find(adjacentColor, cell, adjacent, results);
}

void MatchJob::Find(int color, int cell, int vacatedCell, Results& results) const
{
    JobMatchInteraction interaction(NeedToSwap, ColorIndex(Colors[size_t(color)]));
    for (int i = 0; i < int(Direction::LENGTH); ++i)
        FindToDirection(interaction, color, cell, vacatedCell, IsStraight(Direction(i)) ? 99 : 1, Direction(i));
    if (interaction.IsEmpty()) return;

    interaction.TargetIndex = NeedToSwap ? vacatedCell : cell;
    interaction.AdjacentIndex = NeedToSwap ? cell : -1;
    results.push_back(interaction);
}

void MatchJob::FindToDirection(JobMatchInteraction& interaction, int color, int cell, int vacatedCell, int limit, Direction direction) const
{
    Coordinate at = Board.ToCoordinate(cell);
    for (; limit > 0; --limit)
    {
        at.Move(direction);
        if (!BoardArea.IsInside(at.Column, at.Row)) return;
        const int next = Board.ToIndex(at.Column, at.Row);
        if (next == vacatedCell || !IsSet(color, next)) return;
        if (std::ranges::find(Temporary, next) != Temporary.end()) interaction.IsTemporary = true;
        interaction.Add(direction);
    }
}

}
