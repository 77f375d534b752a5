#pragma once

#include "engine/core/Guard.h"

#include <functional>

namespace Q7NPlatform::Core
{

/// Runs one action at once and the other when its scope is left, however that happens. Either may be empty.
class DisposeGuard
{
public:
    DisposeGuard(const std::function<void()>& start, std::function<void()> end) : end(std::move(end))
    {
        if (start) start();
    }
    DisposeGuard(const DisposeGuard&) = delete;
    DisposeGuard& operator=(const DisposeGuard&) = delete;
    ~DisposeGuard() { Dispose(); }

    /// Each call runs the action again.
    void Dispose() const
    {
        if (end) Engine::Guard(end);
    }

private:
    std::function<void()> end;
};

}
