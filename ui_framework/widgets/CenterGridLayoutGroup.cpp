/*
 * Lays out equal cells in a grid whose last, possibly short, line is positioned by its own length.
 * CellsFor turns the item count and the constraint into columns, rows and items per line;
 * PreferredSize and Place both use it, so the size asked for and the cells placed follow the same
 * count. Place then turns each index into a column and row, mirrors them for the start corner and
 * puts the cell there.
 */
#include "ui_framework/widgets/CenterGridLayoutGroup.h"

namespace Q7NModule::Utility
{

using namespace Engine;

REGISTER(CenterGridLayoutGroup)

CenterGridLayoutGroup::Cells CenterGridLayoutGroup::CellsFor(int count) const
{
    // Rounds up: 7 items at 3 per line give (7 + 2) / 3 = 3 lines.
    const auto linesOf = [](int items, int perLine) { return std::max(1, (items + perLine - 1) / perLine); };
    const int fixed = std::max(constraintCount, 1);
    // One gap is added to the room because n cells have n - 1 gaps: a room of 320 with cells of
    // 100 and gaps of 10 gives 330 / 110 = 3. The 0.001 keeps rounding from losing a cell that
    // just fits.
    const auto fitting = [&](float room, float cell, float gap)
    { return cell + gap <= 0 ? std::max(count, 1) : std::max(1, int(std::floor((room + gap + 0.001f) / (cell + gap)))); };
    int across = fixed, down = fixed;
    if (constraint == Constraint::Flexible)
    {
        across = fitting(Inner().width, cellSize.x, spacing.x);
        down = fitting(Inner().height, cellSize.y, spacing.y);
    }
    else if (constraint == Constraint::FixedColumnCount) down = linesOf(count, fixed);
    else across = linesOf(count, fixed);

    // perLine keeps the full line length, while the counts returned shrink to what the items fill,
    // so 2 items in room for 5 are laid out as 2 wide.
    const int perLine = startAxis == Axis::Horizontal ? across : down, most = std::max(count, 1);
    return startAxis == Axis::Horizontal ? Cells{std::min(across, most), std::min(down, linesOf(count, perLine)), perLine}
                                         : Cells{std::min(across, linesOf(count, perLine)), std::min(down, most), perLine};
}

Vector2 CenterGridLayoutGroup::SizeOf(int across, int down) const
{
    return {float(across) * (cellSize.x + spacing.x) - spacing.x, float(down) * (cellSize.y + spacing.y) - spacing.y};
}

Vector2 CenterGridLayoutGroup::PreferredSize() const
{
    // Without items this is still one cell, so an empty group asks for one cell and its padding.
    const Cells cells = CellsFor(int(Items().size()));
    return SizeOf(cells.across, cells.down) + Vector2(Padding().left + Padding().right, Padding().bottom + Padding().top);
}

void CenterGridLayoutGroup::Place(const std::vector<Node*>& items)
{
    const int count = int(items.size());
    if (count == 0) return;
    const Cells cells = CellsFor(count);
    const bool isInRows = startAxis == Axis::Horizontal;
    // A remainder of 0 means a full last line: 7 items at 3 per line leave 1, but 6 leave 3.
    const int rest = count % cells.perLine, lastCount = rest ? rest : cells.perLine;
    const int lastAcross = isInRows ? std::min(lastCount, cells.across) : cells.across;
    const int lastDown = isInRows ? cells.down : std::min(lastCount, cells.down);
    const Vector2 begin = Free(SizeOf(cells.across, cells.down)), lastBegin = Free(SizeOf(lastAcross, lastDown)), step = cellSize + spacing;
    const bool isFromRight = startCorner == Corner::UpperRight || startCorner == Corner::LowerRight;
    const bool isFromBelow = startCorner == Corner::LowerLeft || startCorner == Corner::LowerRight;
    for (int i = 0; i < count; ++i)
    {
        const bool isInLast = i >= count - lastCount;
        int x = isInRows ? i % cells.perLine : i / cells.perLine, y = isInRows ? i / cells.perLine : i % cells.perLine;
        // With 8 items in rows of 3 from the right, items 6 and 7 get columns 1 and 0 of their own
        // two.
        if (isFromRight) x = (isInLast ? lastAcross : cells.across) - 1 - x; // a short last line turns within itself
        if (isFromBelow) y = (isInLast ? lastDown : cells.down) - 1 - y;
        const Vector2 from = isInLast ? lastBegin : begin;
        // Rows count downwards while y points up, hence the minus; half a cell leads from its
        // upper left corner to its middle.
        Put(*items[size_t(i)], from + Vector2(float(x), -float(y)) * step + Vector2(cellSize.x, -cellSize.y) / 2, cellSize);
    }
}

}
