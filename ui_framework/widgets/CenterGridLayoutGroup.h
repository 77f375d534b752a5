#pragma once

#include "engine/interface/Layout.h"

namespace Q7NModule::Utility
{

/// A grid whose last line, when it is not full, is aligned by itself: centred under the others, for one.
class CenterGridLayoutGroup : public Engine::Layout
{
public:
    NAMED_MEMBER_ENUM(Corner, UpperLeft, UpperRight, LowerLeft, LowerRight)
    NAMED_MEMBER_ENUM(Axis, Horizontal, Vertical) // rows first, or columns
    NAMED_MEMBER_ENUM(Constraint, Flexible, FixedColumnCount, FixedRowCount)

    DESCRIBE(CenterGridLayoutGroup, Layout, cellSize, spacing, startCorner, startAxis, constraint, constraintCount)

public:
    Engine::Vector2 PreferredSize() const override;
    void SetConstraint(Constraint value) { constraint = value; } // seen with the next Arrange
    void SetConstraintCount(int value) { constraintCount = value; }
    void SetCellSize(Engine::Vector2 value) { cellSize = value; }

protected:
    void Place(const std::vector<Engine::Node*>& items) override;

private:
    struct Cells
    {
        int across, down, perLine;
    };
    Cells CellsFor(int count) const;
    Engine::Vector2 SizeOf(int across, int down) const;

    Engine::Vector2 cellSize{100, 100}, spacing;
    Corner startCorner = Corner::UpperLeft;
    Axis startAxis = Axis::Horizontal;
    Constraint constraint = Constraint::Flexible;
    int constraintCount = 2;
};

}
