/*
 * Derives sorting orders from a canvas, for the node itself, for listed nodes or for the particles
 * and trails below. The first and third components compute from the canvas alone, so running them
 * again on enabling and start does not add up.
 */
#include "game/ui/spare/CanvasOrder.h"

#include "engine/drawing/Particles.h"
#include "engine/drawing/SortingGroup.h"

REGISTER(SortingOrderAutoUpdate)
REGISTER(CanvasLayerSetter)
REGISTER(CanvasUpdateChildrenOrder)
REGISTER(SortingOrderSetter)

void SortingOrderAutoUpdate::OnEnabled()
{
    // The search begins at the parent, so that the node's own canvas is not taken for the one
    // around it.
    const Node* const parent = GetNode().Parent();
    const Canvas* const around = parent ? parent->GetAbove<Canvas>() : nullptr;
    if (!around) return;
    const int order = around->SortingOrder() + AddSortingOrder;
    if (Canvas* canvas = GetNode().Get<Canvas>()) canvas->SetSorting(around->GetSortingLayer(), order);
    // Within a canvas of order 20, the canvas here gets 120 and the group 121.
    if (SortingGroup* group = GetNode().Get<SortingGroup>()) group->SetSorting(around->GetSortingLayer(), order + 1);
}

void CanvasLayerSetter::OnCreated() { Ptr<Canvas>(GetNode().Get<Canvas>())->SetSortingLayer(layerName); }

void CanvasUpdateChildrenOrder::UpdateChildrenOrder()
{
    Canvas* const canvas = GetNode().Get<Canvas>();
    if (!canvas) return;
    if (!canvas->HasOwnCamera()) canvas->SetCamera(Camera::Main());
    int order = canvas->SortingOrder();
    for (const Weak<Node>& child : orderedChildren)
    {
        // A child with neither canvas nor renderer still uses up a step.
        order += orderStep;
        if (Canvas* own = child->Get<Canvas>()) own->SetSorting(canvas->GetSortingLayer(), order);
        if (Renderer* renderer = child->Get<Renderer>()) renderer->SetSorting(canvas->GetSortingLayer(), order);
    }
}

void SortingOrderSetter::SetSortingOrders()
{
    constexpr int above = 100;
    const Ptr<Canvas> canvas = GetNode().Get<Canvas>();
    const auto lift = [&](const auto& renderers)
    {
        // Adds to the present order, so a second call lifts again: 3 under a canvas of 20 becomes
        // 123, then 243.
        for (Renderer* const renderer : renderers)
            renderer->SetSorting(canvas->GetSortingLayer(), renderer->SortingOrder() + canvas->SortingOrder() + above);
    };
    lift(GetNode().GetAllBelow<Particles>(true));
    lift(GetNode().GetAllBelow<Trail>(true));
}
