/*
 * Fills a log that holds four lines, passes over at most two errors when it makes room, and shows
 * which lines went. The log is shared by the whole program, so its old lines are cleared and its
 * limits set before the first line is written.
 */
#include "tools/makers/ConsoleLogger.h"

#include <gtest/gtest.h>

#include "platform/core/Profile.h"

using namespace Engine;
using namespace Q7NModule::FennixConsoleLogExtension;

namespace
{

std::string Lines()
{
    std::string lines;
    for (const LogInfo& info : ConsoleLogger::QueryLogInfos([](const LogInfo&) { return true; })) lines += info.Title + " ";
    return lines;
}

TEST(ConsoleLogger, TheOldestLineGoesFirstButErrorsStayLonger)
{
    Vorteq::Profile::SetUserLv(Vorteq::Profile::ENABLE_CHEAT | Vorteq::Profile::LOG_LOCAL);
    ConsoleLogger::Activate();
    ConsoleLogger::ClearAll();
    ConsoleLogger::SetMaxCount(4);
    ConsoleLogger::SetMaxErrorCount(2);
    for (const auto& [level, text] : {std::pair(LogLevel::Error, "e1"), std::pair(LogLevel::Error, "e2"), std::pair(LogLevel::Log, "a"),
                                      std::pair(LogLevel::Warning, "b"), std::pair(LogLevel::Log, "c")})
        Log::Say(level, text);
    // Five lines came for four places: e1 and e2 are older but passed over, so "a" went.
    EXPECT_EQ(Lines(), "c b e2 e1 ");
    Log::Say(LogLevel::Error, "e3");
    Log::Say(LogLevel::Error, "e4");
    EXPECT_EQ(Lines(), "e4 e3 e2 e1 ");
    Log::Say(LogLevel::Log, "d");
    // Passing over e1 and e2 uses up the limit of 2, so the next oldest, e3, makes room.
    EXPECT_EQ(Lines(), "d e4 e2 e1 ") << "errors are passed over only so far";
    ConsoleLogger::ClearExceptError();
    EXPECT_EQ(Lines(), "e4 e2 e1 ");
    ConsoleLogger::Stop();
    Log::Say(LogLevel::Log, "unheard");
    EXPECT_EQ(ConsoleLogger::CurrentLogCount(), 3);
}

}
