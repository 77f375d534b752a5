#pragma once

#include <filesystem>

namespace Engine
{

/// A new folder that nobody else has, and that goes with this object.
class TemporaryFolder
{
public:
    /// The name begins so. Throws std::system_error when there is no room for it.
    explicit TemporaryFolder(const std::string& name);
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder();

    const std::filesystem::path Path;
};

}
