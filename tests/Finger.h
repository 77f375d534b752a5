#pragma once

#include "engine/core/Program.h"
#include "engine/input/Input.h"

#include <random>

/// A player's finger, the back key of his phone, and the mouse and the keys of a maker. Each touch lasts for a frame at least, and a frame
/// passes after it; tests whose frames take more than the program's hand in how they step.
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
    static void PressBack(Step step = Engine::Program::Steps) { PressKeys({Engine::Key::Escape}, step); }

    static constexpr int LeftButton = -1, RightButton = -2;
    static void Click(Engine::Vector2 at, int button = LeftButton, Step step = Engine::Program::Steps)
    {
        Engine::Input::Press(at, button);
        step(1);
        Engine::Input::Release(at, button);
        step(2);
    }
    /// One after the other, and then all are let go.
    static void PressKeys(const std::vector<Engine::Key>& keys, Step step = Engine::Program::Steps) { const HeldKeys held(keys, step); }

    /// For what is done meanwhile.
    class HeldKeys
    {
    public:
        explicit HeldKeys(std::vector<Engine::Key> keys, Step step = Engine::Program::Steps) : keys(std::move(keys)), step(step)
        {
            for (const Engine::Key key : this->keys)
            {
                Engine::Input::PressKey(key);
                step(1);
            }
        }
        ~HeldKeys()
        {
            for (const Engine::Key key : keys) Engine::Input::ReleaseKey(key);
            step(1);
        }
        HeldKeys(const HeldKeys&) = delete;

    private:
        const std::vector<Engine::Key> keys;
        const Step step;
    };
};

/// Two fingers that touch, drag and let go without sense. Now and then the system takes their touches away, and at the end.
class RestlessFingers
{
public:
    RestlessFingers() = default;
    ~RestlessFingers() { Engine::Input::CancelTouches(); }
    RestlessFingers(const RestlessFingers&) = delete;

    /// What they do in a frame, at places that the test names.
    template <class Place> void Stir(std::mt19937& random, Place anywhere)
    {
        const int finger = int(random() % 2);
        switch (random() % 8)
        {
        case 0:
            if (isDown[finger]) Engine::Input::Release(anywhere(), finger);
            else Engine::Input::Press(anywhere(), finger);
            isDown[finger] = !isDown[finger];
            break;
        case 1:
            if (isDown[finger]) Engine::Input::Move(anywhere(), finger);
            break;
        case 2:
            if (random() % 10) break;
            Engine::Input::CancelTouches();
            isDown[0] = isDown[1] = false;
            break;
        default: break;
        }
    }

private:
    bool isDown[2] = {};
};
