#pragma once

#include "engine/drawing/Picture.h"
#include "engine/scene/Component.h"

namespace Engine
{

/// The layers of nodes that a camera sees: "Default, Board", "all", or "all, -Tutorial".
struct LayerMask
{
    unsigned bits = ~0u;

    bool Has(int layer) const { return bits >> layer & 1; }
};
bool FromText(LayerMask& value, std::string_view text);

/// The picture that the program draws, in pixels from the lower left corner; a test's is as large as it likes.
struct Screen
{
    static Vector2 Size() { return size; }
    static Rect SafeArea() { return safeArea.width > 0 ? safeArea : Rect{0, 0, size.x, size.y}; } // free of notches and rounded corners
    static void SetSize(Vector2 value)
    {
        size = value;
        safeArea = {};
    }
    static void SetSafeArea(const Rect& value) { safeArea = value; }

private:
    static inline Vector2 size{720, 1280};
    static inline Rect safeArea;
};

/// Looks from its node at the nodes of its layers. Cameras draw by depth, each over the ones before it: one with a depth above the
/// interface's shows its things in front of it.
class Camera : public Component
{
    DESCRIBE(Camera, Component, view, layers, viewport, depth, background, isMain, fieldOfView)

public:
    /// Unless another one says that it is the main camera, the first is. Null when there is none.
    static Camera* Main();
    static const std::vector<Camera*>& All(); // those in play, by depth

    /// How much of the world it shows at least, in units: all of this fits on every screen.
    void SetView(Vector2 value) { view = value; }
    /// How much it does show; for a camera with a field of view, at this distance.
    Vector2 ViewSize(float distance = 1) const;

    const LayerMask& Layers() const { return layers; }
    void SetLayers(LayerMask value) { layers = value; }
    Rect Viewport() const { return viewport; } // its part of the screen, 0 to 1
    void SetViewport(const Rect& value) { viewport = value; }
    float Depth() const { return depth; }
    void SetDepth(float value);
    Color Background() const { return background; } // with an alpha of 0 it draws over what is there
    void SetBackground(Color value) { background = value; }
    float FieldOfView() const { return fieldOfView; } // from bottom to top, in degrees; 0 for a flat view
    void SetFieldOfView(float value) { fieldOfView = value; }

    // Screen points are in pixels, viewport points go from 0 to 1, both from the lower left corner; their z is the distance from the
    // camera.
    Vector3 WorldToScreen(Vector3 world) const { return ViewportToScreen(WorldToViewport(world)); }
    Vector3 ScreenToWorld(Vector3 screen) const { return ViewportToWorld(ScreenToViewport(screen)); }
    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 ViewportToScreen(Vector3 point) const;
    Vector3 ScreenToViewport(Vector3 screen) const;

    /// Where the plane z of the world is seen at this screen point.
    Vector3 ScreenToPlane(Vector2 screen, float z = 0) const;

    /// What it sees, apart from the screen; needs a window.
    Picture Shoot(int width, int height);

    /// From the world to the device's cube, column by column.
    std::array<float, 16> Projection() const;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Matrix Place() const; // where it stands; scales above it don't matter

    Vector2 view{720, 1280};
    LayerMask layers;
    Rect viewport{0, 0, 1, 1};
    float depth = 0;
    Color background{0, 0, 0, 0};
    bool isMain = false;
    float fieldOfView = 0;
};

}
