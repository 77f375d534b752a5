/*
 * Opens the SDL window with its OpenGL context, hands on the system's events and drives the game's
 * loop. Open sets up video, window, context and device in that order, and Close takes them down in
 * reverse. Run takes events, makes steps of a fixed length and draws; a count of frames makes it
 * ignore the clock. The state is shared by the whole program: the window and context, and two
 * flags, isShown and isCovered, that together decide whether the scenes are paused.
 */
#include "engine/drawing/Window.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/device/HangDetector.h"
#include "engine/device/Memory.h"
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Device.h"
#include "engine/drawing/Quality.h"
#include "engine/scene/Scene.h"
#include "engine/store/Folders.h"

#include <SDL.h>

namespace Engine
{

namespace
{

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
// The game is meant to run only while shown and not covered. SetShown and SetCovered each change
// one flag and look at the other before they pause or resume.
bool isShown = true, isCovered = false, hasDisplay = true;

constexpr Vector2 leastWindow{270, 360};

bool Fail(std::string_view what)
{
    // SDL's error is read before Close, whose own calls to SDL could replace it. Close must
    // therefore cope with whatever part of Open was done.
    Log::Error(fmt::format("{}: {}", what, SDL_GetError()));
    Window::Close();
    return false;
}

void Measure()
{
    int width = 0, height = 0;
    // Pixels, which on a dense display are more than the window's own units. A size of zero is
    // passed over.
    SDL_GL_GetDrawableSize(window, &width, &height);
    const Vector2 size{float(width), float(height)};
    if (width > 0 && height > 0 && size != Screen::Size()) Screen::SetSize(size); // which forgets the notch
}

void SetIcon(const Sprite& sprite)
{
    const Picture picture = Atlas::ReadPicture(sprite);
    std::vector<Color32> fromTop;
    // A Picture begins with its lowest row, SDL with the top one.
    for (int y = picture.height; y-- > 0;)
        for (int x = 0; x < picture.width; ++x) fromTop.push_back(picture.At(x, y));
    // The surface only borrows the memory of fromTop, which must outlive it.
    SDL_Surface* const icon =
        SDL_CreateRGBSurfaceWithFormatFrom(fromTop.data(), picture.width, picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32);
    if (icon) SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

/// A phone tells it in two ways, and a pause is one all the same.
void SetShown(bool value)
{
    // A repeated event changes nothing. While the game is covered only the flag is kept, and
    // SetCovered looks at it later.
    if (std::exchange(isShown, value) != value && !isCovered) Scenes::Pause(!value);
}

void Take(const SDL_Event& event)
{
    switch (event.type)
    {
    case SDL_QUIT: Window::AskToClose(); break;
    case SDL_APP_LOWMEMORY: Memory::RunsLow(); break;
    case SDL_APP_WILLENTERBACKGROUND: SetShown(false); break;
    case SDL_APP_DIDENTERFOREGROUND:
        Device::Invalidate();
        SetShown(true);
        break;
    case SDL_WINDOWEVENT:
        Device::Invalidate();
        switch (event.window.event)
        {
        case SDL_WINDOWEVENT_SIZE_CHANGED: Measure(); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: Scenes::Focus(true); break;
        case SDL_WINDOWEVENT_FOCUS_LOST: Scenes::Focus(false); break;
        case SDL_WINDOWEVENT_MINIMIZED: SetShown(false); break;
        case SDL_WINDOWEVENT_RESTORED: SetShown(true); break;
        default: break;
        }
        break;
    default: break;
    }
    // Comes after the handling above, so a listener already finds the new screen size.
    if (Window::OnEvent) Guard([&] { Window::OnEvent(event); });
}

void TakeEvents()
{
    SDL_Event event;
    while (SDL_PollEvent(&event)) Take(event);
}

}

Vector2 Window::Fitted(Vector2 wanted, Vector2 room)
{
    constexpr float share = 0.9f; // the rest is for its title bar, and for panels that the system does not tell of
    // One factor for both sides keeps the proportions, and 1 as its limit never enlarges. For 720
    // x 1280 in a room of 1920 x 1080 it is 972 / 1280, which gives 547 x 972.
    const Vector2 size = wanted * std::min({1.f, room.x * share / wanted.x, room.y * share / wanted.y});
    // The least size wins, even over a room that is smaller.
    return {std::max(std::round(size.x), leastWindow.x), std::max(std::round(size.y), leastWindow.y)};
}

bool Window::Open(const Options& options)
{
    // SDL reads both hints when video starts, so they must be set before. With "1" it leaves
    // SIGINT and SIGTERM alone instead of turning them into SDL_QUIT.
    if (options.isOffscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, options.isOffscreen ? "1" : "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return Fail("there is no display");
    // where there is no display, SDL would play on unseen
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    hasDisplay = driver != "offscreen" && driver != "dummy";
    // An unseen driver is accepted only when asked for, by the option or by the environment.
    if (!hasDisplay && !options.isOffscreen && !std::getenv("SDL_VIDEODRIVER"))
    {
        // SDL itself has not failed here, so Fail is given a reason to print.
        SDL_SetError("nothing answers at DISPLAY or WAYLAND_DISPLAY");
        return Fail("there is no display");
    }
    // Loaded once more than it is let go of: drivers leave things behind when they are unloaded.
    static const bool isThere = SDL_GL_LoadLibrary(nullptr) == 0;
    if (!isThere) return Fail("there is no OpenGL");
    // These have to be set before the window is created, which picks its pixel format by them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    Vector2 size(float(options.width), float(options.height));
    if (SDL_Rect room; hasDisplay && SDL_GetDisplayUsableBounds(0, &room) == 0) size = Fitted(size, {float(room.w), float(room.h)});
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x), int(size.y), flags);
    if (!window) return Fail("there is no window");
    // An earlier window may have been closed while it was minimized.
    isShown = true;
    if (hasDisplay)
    {
        SDL_SetWindowMinimumSize(window, int(leastWindow.x), int(leastWindow.y));
        if (const Ref<Sprite> icon = Sprite::Named(options.icon)) SetIcon(*icon);
    }
    context = SDL_GL_CreateContext(window);
    if (!context) return Fail("there is no OpenGL");
    // Swaps wait for the display, which paces Run; offscreen nothing waits.
    SDL_GL_SetSwapInterval(options.isOffscreen ? 0 : 1);
    // The system may have given another size than the one asked for.
    Measure();
    if (!Device::Start())
    {
        Close();
        return false;
    }
    return true;
}

void Window::ShowFailure(const std::string& title, const std::string& message)
{
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), message.c_str(), window);
}

void Window::SetCovered(bool value)
{
    // The counterpart of SetShown: uncovering a hidden window leaves the game paused until it is
    // shown.
    if (std::exchange(isCovered, value) != value && isShown) Scenes::Pause(value);
}

void Window::KeepAwake()
{
    if (window) SDL_DisableScreenSaver();
}

void Window::CopyText(const std::string& text)
{
    if (HasDisplay() && SDL_SetClipboardText(text.c_str()) != 0) Log::Warning(fmt::format("the text cannot be copied: {}", SDL_GetError()));
}

void Window::AskToClose()
{
    // Quits unless HoldsClose is set and answers true.
    if (!HoldsClose || !Guard(HoldsClose)) return Program::Quit();
    if (window && !isShown) SDL_RestoreWindow(window); // a minimized game stands still, and nobody would see what it asks
}

bool Window::IsOpen() { return window != nullptr; }
bool Window::HasDisplay() { return window && hasDisplay; }

void Window::Resize(Vector2 size)
{
    if (!window) return Screen::SetSize(size);
    // The display that the window is on now, which need not be the first.
    if (SDL_Rect room; hasDisplay && SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) == 0)
        size = Fitted(size, {float(room.w), float(room.h)});
    SDL_SetWindowSize(window, int(size.x), int(size.y));
    SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
    // Done at once, so the caller finds the new size; the event that follows then has nothing left
    // to change.
    Measure();
}

void Window::Close()
{
    // The device goes first, while its context is still there. The null pointers below let Close
    // be called again.
    Device::Stop();
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    context = nullptr;
    window = nullptr;
}

void Window::Run(long frames)
{
    // With the default of 0 this is skipped and the loop by the clock follows.
    for (long frame = 0; frame < frames && !Program::IsQuitting(); ++frame)
    {
        TakeEvents();
        Program::Step();
        Draw();
    }
    if (frames > 0) return;

    constexpr double step = Program::StepLength, most = 0.1; // what a slow machine falls behind is let go
    double owed = 0, picturesOwed = 0;
    // Set after a picture whose swap should have waited for the display. Only then is the next
    // time rounded to one step, so that 0.0158 s counts as 1/60 s and small errors do not add up
    // to a step too many or too few.
    bool hasWaitedForDisplay = false;
    double last = Monotonic::MachineSeconds();
    while (!Program::IsQuitting())
    {
        if (!isShown)
        {
            // Sleeps until an event comes, for a quarter of a second at most. With null the event
            // stays in the queue for TakeEvents. Setting last anew keeps the hidden time from
            // being owed as steps.
            SDL_WaitEventTimeout(nullptr, 250);
            HangDetector::StillHere();
            last = Monotonic::MachineSeconds();
        }
        TakeEvents();
        const double now = Monotonic::MachineSeconds();
        double passed = now - last;
        last = now;
        // a display of 60 Hz that trembles: one step a picture
        if (std::exchange(hasWaitedForDisplay, false) && std::abs(passed - step) < 0.002) passed = step;
        owed = std::min(owed + passed, most);
        // Rounded down to whole milliseconds, but at least one, so that the loop does not spin.
        if (owed < step) SDL_Delay(std::max(Uint32((step - owed) * 1000), 1u));
        else
        {
            for (; owed >= step && !Program::IsQuitting(); owed -= step)
            {
                Program::Step();
                // At 30 pictures a second each step adds 0.5 and every second one is drawn; at 45
                // it is three of four.
                picturesOwed += Quality::TargetFrameRate / 60.0;
            }
            if (picturesOwed < 1) continue;
            // Only the fraction is kept: three steps made up at once owe three pictures at 60, but
            // one is drawn.
            picturesOwed = std::fmod(picturesOwed, 1);
            if (isShown) Draw();
            hasWaitedForDisplay = isShown && Device::IsRunning() && Device::LastFrame().isDrawn;
        }
    }
    // Where it is hidden or covered the scenes have been paused already.
    if (isShown && !isCovered) Scenes::Pause(true);
}

void Window::Draw()
{
    Program::Draw();
    // Without a new frame there is no swap, and the last picture stays on the screen.
    if (!window || !Device::LastFrame().isDrawn) return;
    SDL_GL_SwapWindow(window);
    if (!hasDisplay) Device::Finish(); // nothing else would hold frames back
}

Picture Window::Read()
{
    const Vector2 size = Screen::Size();
    // The hidden window takes the size that the screen was told, so the picture has it too.
    if (!window && !Open({.width = int(size.x), .height = int(size.y), .isOffscreen = true}))
        throw std::runtime_error("there is nothing to draw on");
    return Device::ReadFrame();
}

void Window::Save(const std::filesystem::path& file) { WriteFile(file, Read().ToPng()); }

}
