#include "app/Startup.h"
#include "engine/drawing/Window.h"
#include "engine/sound/AudioSource.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/Define.h"

using namespace Engine;

namespace
{

struct Arguments
{
    long frames = 0;
    std::string picture;
};

/// play                                 the game
/// play --frames 300 --picture a.png    plays without a display for so many frames and keeps the last one
std::optional<Arguments> Read(std::span<char*> words)
{
    Arguments arguments;
    for (size_t i = 1; i < words.size(); i += 2)
    {
        const std::string_view name = words[i], value = i + 1 < words.size() ? words[i + 1] : "";
        if (name == "--frames" && FromText(arguments.frames, value) && arguments.frames > 0) continue;
        if (name == "--picture" && !value.empty())
        {
            arguments.picture = value;
            continue;
        }
        fmt::print(stderr, "usage: play [--frames NUMBER] [--picture FILE.png]\n");
        return std::nullopt;
    }
    if (!arguments.picture.empty()) arguments.frames = std::max(arguments.frames, 1L);
    return arguments;
}

}

int main(int argc, char** argv)
{
    const auto arguments = Read({argv, size_t(argc)});
    if (!arguments) return 2;
    if (Q7NModule::Utility::Define::IS_DEPLOY) // players hear only of what went wrong
    {
        Q7NPlatform::Diagnostics::Q7NLogger::SetCurrentLogLevel(LogLevel::Warning);
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
    }
    if (!Window::Open({.title = "Marzipan Meadow", .isOffscreen = arguments->frames > 0})) return 1;
    if (arguments->frames == 0 && !AudioSource::OpenDevice()) Log::Warning("there is no sound device; the game plays on silently");
    Startup::Begin();

    Window::Run(arguments->frames);
    if (!arguments->picture.empty()) Guard([&] { Window::Save(arguments->picture); });
    Startup::End();
    AudioSource::CloseDevice();
    Window::Close();
    return 0;
}
