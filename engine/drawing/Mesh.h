#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"

namespace Engine
{

/// Triangles in space, lit from above on the left. They are tested for depth among each other and lie, as a whole, where their
/// renderer sorts them.
class Mesh final : public Object
{
public:
    struct Vertex
    {
        Vector3 position, normal;
        Vector2 uv;
        Color32 color{255, 255, 255, 255};
    };

    Mesh(std::vector<Vertex> vertices, std::vector<uint32_t> triangles) : vertices(std::move(vertices)), triangles(std::move(triangles)) {}
    const std::vector<Vertex>& Vertices() const { return vertices; }
    const std::vector<uint32_t>& Triangles() const { return triangles; } // three numbers each

private:
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
};

class MeshRenderer : public Renderer
{
    DESCRIBE(MeshRenderer, Renderer)

public:
    Ptr<Mesh> GetMesh() const { return mesh; }
    void SetMesh(Ref<Mesh> value) { mesh = std::move(value); }
    void SetTexture(Ref<Texture> value) { texture = std::move(value); }
    void Draw(Painter& painter) override;

private:
    Ref<Mesh> mesh;
    Ref<Texture> texture;
};

}
