#pragma once

#include "engine/core/Describe.h"
#include "engine/drawing/Sprite.h"
#include "engine/scene/Node.h"

namespace Engine
{

NAMED_ENUM(ChildAlign, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight)

/// What a node would like to be, for the layout above it. Layouts and texts answer by themselves.
class LayoutSize : public Component
{
    DESCRIBE(LayoutSize, Component, isIgnored, preferred, share)

public:
    bool IsIgnored() const { return isIgnored; }
    Vector2 Preferred() const { return preferred; } // below 0: as it is
    Vector2 Share() const { return share; } // of the room that is left over
    void SetPreferred(Vector2 value) { preferred = value; }

private:
    bool isIgnored = false;
    Vector2 preferred{-1, -1}, share;
};

/// Places its node's active children. It does so at the end of each frame in which something has changed.
/// A child that is moved from where it was put may fly: its room is kept, and it is left alone until the next Arrange.
class Layout : public Component
{
    DESCRIBE(Layout, Component, padding, align)

public:
    void Arrange(); // at once, with the layouts below
    virtual Vector2 PreferredSize() const = 0;
    const Border& Padding() const { return padding; }
    void SetPadding(const Border& value) { padding = value; }
    void SetAlign(ChildAlign value) { align = value; }

protected:
    void OnEnabled() override { Forget(); }
    void OnLateUpdate() override;
    void OnChildrenChanged() override { ForgetThoseGone(); }
    virtual void Place(const std::vector<Node*>& items) = 0;
    std::vector<Node*> Items() const;
    void Put(Node& item, Vector2 center, Vector2 size); // from the lower left corner of the padded area
    Rect Inner() const;
    Vector2 Free(Vector2 taken) const; // where the children begin, by the alignment

private:
    uint64_t Print() const;
    void Forget();
    void ForgetThoseGone();

    Border padding;
    ChildAlign align = ChildAlign::UpperLeft;
    uint64_t arranged = 0; // what it looked like then
    struct Seat
    {
        Weak<Node> child;
        Vector2 place; // anchored
    };
    std::map<int, Seat> seats; // by the child's id
};

/// One after another, from left to right or from top to bottom.
class LineLayout : public Layout
{
    DESCRIBE(LineLayout, Layout, isUpright, spacing, isReversed, fillsWidth, fillsHeight, sizesChildren)

public:
    Vector2 PreferredSize() const override;
    void SetSpacing(float value) { spacing = value; }
    void SetUpright(bool value) { isUpright = value; }
    void SetFills(bool width, bool height)
    {
        fillsWidth = width;
        fillsHeight = height;
    }

protected:
    void Place(const std::vector<Node*>& items) override;

private:
    bool isUpright = false;
    float spacing = 0;
    bool isReversed = false, fillsWidth = false, fillsHeight = false, sizesChildren = false;
};

/// In rows of cells of one size.
class GridLayout : public Layout
{
    DESCRIBE(GridLayout, Layout, cell, spacing, columns, rows)

public:
    Vector2 PreferredSize() const override;
    void SetCell(Vector2 value) { cell = value; }
    void SetColumns(int value) { columns = value; }

protected:
    void Place(const std::vector<Node*>& items) override;

private:
    int ColumnsFor(int count) const;
    Vector2 cell{100, 100}, spacing;
    int columns = 0, rows = 0; // 0: as many as there is room for
};

/// Gives its node the size of what is in it: its layout, its text or its sprite.
class ContentFit : public Component
{
    DESCRIBE(ContentFit, Component, fitsWidth, fitsHeight)

public:
    void Fit();
    void SetFits(bool width, bool height)
    {
        fitsWidth = width;
        fitsHeight = height;
    }

protected:
    void OnLateUpdate() override { Fit(); }

private:
    bool fitsWidth = false, fitsHeight = true;
};

/// The size that a node would take by its own layout size, layout, text or sprite, else the one that it has.
Vector2 PreferredSize(const Node& node);

}
