#pragma once

#include <filesystem>
#include <string_view>

namespace Engine
{

/// A file that is read where it is looked at, for what would be too large to hold.
class MappedFile
{
public:
    explicit MappedFile(const std::filesystem::path& file); // throws std::system_error, naming it
    MappedFile(const MappedFile&) = delete;
    MappedFile& operator=(const MappedFile&) = delete;
    ~MappedFile();

    std::string_view Bytes() const { return bytes; }

    /// Of who reads it from one end to the other: what lies behind him leaves memory, and what comes next is fetched ahead.
    void MoveOn(size_t from, size_t to) const;

private:
    std::string_view bytes;
};

}
