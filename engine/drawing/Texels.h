#pragma once

#include "engine/drawing/Sprite.h"

namespace Engine
{

/// A sprite's texels with their margins, in this size: RGBA, multiplied by alpha, rows from the top (SpriteFile). Of a damaged file the
/// small picture is seen enlarged if it is sound; else they are clear. Both are said. They last until the next call.
const std::vector<uint32_t>& ReadTexels(const Sprite& sprite, int width, int height, bool isHalved);

}
