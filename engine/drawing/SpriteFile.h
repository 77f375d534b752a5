#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string_view>
#include <vector>

namespace Engine
{

/// What the build writes for each sprite: two WebP pictures, one after the other. The first is half as wide and half as high, so that who
/// needs no more decodes no more. Both have a margin that repeats their edge.
struct SpriteFile
{
    static constexpr int Margin = 4, LargestSide = 2048;

    /// A side with its margins, such that it can be halved three times.
    static constexpr int Padded(int pixels) { return (pixels + 2 * Margin + 7) / 8 * 8; }

    /// Where the second picture begins.
    static size_t EndOfFirst(std::string_view bytes)
    {
        uint32_t length = 0;
        if (bytes.size() >= 8) std::memcpy(&length, bytes.data() + 4, sizeof length);
        return size_t(length) + 8;
    }

    /// Each texel is the mean of four. Their colours are multiplied by alpha.
    static std::vector<uint32_t> Halve(const std::vector<uint32_t>& texels, size_t width)
    {
        constexpr uint32_t two = 0x00FF00FF, half = 0x00020002; // two of the four bytes, with room for their sums
        std::vector<uint32_t> means;
        means.reserve(texels.size() / 4);
        for (size_t row = 0; row + width < texels.size(); row += width * 2)
            for (size_t x = row; x < row + width; x += 2)
            {
                const uint32_t a = texels[x], b = texels[x + 1], c = texels[x + width], d = texels[x + width + 1];
                const uint32_t low = (a & two) + (b & two) + (c & two) + (d & two) + half,
                               high = (a >> 8 & two) + (b >> 8 & two) + (c >> 8 & two) + (d >> 8 & two) + half;
                means.push_back((low >> 2 & two) | (high >> 2 & two) << 8);
            }
        return means;
    }
};

}
