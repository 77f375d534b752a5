#pragma once

#include "engine/core/OrderedList.h"

namespace Engine
{

/// When a piece of start-up code runs. Within a stage, by its place.
enum class StartStage { Earliest, BeforeSplash, CodeLoaded, BeforeFirstScene, AfterFirstScene };

/// Code that a room installs into the start-up, beside the code that it belongs to:
///     static const AtStart install(StartStage::CodeLoaded, [] { … });
class AtStart : OrderedList<void()>::Entry
{
public:
    AtStart(StartStage stage, void (*action)(), int place = 0, std::source_location where = std::source_location::current())
        : Entry(stages[int(stage)], place, action, where)
    {}
    /// A stage runs once.
    static void Run(StartStage stage)
    {
        if (!std::exchange(hasRun[int(stage)], true)) stages[int(stage)].Run();
    }

private:
    static inline OrderedList<void()> stages[5];
    static inline bool hasRun[5] = {};
};

/// The places in a frame where a room of the engine does its part.
/// End closes what a step, a drawing or a pause has changed. Finish is no part of a frame, but what a room does when the program ends.
enum class FrameStage { Input, Updates, Tweens, LateUpdates, Drawing, End, Finish };

/// One frame: input, posted actions, waits, components' updates, tweens and animators, late updates; drawing is asked for apart.
class Program
{
public:
    static constexpr float StepLength = 1 / 60.f;

    static void At(FrameStage stage, std::function<void()> part);

    /// Plays one step of game time; a test calls it thousands of times a second.
    static void Step(float seconds = StepLength);
    static void Steps(int count)
    {
        while (count-- > 0) Step();
    }
    static void Draw();

    /// For what happens between frames, such as a pause: it gets an End of its own. Within a frame the frame's will do.
    static void EndTransaction();

    /// Ends everything that still waits.
    static void Finish();

    static void Quit() { quitting = true; }
    static bool IsQuitting() { return quitting; }

private:
    static void Run(FrameStage stage);
    static inline bool quitting = false, isInFrame = false;
};

}
