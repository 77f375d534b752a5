#pragma once

namespace Engine
{

/// For those who want keys that nobody else is waiting for.
struct Keyboard
{
    static bool IsTyping(); // a field has it
    static bool IsAnyHeld(); // any key, or a touch
};

}
