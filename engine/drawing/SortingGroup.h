#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine
{

/// Draws its node and all below as one thing with a layer and an order, so that nothing else comes in between.
class SortingGroup : public Sorted
{
    DESCRIBE(SortingGroup, Sorted)

protected:
    void OnDraw(DrawList& list) override;
};

}
