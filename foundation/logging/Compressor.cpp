/*
 * Packs text as gzip and unpacks it again, in memory or from file to file, with zlib. Both
 * directions prepare a stream and hand it to Run, which collects the output until the stream ends.
 * Failures are thrown: std::bad_alloc if the stream cannot be set up, std::runtime_error if it
 * does not reach its end.
 */
#include "foundation/logging/Compressor.h"

#include "engine/core/Encoding.h"
#include "engine/store/Folders.h"

#include <zlib.h>

namespace Q7NPlatform::GZipCompressor
{

namespace
{

// Adding 16 to the window bits makes zlib write and expect a gzip header and trailer instead of
// its own.
constexpr int gzip = MAX_WBITS + 16;

/// Runs a stream to its end, a block of output at a time.
template <class Step> std::string Run(z_stream& stream, std::string_view bytes, Step step)
{
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    std::string result;
    std::array<char, 32768> block;
    int state = Z_OK;
    // Z_OK means that there is more to come. Input that is cut short ends in Z_BUF_ERROR instead,
    // which leaves the loop and throws below.
    while (state == Z_OK)
    {
        stream.next_out = reinterpret_cast<Bytef*>(block.data());
        stream.avail_out = uInt(block.size());
        state = step(&stream);
        // avail_out is the part of the block left unused, so 40000 unpacked bytes arrive as 32768
        // and then 7232.
        result.append(block.data(), block.size() - stream.avail_out);
    }
    return state == Z_STREAM_END ? result : throw std::runtime_error("the bytes are no gzip stream");
}

}

std::string Compressor::CompressFromString(std::string_view text)
{
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzip, 8, Z_DEFAULT_STRATEGY) != Z_OK) throw std::bad_alloc();
    // Set up only after the initialisation has succeeded, it releases zlib's memory even when Run
    // throws.
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, deflateEnd);
    return Run(stream, text, [](z_stream* running) { return deflate(running, Z_FINISH); });
}

std::string Compressor::DecompressFromBytes(std::string_view bytes)
{
    z_stream stream{};
    if (inflateInit2(&stream, gzip) != Z_OK) throw std::bad_alloc();
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    return Engine::Utf8Of(Run(stream, bytes, [](z_stream* running) { return inflate(running, Z_NO_FLUSH); }));
}

void Compressor::CompressFile(const std::filesystem::path& from, const std::filesystem::path& to)
{
    Engine::WriteFile(to, CompressFromString(Engine::Utf8Of(Engine::ReadFile(from))));
}

void Compressor::DecompressFile(const std::filesystem::path& from, const std::filesystem::path& to)
{
    Engine::WriteFile(to, DecompressFromBytes(Engine::ReadFile(from)));
}

}
