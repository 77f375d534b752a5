#pragma once

#include "engine/core/Program.h"
#include "engine/input/Input.h"

/// A player's finger, and the back key of his phone. Each touch lasts for a frame at least, and a frame passes after it; tests whose
/// frames take more than the program's hand in how they step.
struct Finger
{
    using Step = void (*)(int frames);

    static void Tap(Engine::Vector2 at, Step step = Engine::Program::Steps) { Drag(at, at, 0, step); }
    static void Drag(Engine::Vector2 from, Engine::Vector2 to, int frames = 10, Step step = Engine::Program::Steps)
    {
        Engine::Input::Press(from);
        step(1);
        for (int i = 1; i <= frames; ++i)
        {
            Engine::Input::Move(from + (to - from) * (float(i) / float(frames)));
            step(1);
        }
        Engine::Input::Release(to);
        step(1);
    }
    static void PressBack(Step step = Engine::Program::Steps)
    {
        Engine::Input::PressKey(Engine::Key::Escape);
        step(1);
        Engine::Input::ReleaseKey(Engine::Key::Escape);
        step(1);
    }
};
