#include "engine/device/FileBrowser.h"
#include "engine/drawing/Window.h"
#include "sandbox/Journal.h"
#include "sandbox/Sandbox.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Sandbox
{

namespace
{

/// The folder's name is one argument: no shell reads it.
class DesktopFileBrowser final : public Engine::FileBrowser
{
    void Open(const std::filesystem::path& folder) override
    {
        Journal::Add("file-browser", folder.string());
        if (!Engine::Window::HasDisplay()) return;
        std::error_code failure;
        std::filesystem::create_directories(folder, failure);
        std::string words[]{"setsid", "--fork", "xdg-open", folder.string()}; // which outlives the game
        char* arguments[]{words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr};
        pid_t child = -1;
        if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments, environ) == 0) waitpid(child, nullptr, 0);
    }
};

const Part fileBrowser([] { Engine::Service<Engine::FileBrowser>::Install(std::make_shared<DesktopFileBrowser>()); });

}

}
