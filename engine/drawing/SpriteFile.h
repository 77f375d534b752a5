#pragma once

#include <cstddef>

namespace Engine
{

/// What the build writes for each sprite, compressed with zlib: its texels with a margin that repeats their edge. They come in several
/// levels, each half as wide as the next, so that who needs the small ones reads no further. Rows go from the top; colours are RGBA,
/// multiplied by alpha.
struct SpriteFile
{
    static constexpr int Levels = 4, Margin = 4, LargestSide = 2048;

    /// A side with its margins, such that each level has whole texels.
    static constexpr int Padded(int pixels) { return (pixels + 2 * Margin + 7) / 8 * 8; }

    /// How many texels there are up to the end of a level, 0 being the largest and last. Sides are padded ones.
    static constexpr size_t Texels(int width, int height, int level = 0)
    {
        size_t texels = 0;
        for (int one = level; one < Levels; ++one) texels += size_t(width >> one) * size_t(height >> one);
        return texels;
    }
};

}
