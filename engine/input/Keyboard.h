#pragma once

namespace Engine
{

enum class Key;

/// For those who write, and for those who want keys that nobody else is waiting for.
struct Keyboard
{
    static bool Repeats(Key key); // it has been held so long that the system presses it again in this frame
    static bool IsTyping(); // a field has it
    static bool IsAnyHeld(); // any key, or a touch
};

}
