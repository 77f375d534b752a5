/*
 * Unpacks a sprite's file with zlib, each Read going on where the one before stopped. The packed
 * bytes stay in the object because the stream points into them. An empty stream stands for a file
 * that is missing or damaged; Read then only clears.
 */
#include "engine/drawing/TexelReader.h"

#include "engine/drawing/Atlas.h"

#include <zlib.h>

namespace Engine
{

TexelReader::TexelReader(const Sprite& sprite) : sprite(sprite), bytes(Resources::ReadBytes(Atlas::PathOf(sprite)))
{
    if (!bytes)
    {
        Fail("missing");
        return;
    }
    stream = std::make_unique<z_stream>();
    stream->next_in = reinterpret_cast<Bytef*>(bytes->data());
    stream->avail_in = uInt(bytes->size());
    if (inflateInit(stream.get()) != Z_OK) throw std::bad_alloc();
}

TexelReader::~TexelReader()
{
    if (stream) inflateEnd(stream.get());
}

void TexelReader::Read(std::span<uint32_t> texels)
{
    // Whatever inflate leaves unfilled stays clear.
    std::ranges::fill(texels, 0);
    if (!stream) return;
    stream->next_out = reinterpret_cast<Bytef*>(texels.data());
    stream->avail_out = uInt(texels.size_bytes());
    const int result = inflate(stream.get(), Z_SYNC_FLUSH);
    // Input that ends early can still give Z_OK, so the span must be full as well.
    if ((result == Z_OK || result == Z_STREAM_END) && stream->avail_out == 0) return;
    // Dropped at once, so that the destructor does not end it twice and later calls do not warn
    // again.
    inflateEnd(stream.get());
    stream.reset();
    Fail("damaged");
}

void TexelReader::Fail(std::string_view how) { Log::Warning(fmt::format("{}: {} is {}", sprite.Name(), Atlas::PathOf(sprite), how)); }

}
