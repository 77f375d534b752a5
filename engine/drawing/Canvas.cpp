/*
 * Keeps a fitted root canvas over the view of its camera and turns screen points into points of a
 * node's plane and back. Fit derives the size from the camera's part of the screen, then moves,
 * turns and scales the node to match. ScreenToLocal does the work for FromScreen and WorldToLocal:
 * it follows the line of sight through the screen point to the node's plane.
 */
#include "engine/drawing/Canvas.h"

#include "engine/drawing/DrawList.h"

namespace Engine
{

REGISTER(Canvas)

bool Canvas::IsRoot() const
{
    const Node* const parent = GetNode().Parent();
    return !parent || !parent->GetAbove<Canvas>();
}

void Canvas::Fit()
{
    if (!HasNode() || !isFitted || !IsRoot()) return;
    const Ptr<Camera> seenBy = GetCamera();
    if (!seenBy) return;
    const Vector2 pixels = Screen::Size() * seenBy->Viewport().Size();
    // The larger ratio wins, so the whole reference fits and the other side grows: 720x1280 on
    // 1080x2400 pixels gives 0.667 units per pixel and a size of 720x1600.
    const float perPixel = std::max(reference.x / pixels.x, reference.y / pixels.y);
    const Vector2 size = pixels * perPixel;

    constexpr float distance = 100; // before a camera with a field of view
    const bool isFlat = seenBy->FieldOfView() <= 0;
    Node& node = GetNode();
    const Node& eye = seenBy->GetNode();
    const Vector3 place =
        isFlat ? Vector3(eye.Position().x, eye.Position().y, node.Position().z) : eye.Position() + eye.Rotation() * Vector3(0, 0, distance);
    if (Distance(node.Position(), place) > 1e-3f) node.SetPosition(place);
    if (const Quaternion turned = eye.Rotation(); !(turned == node.Rotation())) node.SetRotation(turned);
    node.SetScale(seenBy->ViewSize(distance).y / size.y);
    node.SetSize(size);
}

void Canvas::OnDraw(DrawList& list)
{
    if (overrideSorting || IsRoot()) list.BeginGroup(GetSortingLayer(), SortingOrder(), true);
}

Vector2 Canvas::FromScreen(Vector2 screen) const { return ScreenToLocal(GetNode(), screen, GetCamera()); }

Vector2 Canvas::ToScreen(Vector2 local) const
{
    const Vector3 world = GetNode().ToWorld(local);
    const Ptr<Camera> seenBy = GetCamera();
    return seenBy ? seenBy->WorldToScreen(world) : world;
}

Vector2 ScreenToLocal(const Node& node, Vector2 screen, Ptr<Camera> camera)
{
    const Matrix local = node.World().Inverse();
    if (!camera) return local.Point(screen);
    const Vector3 from = local.Point(camera->ScreenToWorld({screen.x, screen.y, 1})),
                  to = local.Point(camera->ScreenToWorld({screen.x, screen.y, 2}));
    // The plane is z = 0 in local space: from z = 3 to z = 1 the step is -2 and the factor 1.5. A
    // line of sight along the plane never meets it, so its first point is taken.
    const float nearer = to.z - from.z;
    return std::abs(nearer) < 1e-6f ? from : from + (to - from) * (-from.z / nearer);
}

Vector2 WorldToLocal(const Node& node, Vector3 world, Ptr<Camera> worldCamera, Ptr<Camera> nodeCamera)
{
    return ScreenToLocal(node, worldCamera ? worldCamera->WorldToScreen(world) : world, nodeCamera);
}

}
