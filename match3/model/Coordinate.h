/*
 * Board positions as column and row, with the arithmetic to walk over them: Step turns a direction
 * into an offset, which the operators add, subtract or multiply.
 */
#pragma once

#include "match3/model/Direction.h"

namespace Gildrake
{

struct Coordinate
{
    int Column = 0, Row = 0;

    void Set(int column, int row) { *this = {column, row}; }

    /// One step; none for what is no real direction.
    void Move(Direction direction) { *this = *this + Step(direction); }

    static constexpr Coordinate Step(Direction direction)
    {
        // Indexed by the direction's number, so both tables must keep the enum's order: UP_LEFT is
        // 3 and gives column -1, row 1.
        constexpr int Columns[] = {0, -1, -1, -1, 0, 1, 1, 1}, Rows[] = {-1, -1, 0, 1, 1, 1, 0, -1};
        // Must precede the lookup, as NONE is negative and LENGTH is 8, both outside the tables.
        if (!IsReal(direction)) return {};
        return {Columns[int(direction)], Rows[int(direction)]};
    }

    friend constexpr Coordinate operator+(Coordinate a, Coordinate b) { return {a.Column + b.Column, a.Row + b.Row}; }
    friend constexpr Coordinate operator-(Coordinate a, Coordinate b) { return {a.Column - b.Column, a.Row - b.Row}; }
    friend constexpr Coordinate operator*(Coordinate a, int times) { return {a.Column * times, a.Row * times}; }
    bool operator==(const Coordinate&) const = default;
};

}
