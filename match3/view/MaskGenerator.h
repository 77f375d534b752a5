#pragma once

#include "engine/drawing/Texture.h"

namespace Gildrake::View
{

/// Draws the shape of a board: what can be seen is opaque.
class MaskGenerator
{
public:
    static constexpr Engine::Color32 MASKED{255, 255, 255, 255}, TRANSPARENT{0, 0, 0, 0};

    /// Sizes are in texels; each visible tile is larger by the border on every side. The tiles come by their index.
    static Engine::Ref<Engine::Texture> CreateMaskTexture(int border, int tileWidth, int tileHeight, int boardWidth, int boardHeight,
                                                          const std::vector<bool>& visibles, bool rounded);

private:
    static bool GetVisible(const std::vector<bool>& visibles, int x, int y, int width, int height);
    static void MakeRoundEdgeOnTile(std::vector<Engine::Color32>& colors, int tilePosX, int tilePosY, int deltaX, int deltaY, int tileWidth,
                                    int tileHeight, int texWidth);
};

}
