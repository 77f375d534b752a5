/*
 * Puts the view's renderers and its sorting group on one sorting layer, with orderOnBoard applied
 * on the Game layer alone.
 */
#include "game/views/blockers/StackedView.h"

namespace Custom
{

REGISTER(StackedView)

void StackedView::ResetRenderers(SortingLayer sortingLayer, std::string_view materialName)
{
    BlockerView::ResetRenderers(sortingLayer, materialName);
    sortingGroup->SetSorting(sortingLayer, sortingLayer == SortingLayer::Game ? orderOnBoard : 0);
}

void StackedView::OnCreateInGame()
{
    ResetEntityView();
    ResetRenderers(SortingLayer::Game, "MaskSprite0");
}

Vector3 StackedView::Middle() const
{
    const IRect* rect = GetEntity()->As<IRect>();
    if (!rect || IsMission() || IsPlacement()) return {};
    // A rectangle of 3 by 1 tiles gives two half tiles across and none up.
    return GetHalfTileSize() * Vector2(float(rect->Width() - 1), float(rect->Height() - 1));
}

}
