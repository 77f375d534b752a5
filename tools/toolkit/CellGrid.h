#pragma once

#include "tools/toolkit/Point.h"

#include <vector>

namespace Toolkit
{

/// Cells with a number each, 0 for those outside. Here y grows upwards.
class CellGrid
{
public:
    CellGrid(int width, int height, int value = 0);
    /// One value for these cells and another for the rest. Throws std::out_of_range for a cell outside.
    static CellGrid CreateBitMapFromBlocks(const std::vector<Point>& blocks, int value, int rest, int width, int height);

    int Width() const { return width; }
    int Height() const { return height; }
    int Grid(Point cell) const;
    void Set(Point cell, int value);
    void Print() const; // to the console: a line for each row, the uppermost first

    /// Gives each group of connected cells that are not 0 a number of its own. The numbers have gaps; the second is the largest.
    std::pair<CellGrid, int> ConnectedComponentLabeling(bool use8Way) const;

    /// Round the cells of this number, against the clock, back to its start; (x, y) is the upper right corner of that cell. Empty when
    /// there are none. Those that touch only at a corner are gone round in one.
    std::vector<Point> CreateEdgePointsForLabel(int label) const;

    /// Which of the four cells that meet at this corner have the number: 1 lower left, 2 lower right, 4 upper right, 8 upper left.
    int MarchingSquareVal(Point corner, int value) const;
    Point FindFirstOccurance(int value) const; // in the lowest row, the leftmost; (-1, -1) when there is none

private:
    bool Has(Point cell) const { return cell.x >= 0 && cell.y >= 0 && cell.x < width && cell.y < height; }

    int width, height;
    std::vector<int> cells;
};

}
