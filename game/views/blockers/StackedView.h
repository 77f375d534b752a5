#pragma once

#include "engine/drawing/SortingGroup.h"
#include "game/views/blockers/BlockerView.h"

namespace Custom
{

/// Is drawn as one thing, labels included, which on the board has a place of its own above or below the pieces. It is not cut off at
/// the board's edge. Within the group, labels have the layer Front.
class StackedView : public BlockerView
{
    DESCRIBE(StackedView, BlockerView, sortingGroup, orderOnBoard)

public:
    using BlockerView::ResetRenderers;
    void ResetRenderers(SortingLayer sortingLayer, std::string_view materialName) override;

protected:
    void OnCreateInGame() override;
    Vector3 Middle() const; // of the entity's rectangle on the board, seen from its root

    Weak<SortingGroup> sortingGroup;
    int orderOnBoard = 0;
};

template <std::derived_from<Entity> T> using StackedViewOf = TypedEntityView<T, StackedView>;

}
