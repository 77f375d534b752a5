#pragma once

#include <functional>
#include <string>

namespace Q7NPlatform::Diagnostics
{

/// What the crash-reporting service is asked for.
class ICrashlytics
{
public:
    virtual ~ICrashlytics() = default;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    virtual void Log(const std::string& text) = 0;
    virtual void LogException(const std::exception_ptr& failure) = 0;
};

/// Hands warnings and errors of the loggers on to crash reporting, and failures that nobody caught.
class CrashlyticsInitializer
{
public:
    using Action = std::function<void(ICrashlytics&)>;

    /// Runs an action as soon as the service is ready, or never when it cannot be used. Installed by who starts the service,
    /// before the first scene; any thread calls it.
    [[clang::no_destroy]] static inline std::function<void(Action)> InvokeWithInitSafety;

    /// Runs once, before the first scene.
    static void InitCrashlytics();
};

}
