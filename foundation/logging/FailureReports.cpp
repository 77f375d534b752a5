#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"

// Where the failures and slow operations end up that Guard and Task come across: which logger takes them, and in which words,
// depends on the room in which the operation lives.

namespace Q7NPlatform::Diagnostics
{

namespace
{

enum class Room { Game, Framework, Platform };

Room RoomOf(const std::source_location& where)
{
    const std::string_view file = Engine::SourceFile(where);
    for (const std::string_view folder : {"platform/", "foundation/logging/"}) if (file.starts_with(folder)) return Room::Platform;
    for (const std::string_view folder : {"engine/", "foundation/", "ui_framework/", "match3/"}) if (file.starts_with(folder)) return Room::Framework;
    return Room::Game;
}

void ReportFailure(const std::exception_ptr& failure, const std::source_location& where)
{
    switch (RoomOf(where))
    {
    case Room::Game: return Q7NLogger::LogWarning(Engine::Describe(failure, where));
    case Room::Framework: return Debugger::Warning(Engine::Describe(failure, where));
    case Room::Platform: return Q7NLogger::LogError(failure, where);
    }
}

void ReportSlow(float seconds, const std::source_location& where)
{
    const std::string_view name = Engine::PlainName(where);
    const std::string text = fmt::format("[Profiler] {} took {}s (exceeded Q7NConstants.ExecThresholds)", name, seconds);
    switch (RoomOf(where))
    {
    case Room::Game: return Q7NLogger::LogWarning(text);
    case Room::Framework: return Debugger::Warning(text);
    case Room::Platform: return Q7NLogger::LogWarning(fmt::format("[Profiler] {} took {}s (exceeded {}s)", name, seconds, Q7NConstants::ExecThreshold));
    }
}

/// A listener's failure must not replace the one that is being reported, nor get into code that only lets go of an object.
template <auto Report> void Safely(auto what, const std::source_location& where)
{
    try { Report(what, where); }
    catch (...) { Engine::Log::Error(Engine::Describe(std::current_exception(), where)); }
}

const bool isInstalled = []
{
    Engine::Reports::Failed = [](const std::exception_ptr& failure, const std::source_location& where) { Safely<ReportFailure>(failure, where); };
    Engine::Reports::Slow = [](float seconds, const std::source_location& where) { Safely<ReportSlow>(seconds, where); };
    return true;
}();

}

}
