#include "game/views/pieces/EdgeDrawers.h"

namespace Custom
{

REGISTER(EdgeDrawer)
REGISTER(CornerDrawer)
REGISTER(CenterDrawer)
REGISTER(EntityViewCornerDrawer)
REGISTER(EntityViewExtender)
REGISTER(EntityViewCornerDrawerHolder)

static void Show(const std::vector<Weak<Node>>& parts, size_t part, bool isShown) { parts.at(part)->SetActive(isShown); }

void EdgeDrawer::Redraw(const AdjacentEntityInfo& info)
{
    const auto& [left, right, up, down, upLeft, upRight, downLeft, downRight] = info;
    Show(edges, Top, !up);
    Show(edges, Right, !right);
    Show(edges, Bottom, !down);
    Show(edges, Left, !left);
    Show(edgeExtends, LeftOfTop, !up && left);
    Show(edgeExtends, RightOfTop, !up && right);
    Show(edgeExtends, LeftOfRight, up && !right);
    Show(edgeExtends, RightOfRight, !right && down);
    Show(edgeExtends, LeftOfBottom, right && !down);
    Show(edgeExtends, RightOfBottom, !down && left);
    Show(edgeExtends, LeftOfLeft, down && !left);
    Show(edgeExtends, RightOfLeft, up && !left);
}

/// With bridges, a tile that touches only at a corner leaves no round corner there.
void CornerDrawer::Redraw(const AdjacentEntityInfo& info)
{
    const auto& [left, right, up, down, upLeft, upRight, downLeft, downRight] = info;
    Show(innerBorders, LeftTop, !left && !up && !(useDiagonalBorders && upLeft));
    Show(innerBorders, RightTop, !right && !up && !(useDiagonalBorders && upRight));
    Show(innerBorders, RightBottom, !right && !down && !(useDiagonalBorders && downRight));
    Show(innerBorders, LeftBottom, !left && !down && !(useDiagonalBorders && downLeft));
    Show(outerBorders, LeftOfRightTop, right && upRight && !up);
    Show(outerBorders, RightOfRightTop, up && upRight && !right);
    Show(outerBorders, LeftOfRightBottom, right && downRight && !down);
    Show(outerBorders, RightOfRightBottom, down && downRight && !right);
    if (!useDiagonalBorders) return;
    Show(diagonalBorders, DiagonalRightTop, upRight && !right && !up);
    Show(diagonalBorders, DiagonalRightBottom, downRight && !right && !down);
}

void CenterDrawer::Redraw(const AdjacentEntityInfo& info)
{
    Show(centers, RightTop, info.right || info.up);
    Show(centers, RightBottom, info.right || info.down);
    Show(centers, LeftBottom, info.down || info.left);
    Show(centers, LeftTop, info.up || info.left);
}

void EntityViewCornerDrawer::Setup(DrawFlag drawFlag)
{
    const auto show = [&](const Weak<Node>& part, int flags)
    {
        if (part) part->SetActive((drawFlag & flags) == flags);
    };
    show(corner, Corner);
    show(fill, Fill);
    show(vertical, Vertical);
    show(horizontal, Horizontal);
    show(outerCorner, OuterCorner);
}

EntityViewCornerDrawer::DrawFlag EntityViewCornerDrawer::GetDrawInfo(bool hasVertical, bool hasHorizontal, bool hasDiagonal,
                                                                     bool disableFillOnSingleAxis)
{
    if (!hasVertical && !hasHorizontal) return Corner;
    if (hasVertical && hasHorizontal) return hasDiagonal ? Fill : OuterCorner;
    if (hasVertical) return disableFillOnSingleAxis ? Vertical : VerticalWithFill;
    return disableFillOnSingleAxis ? Horizontal : HorizontalWithFill;
}

void EntityViewExtender::Initialize(Ptr<Tile> shown, EntityIndex shownIndex)
{
    tile = shown;
    entityIndex = shownIndex;
}

void EntityViewExtender::Redraw()
{
    const AdjacentEntityInfo info =
        GildrakeCustomExtension::GetAdjacentEntityInfo(tile.IfAlive(), [this](const Tile& neighbour) { return HasEntity(neighbour); });
    if (cornerDrawer) cornerDrawer->Redraw(info);
    if (edgeDrawer) edgeDrawer->Redraw(info);
    if (centerDrawer) centerDrawer->Redraw(info);
}

void EntityViewCornerDrawerHolder::DrawOnBoard(const AdjacentEntityInfo& info, bool disableFillOnSingleAxis)
{
    topLeftDrawer->Setup(info.up, info.left, info.upLeft, disableFillOnSingleAxis);
    topRightDrawer->Setup(info.up, info.right, info.upRight, disableFillOnSingleAxis);
    bottomLeftDrawer->Setup(info.down, info.left, info.downLeft, disableFillOnSingleAxis);
    bottomRightDrawer->Setup(info.down, info.right, info.downRight, disableFillOnSingleAxis);
}

void EntityViewCornerDrawerHolder::DrawOnPlacement()
{
    for (const Weak<EntityViewCornerDrawer>* drawer : {&topLeftDrawer, &topRightDrawer, &bottomLeftDrawer, &bottomRightDrawer})
        (*drawer)->Setup(EntityViewCornerDrawer::Corner);
}

}
