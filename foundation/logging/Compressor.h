#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Q7NPlatform::GZipCompressor
{

/// Text as one gzip stream, and back. Throws when the bytes are none or a file cannot be read or written.
struct Compressor
{
    static std::string CompressFromString(std::string_view text);
    static std::string DecompressFromBytes(std::string_view bytes);
    static void CompressFile(const std::filesystem::path& from, const std::filesystem::path& to);
    static void DecompressFile(const std::filesystem::path& from, const std::filesystem::path& to);
};

}
