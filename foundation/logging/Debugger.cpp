/*
 * Filters the framework's log lines by level, writes them with a thread prefix and hands the
 * serious ones to the listeners of OnSendAllowedLog. Writing and handing on are separate
 * decisions: the level governs the first, MayHandOn the second. A line that the level keeps off
 * the console can therefore still reach the listeners.
 */
#include "foundation/logging/Debugger.h"

#include "engine/core/Program.h"
#include "foundation/logging/SkiverlogLight.h"

namespace Q7NPlatform::Diagnostics
{

static const Engine::AtStart marksMainThread(Engine::StartStage::BeforeSplash, Debugger::OnRuntimeMethodLoad);

void Debugger::Write(LogLevel level, std::string_view message) noexcept
{
    try
    {
        LogChannel::Write(level, channel.Prefix().append(message));
    }
    catch (...)
    {}
}

void Debugger::HandOn(LogLevel level, std::string_view message) noexcept
{
    try
    {
        if (channel.MayHandOn()) OnSendAllowedLog(level, message);
    }
    catch (...)
    {}
}

void Debugger::Tell(LogLevel level, std::string_view message) noexcept
{
    Log(level, message);
    HandOn(level, message);
}

void Debugger::LogAssert(std::string_view message)
{
    // Goes past Write, so an assert carries no thread prefix.
    if (channel.Lets(LogLevel::Assert)) LogChannel::Write(LogLevel::Assert, message);
    HandOn(LogLevel::Assert, message);
}

void Debugger::SendCritical(const std::vector<std::string>& values) noexcept
{
    try
    {
        const std::string text = fmt::format("{}", fmt::join(values, ", "));
        Log(LogLevel::Critical, text);
        SkiverlogLight::SendCriticalLog(values);
        // Handed on as Error because the crash-reporting listener drops the level Critical.
        HandOn(LogLevel::Error, fmt::format("{}\n{}", text, Engine::CallStack(1)));
    }
    catch (...)
    {}
}

void Debugger::Assert(bool condition, std::string_view message)
{
    if (condition) return;
    std::string text(message);
    // With the message "no board" the line starts "[WARNING]_no_board"; the call stack is added
    // afterwards and keeps its spaces.
    std::ranges::replace(text, ' ', '_');
    LogAssert(fmt::format("[WARNING]_{}\n{}", text, Engine::CallStack(1)));
}

void Debugger::Assert(std::string_view message, std::source_location where)
{
    const std::string file = std::filesystem::path(where.file_name()).stem().string();
    Assert(false, fmt::format("{}.{}(L:{}) {}", file, Engine::PlainName(where), where.line(), message));
}

std::optional<int> Debugger::RegisterLogCallback(decltype(Engine::Log::Heard)::Listener handler)
{
    if (handler) return Engine::Log::Heard.Add(std::move(handler));
    Engine::Log::Error("Vorteq.Diagnostics.Debugger.Application::RegisterLogCallback - invalid handle");
    return {};
}

bool Debugger::LogWithCategory(std::string_view category, LogLevel level, std::string_view message)
{
    // Log checks the level again, but it answers nothing, so the check is needed here for the
    // result.
    if (!channel.Lets(level) || !channel.IsAllowedCategory(category)) return false;
    Log(level, message);
    return true;
}

}
