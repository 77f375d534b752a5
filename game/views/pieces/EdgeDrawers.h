#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Node.h"
#include "game/rules/board/GildrakeCustomExtension.h"

namespace Custom
{

// What covers many tiles is drawn as one shape: each tile shows the pieces of the border that it has. A template gives the pieces of a
// drawer in the order of their names here.

/// The straight border along each side, and what continues it into the neighbours beyond its ends.
class EdgeDrawer : public Component
{
    DESCRIBE(EdgeDrawer, Component, edges, edgeExtends)

public:
    enum EdgeType { Top, Right, Bottom, Left };
    /// The ends of a side are named as they are seen from outside.
    enum ExtendType { LeftOfTop, RightOfTop, LeftOfRight, RightOfRight, LeftOfBottom, RightOfBottom, LeftOfLeft, RightOfLeft };
    void Redraw(const AdjacentEntityInfo& info);

private:
    std::vector<Weak<Node>> edges, edgeExtends;
};

/// Round corners outside and inside, and bridges to tiles that touch only there.
class CornerDrawer : public Component
{
    DESCRIBE(CornerDrawer, Component, innerBorders, outerBorders, useDiagonalBorders, diagonalBorders)

public:
    enum InnerType { LeftTop, RightTop, RightBottom, LeftBottom };
    enum OuterType { LeftOfRightTop, RightOfRightTop, LeftOfRightBottom, RightOfRightBottom };
    enum DiagonalType { DiagonalRightTop, DiagonalRightBottom };
    void Redraw(const AdjacentEntityInfo& info);

private:
    std::vector<Weak<Node>> innerBorders, outerBorders, diagonalBorders;
    bool useDiagonalBorders = false;
};

/// The quarters that join a tile to its neighbours.
class CenterDrawer : public Component
{
    DESCRIBE(CenterDrawer, Component, centers)

public:
    enum Type { RightTop, RightBottom, LeftBottom, LeftTop };
    void Redraw(const AdjacentEntityInfo& info);

private:
    std::vector<Weak<Node>> centers;
};

/// One corner of a tile, in the way that its three neighbours ask for.
class EntityViewCornerDrawer : public Component
{
    DESCRIBE(EntityViewCornerDrawer, Component, corner, fill, vertical, horizontal, outerCorner)

public:
    enum DrawFlag {
        None = 0,
        Corner = 1,
        Fill = 2,
        Vertical = 4,
        Horizontal = 8,
        VerticalWithFill = Vertical | Fill,
        HorizontalWithFill = Horizontal | Fill,
        OuterCorner = Fill | 16
    };
    void Setup(DrawFlag drawFlag);
    void Setup(bool hasVertical, bool hasHorizontal, bool hasDiagonal, bool disableFillOnSingleAxis)
    {
        Setup(GetDrawInfo(hasVertical, hasHorizontal, hasDiagonal, disableFillOnSingleAxis));
    }
    static DrawFlag GetDrawInfo(bool hasVertical, bool hasHorizontal, bool hasDiagonal, bool disableFillOnSingleAxis);

private:
    Weak<Node> corner, fill, vertical, horizontal, outerCorner;
};

/// Redraws the drawers of a view from the neighbours that hold the same kind of entity.
class EntityViewExtender : public Component
{
    DESCRIBE(EntityViewExtender, Component, cornerDrawer, edgeDrawer, centerDrawer)

public:
    void Initialize(Ptr<Tile> tile, EntityIndex entityIndex); // without a tile it stands alone
    bool IsInitialized() const { return tile && entityIndex != EntityIndex{}; }
    void Redraw();
    bool HasEntity(const Tile& adjacentTile) const { return adjacentTile.HasEntity(entityIndex); }

private:
    Weak<CornerDrawer> cornerDrawer;
    Weak<EdgeDrawer> edgeDrawer;
    Weak<CenterDrawer> centerDrawer;
    Weak<Tile> tile;
    EntityIndex entityIndex{};
};

class EntityViewCornerDrawerHolder : public Component
{
    DESCRIBE(EntityViewCornerDrawerHolder, Component, topLeftDrawer, topRightDrawer, bottomLeftDrawer, bottomRightDrawer)

public:
    void DrawOnBoard(const AdjacentEntityInfo& info, bool disableFillOnSingleAxis);
    void DrawOnPlacement(); // alone, as in the editor's palette

private:
    Weak<EntityViewCornerDrawer> topLeftDrawer, topRightDrawer, bottomLeftDrawer, bottomRightDrawer;
};

}
