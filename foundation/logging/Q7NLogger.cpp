/*
 * Puts the channel's prefix before each message, writes the line when the level lets it, and hands
 * warnings and errors to the listeners even when it does not. The two decisions are separate: Lets
 * governs the writing, MayHandOn the handing on. The calls that take a failure swallow what is
 * thrown inside them, so they can be used in a catch block.
 */
#include "foundation/logging/Q7NLogger.h"

#include "engine/core/Program.h"
#include "foundation/logging/Q7NTime.h"
#include "foundation/logging/SkiverlogLight.h"

namespace Q7NPlatform::Diagnostics
{

static const Engine::AtStart marksLoggersThread(Engine::StartStage::BeforeSplash, Q7NLogger::OnRuntimeMethodLoad);

void Q7NLogger::SetEnableLocalLog(bool value)
{
    Engine::Log::Enabled = value;
    channel.SetEnableLocalLog(value);
}

void Q7NLogger::Write(LogLevel level, std::string_view message) { LogChannel::Write(level, channel.Prefix().append(message)); }

void Q7NLogger::HandOn(LogLevel level, std::string_view line, const std::exception_ptr& failure)
{
    if (!channel.MayHandOn()) return;
    // A line goes to one event or the other, not to both, so whoever wants all errors has to
    // listen to the two of them.
    if (failure) OnSendAllowedLogWithException(level, line, failure);
    else OnSendAllowedLog(level, line);
}

void Q7NLogger::LogWarning(std::string_view message)
{
    const std::string line = fmt::format("{}[WARNING]_{}\n", channel.Prefix(), message);
    if (channel.Lets(LogLevel::Warning)) LogChannel::Write(LogLevel::Warning, line);
    HandOn(LogLevel::Warning, line);
}

void Q7NLogger::LogError(std::string_view message)
{
    // The call stack is taken before the level is asked, because the listeners get it even when
    // nothing is written.
    const std::string line = fmt::format("{}[ERROR]_{}\n{}", channel.Prefix(), message, Engine::CallStack(1));
    if (channel.Lets(LogLevel::Error)) LogChannel::Write(LogLevel::Error, line);
    HandOn(LogLevel::Error, line);
}

void Q7NLogger::LogError(const std::exception_ptr& failure, std::source_location where)
{
    try
    {
        std::string line = channel.Prefix();
        if (channel.Lets(LogLevel::Error))
        {
            // The description is only made when it is written. With the level off the listeners
            // get the bare prefix as the line and the failure itself beside it.
            line += Engine::Describe(failure, where);
            LogChannel::Write(LogLevel::Error, line);
        }
        HandOn(LogLevel::Error, line, failure);
    }
    catch (...)
    {} // whoever listens must not turn one failure into another
}

void Q7NLogger::SendCritical(const std::exception_ptr& failure, const std::vector<std::string>& values)
{
    try
    {
        // Comes before the level is asked, which decides only about the written line below. The
        // server gets the values one by one, the listeners get them joined.
        SkiverlogLight::SendCriticalLog(values);
        const std::string line = fmt::format("{}[CRITICAL]_{}\n{}", channel.Prefix(), fmt::join(values, ", "), Engine::CallStack(1));
        if (channel.Lets(LogLevel::Error)) LogChannel::Write(LogLevel::Error, line);
        HandOn(LogLevel::Error, line, failure);
    }
    catch (...)
    {}
}

void Q7NLogger::LogProfiling(float startTime, std::string_view caller)
{
    try
    {
        const float elapsed = Q7NTime::UnscaledTime() - startTime;
        // A time equal to the threshold still passes in silence: with a threshold of 10, 10
        // seconds say nothing and 10.5 warn.
        if (elapsed <= Q7NConstants::ExecThreshold) return;
        LogWarning(fmt::format("[Profiler]{} took {}s exceeded ({}s)", caller, elapsed, Q7NConstants::ExecThreshold));
    }
    catch (...)
    {
        LogWarning(fmt::format("LogProfiling Exception{}", Engine::Describe(std::current_exception())));
    }
}

void Assertion::Report(std::string_view message)
{
    Engine::Guard([&] { Q7NLogger::LogError(message); });
}

bool Q7NLogger::LogWithCategory(std::string_view category, LogLevel level, std::string_view message)
{
    if (!channel.Lets(level) || !channel.IsAllowedCategory(category)) return false;
    if (channel.Lets(LogLevel::Warning)) Write(LogLevel::Warning, message);
    return true;
}

}
