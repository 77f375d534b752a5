#pragma once

#include "engine/drawing/Sprite.h"

namespace Engine
{

class Material;
class Mesh;

/// What renderers draw with. Places are in the renderer's node; its colour, material, clipping and the opacity above it
/// are taken care of.
class Painter
{
public:
    struct Corner
    {
        Vector3 position;
        Vector2 uv;                                      // of the whole surface
        Color color;
    };

    /// A sprite, or a part of it (0 to 1), over a rectangle.
    void Draw(const Sprite& sprite, const Rect& place, const Rect& part = {0, 0, 1, 1}, Color color = {});

    /// Four corners, in turn around it. Glyphs are distance fields, drawn up to where they fall to `edge`: lower values are fatter,
    /// for outlines.
    void Draw(const Surface& from, const Corner (&corners)[4], float edge = 0.5f);

    /// Drawn by itself, with its material; tested for depth among the other meshes.
    void Draw(const Mesh& mesh, const Material& material);

    /// Places from here on are in this space instead, until the renderer is done. Particles and trails draw in the world.
    void SetSpace(const Matrix& value) { space = value; }
    const Matrix& Space() const { return space; }

    /// For a renderer that brings several: the colour is multiplied in.
    void SetColor(Color value);
    void SetMaterial(Ptr<Material> value);

protected:
    ~Painter() = default;
    Matrix space;
};

}
