/*
 * Keeps a grid of numbers in one row-by-row list, finds its connected areas and traces their
 * outlines. Labelling gives a second grid in which each area has its own number, and such a number
 * can then be passed to the tracing. Reading outside the grid gives 0, and both algorithms rely on
 * this to look past the border without checks.
 */
#include "tools/toolkit/CellGrid.h"

#include "engine/core/Log.h"

namespace Toolkit
{

using Engine::Log;

CellGrid::CellGrid(int width, int height, int value) : width(width), height(height)
{
    // Checked before the product, since a negative size would turn into a huge unsigned one. Zero
    // is allowed and gives an empty grid.
    if (width < 0 || height < 0) throw std::out_of_range(fmt::format("a grid of {} by {} cells", width, height));
    cells.assign(size_t(width) * size_t(height), value);
}

CellGrid CellGrid::CreateBitMapFromBlocks(const std::vector<Point>& blocks, int value, int rest, int width, int height)
{
    CellGrid grid(width, height, rest);
    // A block named twice is simply set again; one outside the grid throws.
    for (const Point block : blocks) grid.Set(block, value);
    return grid;
}

int CellGrid::Grid(Point cell) const { return Has(cell) ? cells[size_t(cell.y) * size_t(width) + size_t(cell.x)] : 0; }

void CellGrid::Set(Point cell, int value)
{
    if (!Has(cell)) throw std::out_of_range(fmt::format("cell {} of a grid of {} by {}", cell.ToString(), width, height));
    cells[size_t(cell.y) * size_t(width) + size_t(cell.x)] = value;
}

void CellGrid::Print() const
{
    std::string text;
    // The highest row comes first, as y grows upwards.
    for (int y = height - 1; y >= 0; --y)
    {
        for (int x = 0; x < width; ++x) text += std::to_string(Grid({x, y}));
        text += '\n';
    }
    Log::Info(text);
}

std::pair<CellGrid, int> CellGrid::ConnectedComponentLabeling(bool use8Way) const
{
    CellGrid labels(width, height);
    std::vector<int> same{0}; // for each label the smaller one of its group, or itself
    // Links lead to smaller labels, so following them ends at the smallest of the group, which
    // names itself.
    const auto first = [&](int label)
    {
        while (same[size_t(label)] != label) label = same[size_t(label)];
        return label;
    };
    // From the top row down and from left to right, so the four neighbours looked at below already
    // have their labels. Any values other than 0 connect, even different ones.
    for (int y = height - 1; y >= 0; --y)
        for (int x = 0; x < width; ++x)
        {
            if (Grid({x, y}) == 0) continue;
            int label = 0;
            for (const Point seen : {Point(x - 1, y), Point(x, y + 1), Point(x - 1, y + 1), Point(x + 1, y + 1)})
            {
                if (!use8Way && seen.x != x && seen.y != y) continue;
                if (labels.Grid(seen) == 0) continue;
                const int found = first(labels.Grid(seen)), smaller = label == 0 ? found : std::min(label, found);
                // Where the arms of a U with labels 1 and 2 meet, 2 is linked to 1 and the cell
                // takes 1.
                if (label != 0) same[size_t(std::max(label, found))] = smaller;
                label = smaller;
            }
            // Entry 0 stands for empty cells, so the first new label is 1.
            if (label == 0) same.push_back(label = int(same.size()));
            labels.Set({x, y}, label);
        }
    int largest = 0;
    // The second pass replaces labels by the smallest of their group. Numbers can be left out: if
    // 2 was joined to 1 and 3 stands alone, 1 and 3 remain and the answer is 3, not the count.
    for (int& label : labels.cells) largest = std::max(largest, label = first(label));
    return {std::move(labels), largest};
}

int CellGrid::MarchingSquareVal(Point corner, int value) const
{
    const auto [x, y] = corner;
    // The four cells around a corner as bits: 1 for the cell itself, 2 to its right, 4 diagonally
    // above, 8 above. For value 0 the cells outside count as well.
    return (Grid({x, y}) == value ? 1 : 0) + (Grid({x + 1, y}) == value ? 2 : 0) + (Grid({x + 1, y + 1}) == value ? 4 : 0) +
           (Grid({x, y + 1}) == value ? 8 : 0);
}

Point CellGrid::FindFirstOccurance(int value) const
{
    // Finds the lowest row first and the leftmost cell in it. With a width of 4, place 6 is cell
    // (2, 1).
    const auto found = std::ranges::find(cells, value);
    if (found == cells.end()) return {-1, -1};
    const int place = int(found - cells.begin());
    return {place % width, place / width};
}

std::vector<Point> CellGrid::CreateEdgePointsForLabel(int label) const
{
    const Point first = FindFirstOccurance(label);
    if (first.x < 0) return {};
    // Nothing of the label lies below or to the left of that cell, so for a label other than 0
    // this corner gives 4.
    const Point start = first - Point(1, 1);
    if (const int initial = MarchingSquareVal(start, label); initial == 0 || initial == 15)
    {
        Log::Error(fmt::format("CreateBoundMeshFromBlocks initialVal({}) is out of range {}", initial, start.ToString()));
        return {};
    }
    enum Way { Up, Right, Down, Left, None };
    constexpr Point steps[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    // Indexed by the square's value, and chosen so that the label stays on the left. A single cell
    // at (0, 0) goes from (-1, -1) through (0, -1), (0, 0) and (-1, 0) back to the start: five
    // points, the first repeated at the end. Holes inside are not traced.
    constexpr Way ways[] = {None, Left, Down, Left, Right, None, Down, Left, Up, Up, None, Up, Right, Right, Down, None};
    std::vector<Point> edge{start};
    Way way = None;
    do {
        const Point at = edge.back();
        const int square = MarchingSquareVal(at, label);
        // where two cells touch only at this corner, it depends on where one comes from
        if (square == 5) way = way == Up ? Right : Left;
        else if (square == 10) way = way == Left ? Up : Down;
        else way = ways[square];
        if (way == None)
        {
            Log::Error(fmt::format("CreateBoundMeshFromBlocks MarchingSquareVal for {} is {}", at.ToString(), square));
            return {};
        }
        edge.push_back({at.x + steps[way].x, at.y + steps[way].y});
    } while (edge.back() != start);
    return edge;
}

}
