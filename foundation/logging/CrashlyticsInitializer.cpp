/*
 * Subscribes to the events of both loggers before the first scene and passes what they raise to
 * the crash service through InvokeWithInitSafety. Warnings become log lines there; errors and
 * asserts become non-fatal reports as well. The terminate handler takes the same way for a plain
 * runtime_error, then calls the handler it replaced.
 */
#include "foundation/logging/CrashlyticsInitializer.h"

#include "engine/core/Program.h"
#include "foundation/logging/AppFacts.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/ProfileHooks.h"

namespace Q7NPlatform::Diagnostics
{

namespace
{

const Engine::AtStart starts(Engine::StartStage::BeforeFirstScene, CrashlyticsInitializer::InitCrashlytics);
std::terminate_handler endsProgram = nullptr;

/// What fails here is told to the console alone: the loggers would bring it back.
template <class Step> void Quietly(Step step)
{
    try
    {
        step();
    }
    catch (...)
    {
        Engine::Log::Warning(Engine::Describe(std::current_exception()));
    }
}

/// False when the service did not take it.
bool ReportCrashlyticsNonFatal(const std::exception_ptr& failure) noexcept
{
    try
    {
        // The action may run after this function has returned, so it holds the exception pointer
        // by value. True therefore means that handing the action over did not throw, not that the
        // report has been sent.
        CrashlyticsInitializer::InvokeWithInitSafety([failure](ICrashlytics& service) { service.LogException(failure); });
        return true;
    }
    catch (...)
    {
        return false;
    }
}

void Forward(LogLevel level, std::string_view message, const std::exception_ptr& failure)
{
    if (level != LogLevel::Warning && level != LogLevel::Error && level != LogLevel::Assert) return;
    Quietly([&]
    {
        // The view may be gone when the action runs, so the text is copied.
        const std::string text(message);
        CrashlyticsInitializer::InvokeWithInitSafety([text](ICrashlytics& service) { service.Log(text); });
        if (level == LogLevel::Warning) return;
        ReportCrashlyticsNonFatal(failure ? failure : std::make_exception_ptr(std::runtime_error(text)));
    });
}

/// Only plain failures: the service itself reports what has a type of its own.
void OnUnresolvedException()
{
    const std::exception_ptr failure = std::current_exception();
    try
    {
        if (failure) std::rethrow_exception(failure);
    }
    catch (const std::runtime_error& known)
    {
        // The types must be equal: std::runtime_error itself passes, while a derived type such as
        // std::system_error does not.
        const bool isPlain = typeid(known) == typeid(std::runtime_error);
        if (isPlain && !ReportCrashlyticsNonFatal(failure))
            Engine::Log::Info("CrashlyticsInitializer.OnUnresolvedExceptionHandler:: Failed to resolve exception");
    }
    catch (...)
    {}
    endsProgram();
}

}

void CrashlyticsInitializer::InitCrashlytics()
{
    // Without a way to reach the service nothing is subscribed, and the program keeps its previous
    // terminate handler.
    if (!InvokeWithInitSafety) return;
    const auto forward = [](LogLevel level, std::string_view message) { Forward(level, message, nullptr); };
    Q7NLogger::OnSendAllowedLog.Add(forward);
    Q7NLogger::OnSendAllowedLogWithException.Add(Forward);
    Debugger::OnSendAllowedLog.Add(forward);
    endsProgram = std::set_terminate(OnUnresolvedException);
    Quietly([]
    {
        InvokeWithInitSafety([](ICrashlytics& service)
        {
            service.SetUserId(ProfileHooks::Vid());
            service.SetCustomKey("it", AppFacts::InstallTime());
            service.SetCustomKey("iv", AppFacts::InstallVersion());
        });
    });
}

}
