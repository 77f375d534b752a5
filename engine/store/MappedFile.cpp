/*
 * Maps a file read-only and advises the system which stretches of it to hold in memory: the
 * constructor fetches the first two, and MoveOn drops the one that was left and fetches the one
 * entered and its successor.
 */
#include "engine/store/MappedFile.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

namespace Engine
{

static constexpr size_t stretch = 1 << 20; // whole memory pages on every system

MappedFile::MappedFile(const std::filesystem::path& file)
{
    const size_t size = std::filesystem::file_size(file);
    const int opened = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    void* const place = opened < 0 ? MAP_FAILED : mmap(nullptr, size, PROT_READ, MAP_PRIVATE, opened, 0);
    const int problem = errno;
    // The mapping stays without the descriptor. errno was saved before, since close may change it.
    if (opened >= 0) close(opened);
    if (place == MAP_FAILED) throw std::system_error(problem, std::generic_category(), file.string());
    bytes = {static_cast<const char*>(place), size};
    MoveOn(stretch, 0);
}

MappedFile::~MappedFile() { munmap(const_cast<char*>(bytes.data()), bytes.size()); }

void MappedFile::MoveOn(size_t from, size_t to) const
{
    // Within one stretch nothing is to be done. Going from byte 1048000 to 1050000 drops stretch 0
    // and fetches 1 and 2.
    if (from / stretch == to / stretch) return;
    const auto advise = [this](size_t number, int advice)
    {
        const size_t start = number * stretch;
        if (start < bytes.size()) madvise(const_cast<char*>(bytes.data()) + start, std::min(stretch, bytes.size() - start), advice);
    };
    advise(from / stretch, MADV_DONTNEED);
    advise(to / stretch, MADV_WILLNEED);
    advise(to / stretch + 1, MADV_WILLNEED);
}

}
