/*
 * Turns a world position into a position on a canvas, measured in the canvas's reference units.
 * The point is projected through the canvas's own camera; a fitted canvas takes the result as it
 * is, and another has it divided by the ratio of its real height to its reference height.
 */
#include "ui_framework/spare/PavisConvertUtils.h"

#include "engine/core/Log.h"

using namespace Engine;

Vector3 PavisConvertUtils::ConvertToPavisPosition(Vector3 worldPos, Ptr<Canvas> upperParentCanvas)
{
    if (!upperParentCanvas) Log::Error("ConvertToPavisPosition: canvas is null");
    else if (!upperParentCanvas->GetCamera()) Log::Error("ConvertToPavisPosition: camera is null");
    else
    {
        const Ptr<Camera> camera = upperParentCanvas->GetCamera();
        const Vector2 local = WorldToLocal(upperParentCanvas->GetNode(), worldPos, camera, camera);
        return upperParentCanvas->IsFitted() ? Vector3(local) : AdjustPavisPositionToRealCanvasSize(upperParentCanvas->GetNode(), local);
    }
    return worldPos;
}

Vector3 PavisConvertUtils::AdjustPavisPositionToRealCanvasSize(const Node& rectTransform, Vector3 uiPos)
{
    const float ratio = GetCanvasRealSizeRatio(rectTransform).y;
    // A canvas 540 high with a reference of 1080 has the ratio 0.5, so 100 becomes 200. Without a
    // canvas the ratio is zero and the position stays unchanged.
    return ratio > 0 ? uiPos / ratio : uiPos;
}

Vector2 PavisConvertUtils::GetCanvasRealSizeRatio(const Node& rectTransform)
{
    const Canvas* const canvas = GetHighestComponentInHierarchy<Canvas>(rectTransform);
    if (!canvas) return {};
    const Vector2 size = canvas->GetNode().Size(), reference = canvas->Reference();
    return {size.x / reference.x, size.y / reference.y};
}
