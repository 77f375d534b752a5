#pragma once

#include "engine/drawing/Texture.h"

namespace Toolkit
{

Engine::Ref<Engine::Texture> CreateDummyTexture(int width, int height, Engine::Color color);

/// Fills the target with a grid of equal cells, from left to right and from the top down, and stretches a picture into each. Cells
/// without one become transparent. Throws, and leaves the target alone, when there are more pictures than cells.
void MergePictures(Engine::Picture& target, const std::vector<Engine::Picture>& pictures, int columns, int rows);

void ConvertToNonTransparent(Engine::Picture& picture);

// Colours as numbers: 0xAARRGGBB.
constexpr Engine::Color32 UIntToColor(uint32_t color)
{
    return {uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color), uint8_t(color >> 24)};
}
constexpr uint32_t ColorToUInt(Engine::Color32 color)
{
    return uint32_t(color.a) << 24 | uint32_t(color.r) << 16 | uint32_t(color.g) << 8 | color.b;
}

}
