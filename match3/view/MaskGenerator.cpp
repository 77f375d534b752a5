/*
 * Paints a board's visible tiles into an array of texels, then optionally rounds the corners that
 * stand free, and turns the result into an alpha texture. Tiles are numbered row by row, so with a
 * board width of 4, index 5 is column 1, row 1. The list must hold one entry for each cell of the
 * board, because neither the painting nor the lookup of neighbours checks its length.
 */
#include "match3/view/MaskGenerator.h"

#include "foundation/logging/Debugger.h"

namespace Gildrake::View
{

using namespace Engine;

Ref<Texture> MaskGenerator::CreateMaskTexture(int border, int tileWidth, int tileHeight, int boardWidth, int boardHeight,
                                              const std::vector<bool>& visibles, bool rounded)
{
    const int texWidth = boardWidth * tileWidth + 2 * border, texHeight = boardHeight * tileHeight + 2 * border;
    std::vector<Color32> colors(size_t(texWidth) * size_t(texHeight), TRANSPARENT);
    for (int i = 0; i < int(visibles.size()); ++i)
    {
        if (!visibles[size_t(i)]) continue;
        // The border is left out here because the texture is already larger by it on both sides.
        // With tiles 10 wide and a border of 2, a board of two tiles is 24 texels wide: the first
        // fills 0 to 13, the second 10 to 23, and they overlap.
        const int left = i % boardWidth * tileWidth, bottom = i / boardWidth * tileHeight;
        for (int row = bottom; row < bottom + tileHeight + 2 * border; ++row)
            std::fill_n(colors.begin() + row * texWidth + left, tileWidth + 2 * border, MASKED);
    }

    // Rounding waits until every tile is painted; in the same pass, a later tile's overlap could
    // fill a cleared corner again.
    for (int i = 0; rounded && i < int(visibles.size()); ++i)
    {
        if (!visibles[size_t(i)]) continue;
        const int x = i % boardWidth, y = i / boardWidth;
        // A corner is cut only if the tiles beside it, both across and up or down, are invisible.
        // With one of them visible the edge runs on straight, and a cut would leave a notch. The
        // diagonal tile isn't asked.
        for (const auto& [deltaX, deltaY] : {std::pair(-1, -1), {1, -1}, {1, 1}, {-1, 1}})
            if (!GetVisible(visibles, x + deltaX, y, boardWidth, boardHeight) &&
                !GetVisible(visibles, x, y + deltaY, boardWidth, boardHeight))
                MakeRoundEdgeOnTile(colors, x, y, deltaX, deltaY, tileWidth, tileHeight, texWidth);
    }

    Ref<Texture> texture = Texture::Create(texWidth, texHeight, TextureFormat::Alpha);
    texture->SetName("Generated Mask");
    texture->SetPixels(colors);
    return texture;
}

bool MaskGenerator::GetVisible(const std::vector<bool>& visibles, int x, int y, int width, int height)
{
    // Places off the board count as invisible, so the board's outer corners are rounded too. The
    // range check must come first: x = -1 in row 1 of a board 4 wide would otherwise read index 3,
    // the end of row 0.
    return x >= 0 && y >= 0 && x < width && y < height && visibles[size_t(x + y * width)];
}

/// Clears what lies outside a quarter circle in one corner of a tile.
void MaskGenerator::MakeRoundEdgeOnTile(std::vector<Color32>& colors, int tilePosX, int tilePosY, int deltaX, int deltaY, int tileWidth,
                                        int tileHeight, int texWidth)
{
    if (deltaX == 0 || deltaY == 0)
    {
        Q7NPlatform::Diagnostics::Debugger::Assert(false, "MaskGenerator.MakeRoundEdgeOnTile :: deltaX, deltaY cannot zero!!");
        return;
    }
    const int cornerX = int((float(tilePosX) + 0.5f + float(deltaX) * 0.5f) * float(tileWidth));
    const int cornerY = int((float(tilePosY) + 0.5f + float(deltaY) * 0.5f) * float(tileHeight));
    const int across = std::abs(int(0.1f * float(tileWidth) * float(deltaX))), up = std::abs(int(0.1f * float(tileHeight) * float(deltaY)));
    const float radius = 0.05f * float(tileWidth + tileHeight);
    for (int k = 0; k < up; ++k)
        for (int j = 0; j < across; ++j)
        {
            // The walk goes inward from the corner. A right or upper edge lies one past the tile's
            // last texel, hence the 1 taken off there. For tiles of 100 by 100 the radius is 10:
            // at j = k = 2 the squared distance is 128, above 100, and the texel is cleared; at j
            // = k = 3 it is 98 and stays.
            const int row = cornerY - (deltaY > 0) - k * deltaY, column = cornerX - (deltaX > 0) - j * deltaX;
            const double fromCenter = std::pow(across - j, 2) + std::pow(up - k, 2);
            if (fromCenter > double(radius * radius)) colors[size_t(row * texWidth + column)] = TRANSPARENT;
        }
}

}
