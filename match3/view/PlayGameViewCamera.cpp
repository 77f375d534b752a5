// Which part of the board is seen, and where it is cut: PlayGameView's camera and mask.

#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/IGameInitializer.h"
#include "match3/model/IPlayGameController.h"
#include "match3/view/MaskGenerator.h"
#include "match3/view/PlayGameView.h"

using namespace Engine;

namespace Gildrake::View
{

BoardArea PlayGameView::VisibleArea() const
{
    // Starts inside out, with each minimum at the board's size and each maximum at 0, so that the
    // first tile shown sets both. If columns 2 to 6 of 9 are shown, minX goes from 9 to 2 and maxX
    // from 0 to 6. If none is shown, the start values remain.
    BoardArea area(controller->Width(), 0, controller->Height(), 0);
    for (const Tile* tile : controller->Tiles())
    {
        if (!tile->CanShow(DrawMode::GAME)) continue;
        area.minX = std::min(area.minX, tile->X());
        area.maxX = std::max(area.maxX, tile->X());
        area.minY = std::min(area.minY, tile->Y());
        area.maxY = std::max(area.maxY, tile->Y());
    }
    return area;
}

Vector3 PlayGameView::GetCenterVector() const { return -BoardCenter(std::nullopt); }

Vector3 PlayGameView::BoardCenter(std::optional<BoardArea> boardArea) const
{
    const BoardArea area = boardArea ? *boardArea : VisibleArea();
    // The maxima are the last tiles inside the area, so 1 is added to reach their far edge.
    // Columns 2 to 6 give (2 + 6 + 1) / 2 = 4.5 tile widths, the centre of column 4. The sign is
    // turned because the board moves, not the camera.
    return -(Vector2(float(area.minX + area.maxX + 1), float(area.minY + area.maxY + 1)) / 2 * TileSize());
}

/// The board opens on its last stage; from then on the controller says what is seen.
void PlayGameView::OnUpdateCamera(Ptr<CameraGlobalSetting> cameraSetting)
{
    const bool hasStages = cameraSetting && !cameraSetting->parameter.cameraDetails.empty();
    if (hasStages) ChangeCamera(cameraSetting->parameter.cameraDetails.back(), false);
    else cameraOffset->SetLocalPosition(BoardCenter(std::nullopt));
}

void PlayGameView::ChangeCamera(const CameraDetailParameter& option, bool withAnimation)
{
    previousBoardArea = option.CreateBoardArea();
    // Nobody waits for this move, unlike that of ChangeCameraAsync.
    MoveCamera(*previousBoardArea, withAnimation).Start();
}

Task<> PlayGameView::ChangeCameraAsync(BoardArea boardArea, bool withAnimation)
{
    // The new area is stored before the wait, so the same request during the move ends at once.
    // While no area is known yet, the call only records this one and moves nothing.
    const std::optional<BoardArea> previous = std::exchange(previousBoardArea, boardArea);
    if (previous && *previous != boardArea) co_await MoveCamera(boardArea, withAnimation);
}

Task<> PlayGameView::MoveCamera(BoardArea boardArea, bool withAnimation)
{
    const Vector3 target = BoardCenter(boardArea);
    if (!withAnimation)
    {
        // A jump tells the tile views nothing; only an animated move is framed by the start and
        // end calls.
        cameraOffset->SetLocalPosition(target);
        co_return;
    }
    SendStartMoveCamera();
    co_await MoveLocalTo(*cameraOffset, target, 1).Ended();
    SendEndMoveCamera();
}

void PlayGameView::SendStartMoveCamera()
{
    for (const Weak<TileView>& view : tileViewList)
        if (view) view->OnStartMoveCamera();
}
void PlayGameView::SendEndMoveCamera()
{
    for (const Weak<TileView>& view : tileViewList)
        if (view) view->OnEndMoveCamera();
}

// ---- the mask

Ref<Sprite> PlayGameView::CreateMaskSprite(int border)
{
    std::vector<bool> visibles;
    // One flag for each tile, in the order of the list, which is that of the tile index.
    for (const Weak<TileView>& view : tileViewList) visibles.push_back(view->CanShow(DrawMode::GAME));
    const Vector2 size = TileSize();
    // Each tile takes half its size in texels. At 50 texels a unit and the scale of 100 from
    // SetMaskSprite, a tile 80 wide becomes 40 texels, 0.8 units and then 80 again. Whoever
    // changes one of these numbers has to change the others.
    const Ref<Texture> texture = MaskGenerator::CreateMaskTexture(border, int(size.x) / 2, int(size.y) / 2, controller->Width(),
                                                                  controller->Height(), visibles, false);
    return Sprite::Create(texture, {0, 0, float(texture->Width()), float(texture->Height())}, {0.5f, 0.5f}, 50);
}

void PlayGameView::SetMaskSprite(Ref<Sprite> sprite)
{
    mask->SetSprite(std::move(sprite));
    mask->GetNode().SetScale(100);
    // The sprite's pivot is its middle, so it goes to the middle of the whole grid, hidden tiles
    // included: 9 by 9 tiles of 80 give (360, 360).
    mask->GetNode().SetLocalPosition(TileSize() * Vector2(float(controller->Width()), float(controller->Height())) / 2);
}

}
