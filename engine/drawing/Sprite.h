#pragma once

#include "engine/drawing/Texture.h"

namespace Engine
{

/// Where texels come from: nowhere (plain white), a page of the atlas, a page of glyphs, or a texture of its own. Only the last one
/// costs a draw call.
struct Surface
{
    enum Kind : uint8_t { Plain, Atlas, Glyphs, Own };

    Kind kind = Plain;
    uint8_t page = 0;
    const Texture* texture = nullptr;
};

/// Margins, in units: of a sliced sprite, those that keep their size.
struct Border
{
    float left = 0, bottom = 0, right = 0, top = 0;

    constexpr bool operator==(const Border&) const = default;
};
bool FromText(Border& value, std::string_view text); // "left bottom right top", or one number for all

/// A piece of art of its own size. Templates and code find it by its plain name, wherever below assets/art it lies.
/// A folder that begins with a capital is part of the name, so that "MainBG/bg_001" and "PlayBG/bg_001" are two; where there is only
/// one, either form finds it. Holding a sprite costs next to nothing: its texels are read when it is drawn.
class Sprite final : public Object
{
public:
    /// Empty, and said once, when there is none.
    static Ref<Sprite> Named(std::string_view name);
    static bool Exists(std::string_view name);
    static bool HasFolder(std::string_view folder); // right below assets/art

    /// A region of a texture, in its pixels.
    static Ref<Sprite> Create(Ref<Texture> texture, const Rect& pixels, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 1,
                              Border border = {});
    static Ref<Sprite> Create(Ref<Texture> texture);

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    Vector2 Size() const { return size; } // in units
    Vector2 Pivot() const { return pivot; } // 0 to 1
    const Border& Borders() const { return border; }

    void Prepare(float dotsPerUnit) const; // to be seen so large; see Painter
    // Where its texels are. Ask while drawing: art from the atlas may lie elsewhere in the next frame.
    const Surface& From() const;
    const Rect& Part() const; // of the surface, 0 to 1

private:
    friend class Atlas;
    static Ref<Sprite> FromIndex(std::string_view line);

    std::string name;
    Ref<Texture> texture;
    std::string file; // of the build's
    std::string folder; // the first below assets/art
    int width = 0, height = 0; // in pixels
    mutable float sharpUpTo = -1; // dots for each pixel; below 0 it has no place
    mutable Surface surface;
    mutable Rect part;
    Vector2 size, pivot{0.5f, 0.5f};
    Border border;
    float pixelsPerUnit = 1;
};

}
