#pragma once

#include "engine/drawing/Canvas.h"
#include "game/Prelude.h"

/// Puts the canvas or sorting group on its node just above the canvas in which it sits.
class SortingOrderAutoUpdate : public Component
{
    DESCRIBE(SortingOrderAutoUpdate, Component)

public:
    static constexpr int AddSortingOrder = 100;

protected:
    void OnEnabled() override;
    void OnStarted() override { OnEnabled(); } // a new popup is active before it has its order
};

/// Puts the canvas on its node on a layer.
class CanvasLayerSetter : public Component
{
    DESCRIBE(CanvasLayerSetter, Component, layerName)

protected:
    void OnCreated() override;

private:
    SortingLayer layerName = SortingLayer::Front;
};

/// Stacks the canvases and renderers of these nodes above the canvas on its own, the first one lowest.
class CanvasUpdateChildrenOrder : public Component
{
    DESCRIBE(CanvasUpdateChildrenOrder, Component, orderStep, orderedChildren, UpdateChildrenOrder)

public:
    void UpdateChildrenOrder();

protected:
    void OnEnabled() override { UpdateChildrenOrder(); }
    void OnStarted() override { UpdateChildrenOrder(); }

private:
    int orderStep = 10;
    std::vector<Weak<Node>> orderedChildren;
};

/// Lifts the particles and trails below its node over the pictures of the canvas there, in the order that they have. A template asks for
/// it, once.
class SortingOrderSetter : public Component
{
    DESCRIBE(SortingOrderSetter, Component, SetSortingOrders)

public:
    void SetSortingOrders();
};
