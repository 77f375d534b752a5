#pragma once

#include "engine/device/Service.h"

namespace Engine
{

/// What the phone's graphics can do beyond what the game's own drawing needs.
class GraphicsChip
{
public:
    static GraphicsChip& Get() { return Service<GraphicsChip>::Get(); }
    virtual ~GraphicsChip() = default;

    /// Textures that are compressed in square blocks of so many pixels a side.
    virtual bool SupportsAstc(int blockSize) = 0;
};

}
