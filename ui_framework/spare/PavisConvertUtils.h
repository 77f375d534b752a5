#pragma once

#include "engine/drawing/Canvas.h"

/// Where to put a piece of the interface so that it is seen over a thing of the world.
struct PavisConvertUtils
{
    /// In the canvas, in the units that the screens were designed for. The world position itself, and a line in the log, when that
    /// cannot be said.
    static Engine::Vector3 ConvertToPavisPosition(Engine::Vector3 worldPos, Engine::Ptr<Engine::Canvas> upperParentCanvas);

    /// For a canvas in the world, whose rectangle has units of its own.
    static Engine::Vector3 AdjustPavisPositionToRealCanvasSize(const Engine::Node& rectTransform, Engine::Vector3 uiPos);
    static Engine::Vector2 GetCanvasRealSizeRatio(const Engine::Node& rectTransform);

    /// The first T from the topmost node of the scene above this one down, among what is active.
    template <class T> static T* GetHighestComponentInHierarchy(const Engine::Node& node)
    {
        const Engine::Node* root = &node;
        while (root->Parent() && root->Parent()->Parent()) root = root->Parent();
        return root->GetBelow<T>();
    }
};
