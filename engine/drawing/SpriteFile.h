#pragma once

#include <cstddef>

namespace Engine
{

/// What the build writes for each sprite, compressed with zlib: its texels with a margin that repeats their edge, then the same in halves
/// and quarters. Rows go from the top; colours are RGBA, multiplied by alpha.
struct SpriteFile
{
    static constexpr int Levels = 3, Margin = 4, LargestSide = 2048;

    /// A side with its margins, such that each level has whole texels.
    static constexpr int Padded(int pixels) { return (pixels + 2 * Margin + 3) / 4 * 4; }

    static constexpr size_t Bytes(int width, int height)
    {
        size_t bytes = 0;
        for (int level = 0; level < Levels; ++level) bytes += size_t(Padded(width) >> level) * size_t(Padded(height) >> level) * 4;
        return bytes;
    }
};

}
