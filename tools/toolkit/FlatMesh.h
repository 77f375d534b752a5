#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/drawing/Painter.h"

namespace Toolkit
{

/// A flat shape of triangles, with texture coordinates and colours that may be transparent.
class FlatMesh final : public Engine::Object
{
public:
    struct Vertex
    {
        Engine::Vector3 position;
        Engine::Vector2 uv;
        Engine::Color color;
    };
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles; // three numbers each, with the clock
    Engine::Rect bounds; // what it is taken to cover

    void RecalculateBounds();
    void Append(const FlatMesh& other);

    /// The same for scenes of solid things; there it is opaque and in its plain colours.
    Engine::Ref<Engine::Mesh> ToSolid() const;
};

/// Shows a flat mesh among images. A sprite repeats itself at every whole texture coordinate.
class FlatMeshRenderer final : public Engine::Renderer
{
    DESCRIBE(FlatMeshRenderer, Engine::Renderer, sprite)

public:
    Engine::Ptr<FlatMesh> GetMesh() const { return mesh; }
    void SetMesh(Engine::Ref<FlatMesh> value);
    void SetSprite(Engine::Ref<Engine::Sprite> value);

    void Draw(Engine::Painter& painter) override;
    Engine::Rect Bounds() const override { return mesh ? mesh->bounds : Engine::Rect(); }

private:
    struct Piece
    {
        Engine::Painter::Corner corners[4]; // the last two are one for a triangle
    };
    void Cut();

    Engine::Ref<Engine::Sprite> sprite;
    Engine::Ref<FlatMesh> mesh;
    std::vector<Piece> pieces; // no larger than the sprite
};

/// Hands it to the renderer of this node: a FlatMeshRenderer, or a MeshRenderer in a scene of solid things. Throws when there is none.
void ShowMesh(const Engine::Node& node, Engine::Ref<FlatMesh> mesh);

}
