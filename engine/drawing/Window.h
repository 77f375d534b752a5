#pragma once

#include "engine/drawing/Picture.h"

#include <filesystem>
#include <functional>

union SDL_Event;

namespace Engine
{

/// The program's window. Everything else runs without it too: whole levels are played where nothing is drawn.
class Window
{
public:
    struct Options
    {
        std::string title;
        std::string icon; // a sprite
        int width = 720, height = 1280; // less, in the same proportions, on a display without room for it
        bool isOffscreen = false; // draws without a display
    };

    /// False, and said why, when there is nothing to draw on.
    static bool Open(const Options& options);
    static bool IsOpen();
    static bool HasDisplay(); // it is open, and somebody can see it
    static void Close();
    /// Gives it another size, or as much of it as there is room for. Without a window the screen is as large as it is told.
    static void Resize(Vector2 size);
    /// Another app lies above the game, which stays paused until that has gone, whatever becomes of the window meanwhile.
    static void SetCovered(bool value);
    static void KeepAwake(); // the screen neither dims nor sleeps
    static inline bool PausesMinimized = true; // a run that nobody watches goes on
    static void CopyText(const std::string& text); // for the player to paste into another program; nowhere without a display
    static void ShowFailure(const std::string& title, const std::string& message); // in a box of the system's; needs no window

    /// Plays until the program quits, or for a number of drawn frames; then each frame is one step long, whatever the machine.
    /// A game that quits is paused first, as a phone does it.
    static void Run(long frames = 0);

    /// The size that it opens with where there is so much room.
    static Vector2 Fitted(Vector2 wanted, Vector2 room);

    /// Draws one frame now, without playing on; a screen that rests is left as it is.
    static void Draw();

    /// What is on the screen. A game that plays without a window gets one that nobody sees.
    static Picture Read();
    static void Save(const std::filesystem::path& file); // as a PNG

    /// The player closes it, which ends the program. Whoever would lose something then answers true, asks first, and quits himself.
    static void AskToClose();
    static inline std::function<bool()> HoldsClose;

    /// Gets each event of the system as it comes, before the step that it belongs to.
    static inline std::function<void(const SDL_Event&)> OnEvent;
};

}
