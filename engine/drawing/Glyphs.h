#pragma once

#include "engine/drawing/Sprite.h"

namespace Engine
{

/// Room for the characters of all fonts in a few pages that all texts share.
class GlyphPages
{
public:
    struct Place
    {
        Surface surface;
        Rect part; // of the page, 0 to 1
    };

    /// Puts in a distance field: one byte a texel, 128 on the outline, more inside, rows from the top down. Empty when all pages are full.
    static std::optional<Place> Add(int width, int height, const uint8_t* texels, int stride);

    static constexpr int PageSize = 1024, MostPages = 16;

    // for the device
    static int Count();
    static void ForEachChange(const std::function<void(int page, int fromRow, int rows, const uint8_t* texels)>& visit);
    static void ChangeAll();
};

}
