#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshFile.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"

namespace Engine
{

/// A solid object's surface, around the object's centre of mass. The device keeps it, and draws all that are alike in one call.
class Mesh final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".mesh"};
    static Ref<Mesh> Read(std::string bytes, const std::string& path);
    /// What the build made of assets/objects/NAME.object; empty when there is none.
    static Ref<Mesh> Named(std::string_view name);

    explicit Mesh(MeshFile file);
    ~Mesh() override;

    const MeshFile& File() const { return file; }
    const std::vector<std::vector<Vector3>>& Pieces() const { return file.pieces; } // convex, for a Solid
    Vector3 Size() const { return size; }
    float Radius() const { return radius; } // of the ball around it

private:
    friend class MeshPainter;
    MeshFile file;
    Vector3 size;
    float radius = 0;
    mutable unsigned vertexBuffer = 0, indexBuffer = 0, vertexArray = 0; // of the device, once it was drawn
};

/// Shows a mesh at its node, in the mesh scenes that see the node's layer.
class MeshRenderer : public Component
{
    DESCRIBE(MeshRenderer, Component, tint, isSettled)

public:
    Ptr<Mesh> GetMesh() const { return mesh; }
    void SetMesh(Ref<Mesh> value) { mesh = std::move(value); }
    void SetOutline(Color color, float width = 4) // in the scene's units
    {
        outline = color;
        outlineWidth = width;
    }
    void HideOutline() { outlineWidth = 0; }
    /// Whether it lies among the others: then it has a shadow on the floor, and is darker the more lies on it.
    void SetSettled(bool value) { isSettled = value; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class MeshScene;
    Ref<Mesh> mesh;
    Color tint, outline;
    float outlineWidth = 0;
    bool isSettled = true;
};

/// What a scene shows, as the device reads it.
struct MeshPicture
{
    struct Thing
    {
        Matrix place; // in the scene
        float radius, outlineWidth, covered; // 0 to 1: how much lies on it
        Color32 tint, outline;
        Vector3 size; // the mesh's own
    };
    struct Kind
    {
        const Mesh* mesh;
        size_t first, plain, outlined; // of the things, in this order
    };
    std::vector<Thing> things, shadows;
    std::vector<Kind> kinds;
    Rect area;
    float eyeDistance = 0, floor = 0;
    int width = 0, height = 0; // in pixels
    float part = 1; // of them, along each side, that is in use: a heap that tumbles is drawn coarser, and with fewer triangles

    struct Mark
    {
        uint64_t print;
        Rect place; // in pixels
    };
    Ref<Texture> texture;
    unsigned surface = 0; // the device's number for it
    uint64_t view = 0; // these tell how it is seen, and what is on it
    std::vector<Mark> marks, marksBefore;
    std::vector<Rect> changed; // in pixels: to be drawn
};

/// Shows the meshes of its layers as they are seen through its node's rectangle, and lies among the other renderers like an image. The
/// eye stands before its middle: in its own plane things have their size, and z leads away from the viewer. The picture is drawn anew only
/// where something in it has moved.
class MeshScene : public Renderer
{
    DESCRIBE(MeshScene, Renderer, layers, eyeDistance, floor)

public:
    void SetEyeDistance(float value) { eyeDistance = value; }
    void SetFloor(float z) { floor = z; } // where shadows fall

    /// From the eye through this point of the screen, in the world.
    struct Ray
    {
        Vector3 from, direction;
    };
    Ray RayAt(Vector2 screen) const;
    /// Where a point of the world is seen in the scene's own plane.
    Vector3 SeenAt(Vector3 world) const;
    /// The place at this depth that is seen at a point of that plane.
    Vector3 PlaceSeenAt(Vector3 seen, float z) const;

    void Draw(Painter& painter) override;

private:
    LayerMask layers;
    float eyeDistance = 2400, floor = 300;
    MeshPicture picture;
    std::vector<MeshPicture::Thing> before; // a frame ago
};

}
