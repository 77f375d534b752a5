#pragma once

#include "engine/device/Service.h"

#include <filesystem>

namespace Engine
{

/// The desktop's own, for those who work with files.
class FileBrowser
{
public:
    static void OpenInFileBrowser(const std::filesystem::path& folder) { Service<FileBrowser>::Get().Open(folder); }
    virtual ~FileBrowser() = default;

protected:
    virtual void Open(const std::filesystem::path& folder) = 0;
};

}
