/*
 * Installs the service that shows a path in the desktop's file manager through outside programs. A
 * regular file is marked in its folder; any other path is created as a folder if need be and
 * opened.
 */
#include "engine/core/Encoding.h"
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

/// Asks the desktop's file manager for "$1". Where none can mark a file, "$2" opens.
constexpr const char* ShowFile = "dbus-send --session --print-reply --dest=org.freedesktop.FileManager1 /org/freedesktop/FileManager1 "
                                 "org.freedesktop.FileManager1.ShowItems array:string:\"$1\" string: || exec xdg-open \"$2\"";

std::string AddressOf(const std::filesystem::path& file)
{
    std::string address = "file://";
    for (const std::filesystem::path& step : file.relative_path()) address += "/" + Engine::EscapeUrl(step.string());
    return address;
}

/// Names are arguments of their own, which no shell reads as its words.
class DesktopFileBrowser final : public Engine::FileBrowser
{
    void Open(const std::filesystem::path& path) override
    {
        // Noted before the display is checked, so a call without one leaves its trace too.
        Journal::Add("file-browser", path.string());
        if (!Engine::Window::HasDisplay()) return;
        std::error_code failure;
        // The second "sh" fills $0, which makes the address $1 and the folder $2.
        if (std::filesystem::is_regular_file(path, failure))
            return Run({"sh", "-c", ShowFile, "sh", AddressOf(std::filesystem::absolute(path)), path.parent_path().string()});
        std::filesystem::create_directories(path, failure);
        Run({"xdg-open", path.string()});
    }

    /// It outlives the game.
    static void Run(std::vector<std::string> words)
    {
        std::string setsid = "setsid", fork = "--fork";
        std::vector<char*> arguments{setsid.data(), fork.data()};
        for (std::string& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        pid_t child = -1;
        // With --fork, setsid returns without waiting for the program it starts, so this wait is
        // short and leaves no zombie behind.
        if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0) waitpid(child, nullptr, 0);
    }
};

const Part fileBrowser([] { Engine::Service<Engine::FileBrowser>::Install(std::make_shared<DesktopFileBrowser>()); });

}

}
