#pragma once

#include "engine/core/DateTime.h"

#include <functional>

namespace Q7NPlatform::AnalyticsBase
{

/// Calls back once in each period, counted from a local midnight, and remembers between runs when that was.
struct PeriodicTimer
{
    /// Periods that differ only in seconds count as the first of them.
    static void Add(Engine::TimeSpan period, std::function<void()> callback);
    static std::string PeriodToKey(Engine::TimeSpan period);

    static void Start();
    /// When a callback fails, all of its period are called again the next time.
    static void Check();
};

}
