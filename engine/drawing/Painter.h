#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/drawing/Sprite.h"

namespace Engine
{

class Material;
struct MeshPicture;

/// What renderers draw with. Places are in the renderer's node; its colour, material, clipping and the opacity above it
/// are taken care of. What it gathers is handed to the device in few pieces.
class Painter
{
public:
    struct Corner
    {
        Vector3 position;
        Vector2 uv; // of the whole surface
        Color color;
    };

    /// A sprite, or a part of it (0 to 1), over a rectangle.
    void Draw(const Sprite& sprite, const Rect& place, const Rect& part = {0, 0, 1, 1}, Color tint = {});
    void Draw(const Rect& place, Color tint = {}); // plain

    /// Before a sprite's own surface is asked for: it is to be sharp at this scale of its size.
    void Prepare(const Sprite& sprite, float scale) const;

    /// Four corners, in turn around it. Glyphs are distance fields, drawn up to where they fall to `edge`: lower values are fatter,
    /// for outlines.
    void Draw(const Surface& from, const Corner (&corners)[4], float edge = 0.5f);

    /// What a mesh scene shows, over its area; the device draws it first.
    void Draw(MeshPicture& picture);

    /// Places from here on are in this space instead, until the renderer is done. Particles and trails draw in the world.
    void SetSpace(const Matrix& value) { space = value; }
    const Matrix& Space() const { return space; }

    /// The renderer's own, unless it says otherwise.
    void SetColor(Color value);
    void SetMaterial(Ptr<Material> value);

    // ---- for the device

    struct Vertex
    {
        Vector3 position;
        Vector2 uv;
        Color32 color;
        uint8_t page, kind, masks, edge; // masks: inside these channels, and outside those four bits up
        uint8_t clip, additive, grey, flash;
    };
    /// Quads that are drawn in one call.
    struct Batch
    {
        size_t first, count;
        const Texture* texture;
        const Material* material; // only if it has a shader
        int realm = -1; // whose masks it needs, if any
        Rect spritePart{0, 0, 1, 1}; // for a shader: where its sprite lies on the surface
    };

    /// Begins anew for a camera that sees this part of the world, with so many dots of the screen for each of its units.
    void Clear(const Rect& seen, float dotsPerUnit);
    void Paint(const DrawList& list);
    /// The shapes of a realm's masks, each in its own channel of red, green and blue.
    void PaintMasks(const DrawList& list, uint16_t of);

    const std::vector<Vertex>& Vertices() const { return vertices; } // four for each quad
    const std::vector<Batch>& Batches() const { return batches; }
    const std::vector<MeshPicture*>& Pictures() const { return pictures; }

private:
    void Begin(Renderer& renderer);
    Vertex* AddQuad(const Surface& from, float edge, const Rect& spritePart = {0, 0, 1, 1});

    Matrix space;
    Rect seen;
    float dotsPerUnit = 1;
    Color color;
    Vertex look{}; // what all corners have in common
    float opacity = 1;
    uint8_t inside = 0, outside = 0;
    const DrawList* painted = nullptr;
    uint16_t realm = 0;
    bool isMask = false;
    const Material* shader = nullptr;

    std::vector<Vertex> vertices;
    std::vector<Batch> batches;
    std::vector<MeshPicture*> pictures;
};

}
