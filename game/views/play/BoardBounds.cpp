/*
 * Draws the outline around the shown part of the board. Redraw looks at the eight neighbours of
 * each tile and picks corner and edge sprites; AddEdge fetches an image for each from the pool and
 * records it in pieces. Abandon returns the recorded images, so Redraw can be called again
 * whenever the shown tiles change.
 */
#include "game/views/play/BoardBounds.h"

#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(BoardBounds)

void BoardBounds::Redraw(const IPlayGameController& controller, const View::PlayGameView& view)
{
    // The old outline goes first; otherwise the new pieces would pile up on top of it.
    Abandon();
    const CustomGameInitializer& usual = CustomGameInitializer::Initializer(); // larger cells have scaled views
    const Vector2 half = Vector2(usual.TileWidth(), usual.TileHeight()) * 0.5f;
    const auto isShown = [](const Tile* tile) { return tile && tile->CanShow(DrawMode::GAME); };
    for (const Tile* tile : controller.Tiles())
    {
        const bool left = isShown(tile->Left()), right = isShown(tile->Right()), up = isShown(tile->Up()), down = isShown(tile->Down());
        const View::TileView& tileView = *view.GetTileView(*tile);
        // A hidden tile draws the inner corners, where two shown neighbours meet at a right angle:
        // shown left and up give the top left one.
        if (!isShown(tile))
        {
            if (left && up) AddEdge(tileView, "board_line_inner_top_corner_left");
            if (left && down) AddEdge(tileView, "board_line_inner_bottom_corner_left");
            if (right && up) AddEdge(tileView, "board_line_inner_top_corner_right");
            if (right && down) AddEdge(tileView, "board_line_inner_bottom_corner_right");
            continue;
        }
        const bool upRight = isShown(tile->UpRight()), downRight = isShown(tile->DownRight()), downLeft = isShown(tile->DownLeft());
        // An outer corner needs both sides and the diagonal between them hidden. A lone tile gets
        // all four.
        if (!left && !up && !isShown(tile->UpLeft())) AddEdge(tileView, "board_line_out_top_corner_left");
        if (!left && !down && !downLeft) AddEdge(tileView, "board_line_out_bottom_corner_left");
        if (!right && !up && !upRight) AddEdge(tileView, "board_line_out_top_corner_right");
        if (!right && !down && !downRight) AddEdge(tileView, "board_line_out_bottom_corner_right");

        // One straight piece covers each pair of neighbours, drawn by the left or the upper tile:
        // a free row of three gets two pieces on top. With upRight shown, the outline turns there
        // and an inner corner takes over.
        if (!up && right && !upRight) AddEdge(tileView, "board_line_top_center_scale", {0, half.y});
        if (!down && right && !downRight) AddEdge(tileView, "board_line_bottom_center_scale", {0, -half.y});
        if (!left && down && !downLeft) AddEdge(tileView, "board_line_middle_center_left_scale", {-half.x, 0});
        if (!right && down && !downRight) AddEdge(tileView, "board_line_middle_center_right_scale", {half.x, 0});
    }
}

void BoardBounds::AddEdge(const View::TileView& tileView, std::string_view sprite, Vector2 place)
{
    const Ptr<Image> piece = Pool::GetItem<Image>("TileEdge", tileView.GetNode());
    if (!piece) return Q7NLogger::LogError("(AddEdge) sr is null!");
    piece->SetSprite(sprite);
    piece->GetNode().SetLocalPosition(place);
    // A pooled image may still have the place and scale of its last use, so both are set anew.
    piece->GetNode().SetScale(1);
    pieces.emplace_back(piece);
}

void BoardBounds::Abandon()
{
    // The exchange empties the list before anything is returned. Images that have gone in the
    // meantime are skipped.
    for (const Weak<Image>& piece : std::exchange(pieces, {}))
        if (piece) Pool::AbandonImmediate(piece->GetNode());
}

}
