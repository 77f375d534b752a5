#include "foundation/logging/Compressor.h"

#include "engine/store/Folders.h"

#include <iconv.h>
#include <zlib.h>

namespace Q7NPlatform::GZipCompressor
{

namespace
{

constexpr int gzip = MAX_WBITS + 16;

/// Runs a stream to its end, a block of output at a time.
template <class Step> std::string Run(z_stream& stream, std::string_view bytes, Step step)
{
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    std::string result;
    std::array<char, 32768> block;
    int state = Z_OK;
    while (state == Z_OK)
    {
        stream.next_out = reinterpret_cast<Bytef*>(block.data());
        stream.avail_out = uInt(block.size());
        state = step(&stream);
        result.append(block.data(), block.size() - stream.avail_out);
    }
    return state == Z_STREAM_END ? result : throw std::runtime_error("the bytes are no gzip stream");
}

/// Text in UTF-8, whatever encoding the mark at its start names.
std::string Decoded(std::string text)
{
    struct Mark
    {
        std::string_view bytes;
        const char* encoding;
    };
    static constexpr Mark marks[] = {
        {"\xEF\xBB\xBF", nullptr}, {{"\xFF\xFE\0\0", 4}, "UTF-32LE"}, {"\xFF\xFE", "UTF-16LE"}, {"\xFE\xFF", "UTF-16BE"}};
    const auto mark = std::ranges::find_if(marks, [&](const Mark& candidate) { return text.starts_with(candidate.bytes); });
    if (mark == std::end(marks)) return text;
    text.erase(0, mark->bytes.size());
    if (!mark->encoding) return text;
    std::string result(text.size() * 2, '\0'); // a character of two bytes may take three
    char *in = text.data(), *out = result.data();
    size_t inLeft = text.size(), outLeft = result.size();
    const iconv_t converter = iconv_open("UTF-8", mark->encoding);
    const size_t converted = iconv(converter, &in, &inLeft, &out, &outLeft);
    iconv_close(converter);
    if (converted == size_t(-1)) throw std::runtime_error(fmt::format("the text is no {}", mark->encoding));
    result.resize(result.size() - outLeft);
    return result;
}

}

std::string Compressor::CompressFromString(std::string_view text)
{
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzip, 8, Z_DEFAULT_STRATEGY) != Z_OK) throw std::bad_alloc();
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, deflateEnd);
    return Run(stream, text, [](z_stream* running) { return deflate(running, Z_FINISH); });
}

std::string Compressor::DecompressFromBytes(std::string_view bytes)
{
    z_stream stream{};
    if (inflateInit2(&stream, gzip) != Z_OK) throw std::bad_alloc();
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    return Decoded(Run(stream, bytes, [](z_stream* running) { return inflate(running, Z_NO_FLUSH); }));
}

void Compressor::CompressFile(const std::filesystem::path& from, const std::filesystem::path& to)
{
    Engine::WriteFile(to, CompressFromString(Decoded(Engine::ReadFile(from))));
}

void Compressor::DecompressFile(const std::filesystem::path& from, const std::filesystem::path& to)
{
    Engine::WriteFile(to, DecompressFromBytes(Engine::ReadFile(from)));
}

}
