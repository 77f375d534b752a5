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
    static void Run(StartStage stage) { stages[int(stage)].Run(); }

private:
    static inline OrderedList<void()> stages[5];
};

/// The places in a frame where a room of the engine does its part.
/// Finish is no part of a frame, but what a room does when the program ends.
enum class FrameStage { Input, Updates, Tweens, LateUpdates, Drawing, Finish };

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

    /// Ends everything that still waits.
    static void Finish();

    static void Quit() { quitting = true; }
    static bool IsQuitting() { return quitting; }

private:
    static void Run(FrameStage stage);
    static inline bool quitting = false;
};

}
