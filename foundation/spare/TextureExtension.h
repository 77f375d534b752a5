#pragma once

#include "engine/drawing/Texture.h"

namespace Q7NModule::Utility
{

/// The smallest block that holds all visible pixels. Of a texture without any, its lower left pixel.
Engine::Ref<Engine::Texture> Trim(const Engine::Texture& texture);

}
