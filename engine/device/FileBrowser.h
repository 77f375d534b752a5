#pragma once

#include "engine/device/Service.h"

#include <filesystem>

namespace Engine
{

/// The desktop's own, for those who work with files.
class FileBrowser
{
public:
    /// Opens a folder, or that of a file with the file marked in it.
    static void OpenInFileBrowser(const std::filesystem::path& path) { Service<FileBrowser>::Get().Open(path); }
    virtual ~FileBrowser() = default;

protected:
    virtual void Open(const std::filesystem::path& path) = 0;
};

}
