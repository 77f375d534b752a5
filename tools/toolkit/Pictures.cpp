/*
 * Makes and changes pictures in memory; a merge is built aside and replaces the target's pixels
 * only at its end.
 */
#include "tools/toolkit/Pictures.h"

namespace Toolkit
{

using namespace Engine;

Ref<Texture> CreateDummyTexture(int width, int height, Color color)
{
    const Ref<Texture> texture = Texture::Create(width, height);
    texture->SetPixels(std::vector(size_t(width) * size_t(height), ToColor32(color)));
    return texture;
}

void MergePictures(Picture& target, const std::vector<Picture>& pictures, int columns, int rows)
{
    if (columns < 1 || rows < 1 || pictures.size() > size_t(columns) * size_t(rows))
        throw std::invalid_argument(fmt::format("{} pictures for {} by {} cells", pictures.size(), columns, rows));
    // Whole division: with 3 columns, a target 100 wide gets cells of 33, and the one column of
    // pixels left over on the right belongs to no cell.
    const int width = target.width / columns, height = target.height / rows;
    std::vector<Color32> merged(target.pixels.size());
    for (int i = 0; i < int(pictures.size()); ++i)
    {
        const Picture& picture = pictures[size_t(i)];
        // Row 0 of the pixels is the lowest, so in a 2 by 2 grid picture 1 goes to the upper right
        // and picture 2 to the lower left.
        const int left = i % columns * width, bottom = (rows - 1 - i / columns) * height;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                merged.at(size_t(bottom + y) * size_t(target.width) + size_t(left + x)) =
                    picture.At(x * picture.width / width, y * picture.height / height);
    }
    target.pixels = std::move(merged);
}

void ConvertToNonTransparent(Picture& picture)
{
    for (Color32& pixel : picture.pixels) pixel.a = 255;
}

}
