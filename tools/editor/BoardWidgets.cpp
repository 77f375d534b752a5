/*
 * Sizes and paints the small map, one coloured square for each tile, reading the board anew at
 * each draw.
 */
#include "tools/editor/BoardWidgets.h"

#include "engine/drawing/Painter.h"
#include "match3/model/Tile.h"

namespace Custom
{

REGISTER(ActiveKeyScrollRect)
REGISTER(CameraView)
REGISTER(MiniMapCanvas)

float MiniMapCanvas::CellSize() const
{
    if (!board || board->Width() < 1 || board->Height() < 1) return 0;
    const Vector2 area = GetNode().Size();
    // The smaller quotient fits both ways: a board of 10 by 10 in a node of 200 by 100 gets cells
    // of 10, not 20.
    return std::min(area.x / float(board->Width()), area.y / float(board->Height()));
}

static Color ColorOf(const Tile& tile)
{
    // Asked before visibility, so that a creator on an invisible tile still shows.
    if (tile.HasCreator()) return {0.5f, 0.45f, 0.6f};
    if (!tile.Visible()) return {0, 0, 0, 0};
    const Entity* piece = tile.Piece();
    if (!piece) return {0.85f, 0.8f, 0.9f};
    return piece->Index() == EntityIndex::NORMAL_PIECE ? Color(0.97f, 0.9f, 0.72f) : Color(0.9f, 0.5f, 0.55f);
}

void MiniMapCanvas::Draw(Painter& painter)
{
    const float cell = CellSize(), line = 1;
    if (cell <= 0) return;
    // Centres the board on the node's origin: 10 by 10 cells of 10 start at -50, -50.
    const Vector2 corner = Vector2(float(board->Width()), float(board->Height())) * (-cell / 2);
    for (const Tile* tile : board->Tiles())
        painter.Draw(Rect{corner.x + float(tile->X()) * cell, corner.y + float(tile->Y()) * cell, cell - line, cell - line},
                     ColorOf(*tile));
}

}
