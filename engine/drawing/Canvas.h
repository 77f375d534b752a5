#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"

namespace Engine
{

/// The root of a screen or popup: a sorting group whose rectangle covers the view of its camera, in units of the size that the screens
/// were designed for. On wider or higher screens the rectangle grows, its units stay. A canvas inside another one is a sorting group
/// that stands beside it: so a button is lifted over a dark curtain.
class Canvas : public Sorted
{
    DESCRIBE(Canvas, Sorted, overrideSorting, camera, reference, isFitted)

public:
    Canvas() : Sorted(SortingLayer::Canvas) {}

    void SetOverrideSorting(bool value) { overrideSorting = value; } // inside another canvas: false to be an ordinary part of it

    /// Its own, or the main camera.
    Ptr<Camera> GetCamera() const { return camera ? camera.IfAlive() : Camera::Main(); }
    bool HasOwnCamera() const { return bool(camera); }
    void SetCamera(Ptr<Camera> value)
    {
        camera = value;
        Fit();
    }

    Vector2 Reference() const { return reference; }
    void SetReference(Vector2 value)
    {
        reference = value;
        Fit();
    }
    bool IsRoot() const;
    /// False for a canvas in the world, which keeps its place and size.
    bool IsFitted() const { return isFitted; }
    void SetFitted(bool value) { isFitted = value; }

    /// Lays the rectangle over the camera's view; done each frame.
    void Fit();

    /// From a point of the screen to one in this rectangle and back.
    Vector2 FromScreen(Vector2 screen) const;
    Vector2 ToScreen(Vector2 local) const;

protected:
    void OnEnabled() override { Fit(); }
    void OnLateUpdate() override { Fit(); }
    void OnDraw(DrawList& list) override;
    bool HidesWhileDisabled() const override { return true; }

private:
    bool overrideSorting = true;
    Weak<Camera> camera;
    Vector2 reference{720, 1280};
    bool isFitted = true;
};

/// The point in a node's plane that is seen at this point of the screen. Without a camera, world units are taken as pixels.
Vector2 ScreenToLocal(const Node& node, Vector2 screen, Ptr<Camera> camera);
/// The place in a node's plane over which a thing of the world, seen by another camera, is seen.
Vector2 WorldToLocal(const Node& node, Vector3 world, Ptr<Camera> worldCamera, Ptr<Camera> nodeCamera);

}
