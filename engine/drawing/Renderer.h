#pragma once

#include "engine/core/Vector.h"
#include "engine/drawing/Material.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Engine
{

class DrawList;
class Painter;

/// Later layers are drawn over earlier ones, whatever their orders.
NAMED_ENUM(SortingLayer, Default, Game, GameEffect, MissionEffect, Canvas, Tool, Front)

/// What has its place in the order of drawing: by layer, then by order, then as the tree has it.
class Sorted : public Component
{
    DESCRIBE(Sorted, Component, sortingLayer, sortingOrder)

public:
    SortingLayer GetSortingLayer() const { return sortingLayer; }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingLayer(SortingLayer value) { sortingLayer = value; }
    void SetSortingOrder(int value) { sortingOrder = value; }
    void SetSorting(SortingLayer layer, int order)
    {
        sortingLayer = layer;
        sortingOrder = order;
    }

protected:
    explicit Sorted(SortingLayer layer = SortingLayer::Default) : sortingLayer(layer) {}

private:
    SortingLayer sortingLayer;
    int sortingOrder = 0;
};

/// A component that is seen. It sorts within its canvas or sorting group.
class Renderer : public Sorted
{
    DESCRIBE(Renderer, Sorted, color, material, isTouchable)

public:
    Color GetColor() const { return color; }
    void SetColor(Color value) { color = value; }
    void SetAlpha(float value) { color.a = value; }

    Ptr<Material> GetMaterial() const { return material; }
    void SetMaterial(Ref<Material> value) { material = std::move(value); }
    void SetMaterial(std::string_view name) { material = Material::Named(name); }
    /// The material of this renderer alone: a copy as soon as others use it too.
    Material& OwnMaterial();

    /// Whether it catches touches that fall on it, or lets them through to what is behind.
    bool IsTouchable() const { return isTouchable; }
    void SetTouchable(bool value) { isTouchable = value; }

    virtual void Draw(Painter& painter) = 0;

    /// What it covers, in its node.
    virtual Rect Bounds() const { return GetNode().LocalRect(); }

protected:
    void OnDraw(DrawList& list) override;

private:
    Color color;
    Ref<Material> material;
    bool isTouchable = true;
};

}
