/*
 * Cuts a texture down to the rectangle around the pixels whose alpha is not zero: one pass finds
 * the bounds, a second copies the pixels row by row.
 */
#include "foundation/spare/TextureExtension.h"

namespace Q7NModule::Utility
{

using namespace Engine;

Ref<Texture> Trim(const Texture& texture)
{
    // The bounds start inside out, so that the first visible pixel sets all four; right stays -1
    // if there is none.
    int left = texture.Width(), bottom = texture.Height(), right = -1, top = -1;
    for (int y = 0; y < texture.Height(); ++y)
        for (int x = 0; x < texture.Width(); ++x)
        {
            if (texture.Pixel(x, y).a == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            bottom = std::min(bottom, y);
            top = y;
        }
    if (right < 0) left = bottom = right = top = 0;

    Picture block{right - left + 1, top - bottom + 1, {}};
    for (int y = bottom; y <= top; ++y)
        for (int x = left; x <= right; ++x) block.pixels.push_back(texture.Pixel(x, y));
    return Texture::Create(block);
}

}
