/*
 * Passes a log line first to an optional Action and then to Q7NLogger, both inside one Guard. The
 * Actions are static, so the whole program shares them.
 */
#pragma once

#include "engine/core/Guard.h"
#include "foundation/logging/Q7NLogger.h"

#include <functional>

namespace Vorteq::Promotion
{

using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;

/// Lines that somebody may want to hear before the logger does.
class PromotionLog
{
public:
    using Action = std::function<void(std::string_view message)>;
    static inline Action LogVerboseAction, LogWarningAction, LogErrorAction;

    static void Verbose(std::string_view message) { Write(LogVerboseAction, Q7NLogger::Log, message); }
    static void Warning(std::string_view message) { Write(LogWarningAction, Q7NLogger::LogWarning, message); }
    static void Error(std::string_view message) { Write(LogErrorAction, Q7NLogger::LogWarning, message); }
    static void Assert(bool b, std::string_view message) { Assertion::Check(b, message); }

private:
    // Both calls share the Guard, so an Action that throws keeps the line from the logger.
    static void Write(const Action& first, void (*then)(std::string_view), std::string_view message)
    {
        Engine::Guard([&]
        {
            // Calling an empty std::function would throw, and the Actions start out empty.
            if (first) first(message);
            then(message);
        });
    }
};

}
