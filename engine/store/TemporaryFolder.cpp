/*
 * Makes a folder below the system's temporary one, where mkdtemp replaces the six X in place by
 * something unused, and on destruction removes it with its content, ignoring failures.
 */
#include "engine/store/TemporaryFolder.h"

#include <cerrno>
#include <cstdlib>

namespace Engine
{

static std::filesystem::path MakeFolder(const std::string& name)
{
    std::string path = std::filesystem::temp_directory_path() / (name + "-XXXXXX");
    if (!mkdtemp(path.data())) throw std::system_error(errno, std::generic_category(), path);
    return path;
}

TemporaryFolder::TemporaryFolder(const std::string& name) : Path(MakeFolder(name)) {}

TemporaryFolder::~TemporaryFolder()
{
    std::error_code ignored;
    std::filesystem::remove_all(Path, ignored);
}

}
