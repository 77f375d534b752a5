#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"

// Where the failures and slow operations end up that Guard and Task come across: which logger takes them, and in which words,
// depends on the room in which the operation lives.

namespace Q7NPlatform::Diagnostics
{

namespace
{

enum class Room { Game, Framework, Platform, Logging, LogSender };

Room RoomOf(const std::source_location& where)
{
    const auto isIn = [file = Engine::SourceFile(where)](std::string_view folder) { return file.starts_with(folder); };
    if (isIn("platform/analytics/commonlog/")) return Room::Framework; // a lost log is no failure of the platform
    constexpr std::string_view likeTheGame[]{"platform/lives/",
                                             "platform/daily_reward/",
                                             "platform/band/",
                                             "platform/team_events/",
                                             "platform/remote_config/",
                                             "platform/ads/ContinueVideoGuide",
                                             "platform/ads/VideoShowFailHandleGuide",
                                             "foundation/utility/SerializableDictionary",
                                             "foundation/utility/FlexibleQueue",
                                             "foundation/utility/SimpleJsonConverter"};
    if (std::ranges::any_of(likeTheGame, isIn)) return Room::Game;
    if (isIn("foundation/logging/")) return Room::Logging;
    if (isIn("platform/analytics/senders/Skiverlog") || isIn("platform/analytics/senders/AnalyticsStrannic")) return Room::LogSender;
    if (isIn("platform/")) return Room::Platform;
    if (isIn("engine/") || isIn("foundation/") || isIn("ui_framework/") || isIn("match3/")) return Room::Framework;
    return Room::Game;
}

void ReportFailure(const std::exception_ptr& failure, const std::source_location& where)
{
    switch (RoomOf(where))
    {
    case Room::Game:
    case Room::Logging: return Q7NLogger::LogWarning(Engine::Describe(failure, where));
    case Room::Framework: return Debugger::Warning(Engine::Describe(failure, where));
    case Room::Platform:
    case Room::LogSender: return Q7NLogger::LogError(failure, where);
    }
}

void ReportSlow(float seconds, const std::source_location& where)
{
    const Room room = RoomOf(where);
    const bool isNumber = room == Room::Platform || room == Room::Logging;
    const std::string threshold = isNumber ? fmt::format("{}s", Q7NConstants::ExecThreshold) : "Q7NConstants.ExecThresholds";
    const std::string text = fmt::format("[Profiler] {} took {}s (exceeded {})", Engine::PlainName(where), seconds, threshold);
    if (room == Room::Framework) Debugger::Warning(text);
    else Q7NLogger::LogWarning(text);
}

/// A listener's failure must not replace the one that is being reported, nor get into code that only lets go of an object.
template <auto Report, class What> void Safely(What what, const std::source_location& where)
{
    try
    {
        Report(what, where);
    }
    catch (...)
    {
        Engine::Log::Error(Engine::Describe(std::current_exception(), where));
    }
}

const bool isInstalled = []
{
    Engine::Reports::Failed = Safely<ReportFailure, const std::exception_ptr&>;
    Engine::Reports::Slow = Safely<ReportSlow, float>;
    return true;
}();

}

}
