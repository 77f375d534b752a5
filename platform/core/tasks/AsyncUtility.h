#pragma once

#include "engine/core/Task.h"

#include <functional>
#include <string>

namespace Vorteq
{

/// Hears how far an operation has got, from 0 to 1. It may be empty.
class Progress
{
public:
    Progress() = default;
    template <std::invocable<float> Sink> Progress(Sink sink) : sink(std::move(sink)) {}

    void Report(float value) const
    {
        if (sink) sink(value);
    }

    /// For one of several equal steps, which reports from 0 to 1 itself.
    Progress OfStep(int index, int count) const
    {
        return [whole = *this, perActionProgress = 1 / float(count), index](float done)
        { whole.Report(perActionProgress * (float(index) + done)); };
    }

private:
    std::function<void(float)> sink;
};

struct AsyncUtility
{
    static constexpr float LongTaskTime = 0.1f; // seconds

    /// Runs the numbered actions one after the other, and lets a frame pass whenever they have taken longer than longTaskTime.
    /// One that fails is logged and costs the others nothing: the shop opens although the ads did not start.
    static Engine::Task<> RunActions(std::string logName, int count, std::function<Engine::Task<>(int)> callback,
                                     float longTaskTime = LongTaskTime);
};

}
