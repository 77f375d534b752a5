#include "engine/drawing/Window.h"

#include "engine/core/Program.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Device.h"
#include "engine/scene/Scene.h"
#include "engine/store/Folders.h"

#include <SDL.h>

namespace Engine
{

namespace
{

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool isShown = true, hasDisplay = true;

bool Fail(std::string_view what)
{
    Log::Error(fmt::format("{}: {}", what, SDL_GetError()));
    Window::Close();
    return false;
}

void Measure()
{
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    if (width > 0 && height > 0) Screen::SetSize({float(width), float(height)});
}

void Take(const SDL_Event& event)
{
    switch (event.type)
    {
    case SDL_QUIT: Program::Quit(); break;
    case SDL_APP_WILLENTERBACKGROUND:
        isShown = false;
        Scenes::Pause(true);
        break;
    case SDL_APP_DIDENTERFOREGROUND:
        isShown = true;
        Scenes::Pause(false);
        break;
    case SDL_WINDOWEVENT:
        switch (event.window.event)
        {
        case SDL_WINDOWEVENT_SIZE_CHANGED: Measure(); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: Scenes::Focus(true); break;
        case SDL_WINDOWEVENT_FOCUS_LOST: Scenes::Focus(false); break;
        case SDL_WINDOWEVENT_MINIMIZED:
            isShown = false;
            Scenes::Pause(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
            if (!std::exchange(isShown, true)) Scenes::Pause(false);
            break;
        default: break;
        }
        break;
    default: break;
    }
    if (Window::OnEvent) Guard([&] { Window::OnEvent(event); });
}

void TakeEvents()
{
    SDL_Event event;
    while (SDL_PollEvent(&event)) Take(event);
}

}

bool Window::Open(const Options& options)
{
    if (options.isOffscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, options.isOffscreen ? "1" : "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Fail("there is no display");
    // where there is no display, SDL would play on unseen
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    hasDisplay = driver != "offscreen" && driver != "dummy";
    if (!hasDisplay && !options.isOffscreen && !std::getenv("SDL_VIDEODRIVER"))
    {
        SDL_SetError("nothing answers at DISPLAY or WAYLAND_DISPLAY");
        return Fail("there is no display");
    }
    // Loaded once more than it is let go of: drivers leave things behind when they are unloaded.
    static const bool isThere = SDL_GL_LoadLibrary(nullptr) == 0;
    if (!isThere) return Fail("there is no OpenGL");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width, options.height, flags);
    if (!window) return Fail("there is no window");
    context = SDL_GL_CreateContext(window);
    if (!context) return Fail("there is no OpenGL");
    SDL_GL_SetSwapInterval(options.isOffscreen ? 0 : 1);
    Measure();
    if (!Device::Start())
    {
        Close();
        return false;
    }
    if (!options.isOffscreen) Device::LoadAhead().Start();
    return true;
}

bool Window::IsOpen() { return window != nullptr; }

void Window::Close()
{
    Device::Stop();
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    context = nullptr;
    window = nullptr;
}

void Window::Run(long frames)
{
    for (long frame = 0; frame < frames && !Program::IsQuitting(); ++frame)
    {
        TakeEvents();
        Program::Step();
        Draw();
    }
    if (frames > 0) return;

    using Clock = std::chrono::steady_clock;
    constexpr double step = Program::StepLength, most = 0.1; // what a slow machine falls behind is let go
    double owed = 0;
    auto last = Clock::now();
    while (!Program::IsQuitting())
    {
        if (!isShown)
        {
            SDL_WaitEventTimeout(nullptr, 250);
            last = Clock::now();
        }
        TakeEvents();
        const auto now = Clock::now();
        double passed = std::chrono::duration<double>(now - last).count();
        last = now;
        if (std::abs(passed - step) < 0.002) passed = step; // a display of 60 Hz that trembles: one step a picture
        owed = std::min(owed + passed, most);
        if (owed < step) SDL_Delay(1);
        else
        {
            for (; owed >= step && !Program::IsQuitting(); owed -= step) Program::Step();
            if (isShown) Draw();
        }
    }
}

void Window::Draw()
{
    Program::Draw();
    if (!window) return;
    SDL_GL_SwapWindow(window);
    if (!hasDisplay) Device::Finish(); // nothing else would hold frames back
}

Picture Window::Read()
{
    Device::DrawFrame();
    return Device::ReadFrame();
}

void Window::Save(const std::filesystem::path& file) { WriteFile(file, Read().ToPng()); }

}
