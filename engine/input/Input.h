#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Event.h"
#include "engine/core/Vector.h"

#include <vector>

union SDL_Event;

namespace Engine
{

NAMED_ENUM(Key, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit0, Digit1, Digit2, Digit3, Digit4,
           Digit5, Digit6, Digit7, Digit8, Digit9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Escape, Enter, Space, Tab, Backspace,
           Delete, Insert, Home, End, PageUp, PageDown, Left, Right, Up, Down, LeftShift, RightShift, LeftControl, RightControl, LeftAlt,
           RightAlt,
           LeftCommand, // with a window on it, on other keyboards
           Minus, Equals, LeftBracket, RightBracket, Backslash, Semicolon, Quote, Backquote, Comma, Period, Slash)

/// A finger on the glass, or the mouse with one of its buttons.
struct Touch
{
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };

    int id; // the mouse's buttons are -1 (left), -2 (right) and -3 (middle)
    Vector2 position; // on the screen, from the lower left corner
    Vector2 start;
    Phase phase;
};

/// What the player's hands do, as it is in the running frame. The system's events come in here, and so do a test's.
class Input
{
public:
    static bool IsDown(Key key);
    /// Where a desktop has none, the one in its place belongs to the system: Control does the same.
    static Key CommandKey();
    static bool WentDown(Key key); // in this frame
    static bool WentUp(Key key);
    static bool IsAnyDown(); // any key or touch went down in this frame
    static double LastPress() { return lastPress; } // when a key or touch last went down or up, in Frame.RealTime
    static const std::vector<Touch>& Touches(); // those that ended in this frame included
    static Vector2 Pointer(); // where the last finger or the mouse is
    static float Wheel();

    /// Text that was typed in this frame, with a '\b' for each Backspace, and what the keyboard's composing shows so far.
    static const std::string& Typed();
    static const std::string& Composing();
    static void BeginTyping(const Rect& screen); // a phone shows its keyboard
    static void EndTyping();

    static void SetMultiTouchEnabled(bool value); // off, a finger counts only when no other is down; a quick second one waits for its turn

    static inline Event<> AnyDown; // before anything else hears of it

    /// For the system's own dialogs, which cover the screen. Running touches are cancelled. From then on the controls and the captor,
    /// who is called once a frame, see touches and keys, and the rest of the frame sees none. Null ends it.
    static void Capture(void (*captor)());

    // ---- from the system, or a test. They count from the next frame on, in their order
    static void Press(Vector2 screen, int id = -1);
    static void Move(Vector2 screen, int id = -1);
    static void Release(Vector2 screen, int id = -1);
    static void CancelTouches(); // the window lost them
    static void PressKey(Key key);
    static void ReleaseKey(Key key);
    static void TurnWheel(float steps);
    static void Type(std::string text);
    static void Handle(const SDL_Event& event);

    static void Step(); // the part of a frame

private:
    static inline double lastPress = -1;
};

}
