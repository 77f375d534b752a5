#pragma once

#include "engine/drawing/Sprite.h"

struct z_stream_s;

namespace Engine
{

/// Reads a sprite's texels one stretch after the other, as a SpriteFile has them. Those that a damaged or missing file lacks are clear,
/// and that is said.
class TexelReader
{
public:
    explicit TexelReader(const Sprite& sprite);
    TexelReader(const TexelReader&) = delete;
    TexelReader& operator=(const TexelReader&) = delete;
    ~TexelReader();

    void Read(std::span<uint32_t> texels);

private:
    void Fail(std::string_view how);

    const Sprite& sprite;
    std::optional<std::string> bytes;
    std::unique_ptr<z_stream_s> stream; // none once there is nothing more to be read
};

}
