/*
 * Checks the two loggers and what hangs on them: level filters, listeners, reports of failed and
 * slow operations, the server for critical logs, crash reports, results and gzip. The Logging
 * fixture gives both loggers an initializer and a common listener, and lets Q7NTime read a
 * variable, so that its time moves when a test says so. Console text gathers in said and listener
 * text in heard. Reading them through Said or Heard empties them, so an expectation sees what came
 * since the last read, and the order of the reads matters.
 */
#include "tests/foundation/FoundationTest.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/core/Threads.h"
#include "engine/scene/Scene.h"
#include "foundation/logging/AppFacts.h"
#include "foundation/logging/Compressor.h"
#include "foundation/logging/CrashlyticsInitializer.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "foundation/logging/Q7NResult.h"
#include "foundation/logging/Q7NTime.h"
#include "foundation/logging/SkiverlogLight.h"
#include "tests/engine/net/LoopbackServer.h"
#include "tests/Ground.h"

#include <mutex>

using namespace Engine;
using namespace Q7NPlatform::Diagnostics;

// Board::Ask makes one without a target, so Hit uses an absent object, and the report has to name
// both Hit and its caller.
struct Blocker
{
    Ref<Object> target;
    void Hit(int count);
};

namespace
{

struct Gate final : IDebuggerInitializer
{
    // Static because the loggers own their Gates and the tests keep no pointer to them. One switch
    // reaches both, and the fixture resets it for each test.
    static inline bool isBlocked = false;
    bool IsDebuggerBlocked() override { return isBlocked; }
};

// What Q7NTime reads as its clock. It stands outside the fixture because Board moves it too.
double seconds = 0;

/// Both loggers write everything and hand their lines on; the stopwatch goes by hand.
class Logging : public FoundationTest
{
protected:
    Logging()
    {
        Gate::isBlocked = false;
        for (auto set : {Q7NLogger::SetDebuggerInitializer, Debugger::SetDebuggerInitializer}) set(std::make_unique<Gate>());
        Q7NLogger::OnRuntimeMethodLoad();
        Debugger::OnRuntimeMethodLoad();
        // Has to follow the initializers: giving Q7NLogger a new one puts its level at Silent, as
        // LocalLogsAreOffUntilTheProfileWantsThem shows.
        SetLevel(LogLevel::Verbose);
        // Puts the number of the level before the text, so a warning "x" is heard as "3:x". Both
        // loggers feed the same string.
        const auto hear = [this](LogLevel level, std::string_view text) { heard += fmt::format("{}:{}", int(level), text); };
        loggerEvent = Q7NLogger::OnSendAllowedLog.Add(hear);
        debuggerEvent = Debugger::OnSendAllowedLog.Add(hear);
        seconds = 100;
        Q7NTime::Source = [] { return seconds; };
        Q7NTime::UpdateStopwatch(true);
        Q7NTime::UpdateStopwatch(false);
        Q7NTime::UnscaledTime();
        // Comes last, so that nothing the steps above may have written turns up in the first Said
        // of a test.
        said.clear();
    }
    // All of this is static and outlives the fixture. The listeners above all must go, because
    // they hold its this pointer and would write into a destroyed object.
    ~Logging() override
    {
        Q7NTime::Source = Q7NTime::SteadySeconds;
        Q7NLogger::OnSendAllowedLog.Remove(loggerEvent);
        Debugger::OnSendAllowedLog.Remove(debuggerEvent);
        for (auto set : {Q7NLogger::SetDebuggerInitializer, Debugger::SetDebuggerInitializer}) set(nullptr);
        SetLevel(LogLevel::Verbose);
    }

    static void SetLevel(LogLevel level)
    {
        Q7NLogger::SetCurrentLogLevel(level);
        Debugger::SetCurrentLogLevel(level);
    }
    static void Pass(double time)
    {
        seconds += time;
        Q7NTime::UnscaledTime();
    }
    std::string Said() { return std::exchange(said, {}); }
    std::string Heard() { return std::exchange(heard, {}); }
    // The start of a line from the main thread, with the current frame count. Build the expected
    // text in the same frame as the log call, or the counts differ.
    static std::string Main() { return fmt::format("M|{}|", Frame.Count); }

    std::string heard;
    int loggerEvent, debuggerEvent;
};

TEST_F(Logging, WritesWhatTheLevelLetsAndHandsOnWarningsAndErrors)
{
    // Without arguments the text is not taken as a format, so the braces come out as they are.
    Q7NLogger::Log("a {}");
    EXPECT_EQ(Said(), Main() + "a {}\n");
    Q7NLogger::LogWarning("b");
    // The warning text ends in a line feed of its own and the console adds another, while the
    // listener gets just the first.
    EXPECT_EQ(Said(), Main() + "[WARNING]_b\n\n");
    EXPECT_EQ(Heard(), "3:" + Main() + "[WARNING]_b\n");
    Q7NLogger::LogError("c");
    EXPECT_TRUE(Said().starts_with(Main() + "[ERROR]_c\n"));
    const std::string error = Heard(); // with the calls that led to it
    EXPECT_TRUE(error.starts_with("4:" + Main() + "[ERROR]_c\n"));
    // The list of calls reaches down to main and leaves out the functions of the logger itself.
    EXPECT_TRUE(error.find("main\n") != error.npos && error.find("Q7NLogger") == error.npos);

    Q7NLogger::SetCurrentLogLevel(LogLevel::Info); // ranks above Error
    Q7NLogger::Log("{}", "a");
    Q7NLogger::LogWarning("b");
    Q7NLogger::LogError("c");
    EXPECT_EQ(Said(), "");
    // The level held back the console line, but the error was still handed to the listener.
    EXPECT_NE(Heard().find("[ERROR]_c"), std::string::npos);

    // A blocked gate works the other way round from the level: the console still writes, and the
    // listener hears nothing.
    Gate::isBlocked = true;
    SetLevel(LogLevel::Verbose);
    Q7NLogger::LogWarning("b");
    EXPECT_EQ(Heard(), "");
    EXPECT_NE(Said(), "");

    std::thread([] { Q7NLogger::Log("elsewhere"); }).join();
    EXPECT_TRUE(Said().starts_with("T"));
    EXPECT_FALSE(Q7NLogger::LogWithCategory("board", LogLevel::Error, "x"));
    EXPECT_FALSE(Assertion::Check(false, "odd"));
    EXPECT_NE(Said().find("[ERROR]_odd\n"), std::string::npos);
}

TEST_F(Logging, LocalLogsAreOffUntilTheProfileWantsThem)
{
    Q7NLogger::SetDebuggerInitializer(std::make_unique<Gate>());
    EXPECT_EQ(Q7NLogger::CurrentLogLevel(), LogLevel::Silent);
    Debugger::SetEnableLocalLog(true);
    Q7NLogger::SetEnableLocalLog(true);
    // The same switch gives the two loggers different levels, Verbose for Debugger and Log for
    // Q7NLogger.
    EXPECT_TRUE(Debugger::CurrentLogLevel() == LogLevel::Verbose && Q7NLogger::CurrentLogLevel() == LogLevel::Log);
    Q7NLogger::SetEnableLocalLog(false);
    Log::Error("the engine is silenced too");
    EXPECT_EQ(Said(), "");
    // Turning local logs off has silenced the engine's log as well, and nothing in the fixture
    // turns it on again, so later tests would miss its lines.
    Log::Enabled = true;
}

TEST_F(Logging, AFailureIsHandedOnItself)
{
    std::string caught;
    const int number = Q7NLogger::OnSendAllowedLogWithException.Add([&](LogLevel, std::string_view text, const std::exception_ptr& failure)
    { caught = fmt::format("{}{}", text, Describe(failure)); });
    const auto failure = std::make_exception_ptr(std::out_of_range("far"));
    Q7NLogger::LogError(failure);
    EXPECT_TRUE(Said().starts_with(Main() + "std::out_of_range: far in "));
    SetLevel(LogLevel::Silent);
    Q7NLogger::LogError(failure);
    // The listener joins the text it was given to the description of the failure. As the result is
    // the bare prefix and one description, the text itself does not repeat the failure.
    EXPECT_EQ(caught, Main() + "std::out_of_range: far");
    // Heard has not been read since the test began, so this covers both calls: a failure goes to
    // the event for exceptions and not to the plain one as well.
    EXPECT_EQ(Heard() + Said(), "");
    Q7NLogger::OnSendAllowedLogWithException.Remove(number);
}

TEST_F(Logging, TheDebuggerHandsOnPlainTextAndNeverFails)
{
    // The exception of this listener must neither reach the caller of Warning nor keep the
    // fixture's listener from hearing the text.
    const int failing = Debugger::OnSendAllowedLog.Add([](LogLevel, std::string_view) { throw std::runtime_error("a listener"); });
    Debugger::Warning("x");
    Debugger::Verbose("a {} c", 2);
    EXPECT_EQ(Heard(), "3:x");
    // Both messages are on the console with the prefix, but the listener heard the warning alone,
    // and without the prefix.
    EXPECT_EQ(Said(), Main() + "x\n" + Main() + "a 2 c\n");
    Debugger::Assert(true, "never");
    Debugger::Assert(1 > 2, "a b");
    // A failed assertion has its blanks turned into underscores and carries no frame prefix.
    EXPECT_TRUE(Said().starts_with("[WARNING]_a_b\n"));
    EXPECT_TRUE(Heard().starts_with("6:[WARNING]_a_b\n"));
    // The expectation finds the line of this call as __LINE__ - 1, so nothing may come between the
    // two statements.
    Debugger::Assert("no tiles");
    EXPECT_TRUE(Said().starts_with(fmt::format("[WARNING]_LoggingTest.TestBody(L:{})_no_tiles\n", __LINE__ - 1)));
    Heard();
    Vorteq::Diagnostics::Debugger::Warning("quiet");
    Vorteq::Diagnostics::Debugger::LogWarning("loud");
    EXPECT_EQ(Heard(), "3:loud");
    Debugger::OnSendAllowedLog.Remove(failing);
}

TEST_F(Logging, ACallbackHearsTheConsoleWithTheCallsThatAreAskedFor)
{
    // An empty callback is refused with a line on the console, and the result holds no number.
    EXPECT_FALSE(Debugger::RegisterLogCallback(nullptr));
    EXPECT_NE(Said().find("RegisterLogCallback - invalid handle"), std::string::npos);

    std::vector<bool> hasCalls;
    const auto number =
        Debugger::RegisterLogCallback([&](LogLevel, std::string_view, std::string_view calls) { hasCalls.push_back(!calls.empty()); });
    Debugger::Debug("plain");
    Debugger::Info("the console shows none of these");
    Debugger::SetStackTraceLogType(LogLevel::Verbose, StackTraceLogType::Full); // a plain message to the console, as Debug is
    Debugger::Debug("with calls");
    Debugger::SetStackTraceLogType(LogLevel::Log, StackTraceLogType::None);
    // The callback refers to a local vector, so it has to be removed before the test ends. It
    // hangs on the event of the engine's log, which is where its number is valid.
    Log::Heard.Remove(number.value());
    EXPECT_EQ(hasCalls, (std::vector{false, true}));
}

void FailInFramework();
void FailInPlatform();

// Operations that fail or take long, as members of a named type, so that a report can be checked
// for names such as Board::Fill.
struct Board : Object
{
    Task<int> Fill()
    {
        // Waiting a frame moves the failure out of the call that started the task, so it arises
        // while a frame is stepped, with no caller left to catch it.
        co_await Frame.Next();
        throw std::runtime_error("no pieces");
        co_return 1;
    }
    Task<> Await(double time)
    {
        co_await Frame.Next();
        Pass(time);
    }
    // Does the same as the fixture's Pass, which is protected and so out of reach for Board and
    // the free functions below.
    static void Pass(double time)
    {
        seconds += time;
        Q7NTime::UnscaledTime();
    }
    void Ask()
    {
        Guard([] { Blocker().Hit(2); });
    }
    void Get()
    {
        // Takes 11 seconds and then fails, so one call gives two reports: the failure and the time
        // it took.
        Guard([]
        {
            Pass(11);
            throw std::runtime_error("late");
        });
    }
};

TEST_F(Logging, AFailingOperationIsOneLineThatNamesIt)
{
    const ExpectedFailure expected[]{"no pieces", "late", "NullReference"};
    New<Board>()->Fill().Start();
    Frame.Step(1);
    // The position found equals the length of the prefix, which means that the report follows
    // directly upon it.
    EXPECT_EQ(Said().find("[WARNING]_std::runtime_error: no pieces in Board::Fill (tests/foundation/LoggingTest.cpp:"), Main().size());
    New<Board>()->Get();
    const std::string lines = Said();
    EXPECT_NE(lines.find("[WARNING]_std::runtime_error: late in Board::Get ("), std::string::npos);
    EXPECT_NE(lines.find("[WARNING]_[Profiler] Get took 11s (exceeded Q7NConstants.ExecThresholds)"), std::string::npos);
    New<Board>()->Ask();
    EXPECT_NE(Said().find("an absent object was used in Blocker::Hit, called by Board::Ask (tests/"), std::string::npos);
}

TEST_F(Logging, EachRoomReportsInItsOwnWay)
{
    const ExpectedFailure expected("runtime_error");
    FailInFramework();
    EXPECT_EQ(Said(), Main() + "std::runtime_error: f in FailInFramework (match3/play/Board.cpp:9)\n" + Main() +
                          "[Profiler] FailInFramework took 12.5s (exceeded Q7NConstants.ExecThresholds)\n");
    // A path under platform/ has the slow operation marked as a warning and the limit given in
    // seconds, while the path under match3/ has neither. The failure line has the same form in
    // both.
    FailInPlatform();
    EXPECT_EQ(Said(), Main() + "std::runtime_error: p in FailInPlatform (platform/store/Shop.cpp:9)\n" + Main() +
                          "[WARNING]_[Profiler] FailInPlatform took 12.5s (exceeded 10s)\n\n");
}

TEST_F(Logging, OnlyWhatTakesMoreThanTenSecondsIsSlow)
{
    // Exactly ten seconds is still within the limit, for a plain call as for a task.
    Guard([] { Pass(10); });
    New<Board>()->Await(10).Start();
    Frame.Step(1);
    EXPECT_EQ(Said(), "");
    New<Board>()->Await(10.5).Start();
    // These 1.5 seconds pass while the task is suspended. With the 10.5 that it spends after
    // resuming they make the 12 in the report.
    Pass(1.5); // the wait counts
    Frame.Step(1);
    EXPECT_NE(Said().find("[Profiler] Await took 12s"), std::string::npos);
    // Unlike Guard, the scope lets the exception through. It reports the time all the same, as its
    // destructor runs while the stack unwinds.
    EXPECT_THROW([]
    {
        const ExecTimeScope scope;
        Pass(11);
        throw std::runtime_error("goes on");
    }(), std::runtime_error);
    EXPECT_NE(Said().find("[Profiler] TestBody took 11s"), std::string::npos);

    const float before = Q7NTime::UnscaledTime();
    Q7NTime::ListenForPauses();
    Scenes::Pause(true);
    Pass(50);
    Scenes::Pause(false);
    Pass(1);
    // The 50 seconds of the pause are left out, and the one after it counts.
    EXPECT_EQ(Q7NTime::UnscaledTime(), before + 1);

    Q7NTime::Source = []() -> double { throw std::runtime_error("no clock"); };
    EXPECT_EQ(Q7NTime::UnscaledTime(), 0);
    EXPECT_NE(Said().find("Error retrieving unscaled time: no clock"), std::string::npos);
    Q7NTime::Source = [] { return seconds; };
    Pass(5);
    // A failing clock gives 0, and the stopwatch then stands still even with a working source, so
    // these five seconds are lost. UpdateStopwatch(false) starts it again, and it counts from 0.
    EXPECT_EQ(Q7NTime::UnscaledTime(), 0);
    Q7NTime::UpdateStopwatch(false);
    Pass(5);
    EXPECT_EQ(Q7NTime::UnscaledTime(), 5);
}

TEST_F(Logging, CriticalLogsReachTheServerFoldedByRepeat)
{
    std::mutex mutex;
    std::vector<std::string> sent;
    LoopbackServer server([&](const LoopbackServer::Request& request)
    {
        std::lock_guard lock(mutex);
        sent.push_back(request.path);
        return LoopbackServer::Answer{};
    });
    AppFacts::Identifier = [] { return std::string("com.sweet.game"); };
    AppFacts::Version = [] { return std::string("1.2 b"); };
    SkiverlogLight::ServerAddress = server.Url("/log/");

    // No user is known yet, so this is refused with a message and sends nothing. It must stay
    // ahead of the assignment of UserId, or it would add to the requests counted below.
    Q7NLogger::Critical("lost");
    EXPECT_NE(Said().find("Error - logdata is EMPTY"), std::string::npos);
    AppFacts::UserId = [] { return std::string("u7"); };
    Store::Main().SetString("TOS_Agreed", "yes");
    Store::Main().SetString("InstallVersion", "1.0");
    Heard();

    std::string caught;
    const auto take = [&](LogLevel, std::string_view, const std::exception_ptr& failure) { caught = Describe(failure); };
    const int number = Q7NLogger::OnSendAllowedLogWithException.Add(take);
    for (const double wait : {0, 1, 1, 4, 1}) // at 0, 1, 2, 6 and 7 seconds, also of a game in the background
    {
        // Moves the calendar and not the seconds of the stopwatch, as the folding of repeats goes
        // by the calendar.
        Calendar::Pass(TimeSpan::FromSeconds(wait));
        Q7NLogger::Critical(std::make_exception_ptr(std::runtime_error("why")), 5, "a&b =");
    }
    Q7NLogger::OnSendAllowedLogWithException.Remove(number);
    EXPECT_EQ(caught, "std::runtime_error: why");
    EXPECT_NE(Said().find("[CRITICAL]_5, a&b =\n"), std::string::npos);

    // Waits in real time for the answers, for at most 2000 rounds. It counts in said directly
    // because Said would empty it on each look.
    for (int patience = 2000; patience > 0 && std::ranges::count(said, '\n') < 3; --patience) // a line for each answer
    {
        Program::Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_EQ(sent.size(), 3u);
    // Date and guid differ on each run, so the request is compared in the pieces around them.
    const size_t date = sent[0].find("&logdate="), guid = sent[0].find("&log_guid=");
    ASSERT_TRUE(date != std::string::npos && guid != std::string::npos);
    EXPECT_EQ(sent[0].substr(0, date), "/log/?event=critical");
    EXPECT_EQ(sent[0].substr(sent[0].find("&a=", date), guid - sent[0].find("&a=", date)),
              "&a=game&b=com.sweet.game&vid=empty&v=1.2%20b&dv=1.2%20b&o=Linux&d=PC&iv=1.0&talvor_id=u7"
              "&agreed_ad_targeting=false&agreed_tos=true");
    // Skips the 10 characters of "&log_guid=" and the 36 of a guid with its dashes. The values
    // behind it are escaped: "a&b =" arrives as a%26b%20%3D, so it cannot be taken for another
    // parameter.
    EXPECT_EQ(sent[0].substr(guid + 46), "&platform=LinuxPlayer&v1=5&v2=a%26b%20%3D");
    // Five equal logs have become three requests, and exactly one of them carries a count of 4.
    const auto folded = std::ranges::count_if(sent, [](const std::string& path) { return path.ends_with("&duplicate_count=4"); });
    EXPECT_EQ(folded, 1);
    // The address is static and the server ends with this test, so later critical logs must not
    // find it.
    SkiverlogLight::ServerAddress.clear();
}

struct Reporter final : ICrashlytics
{
    std::string calls;
    void SetUserId(const std::string& id) override { calls += "user " + id; }
    void SetCustomKey(const std::string& key, const std::string& value) override { calls += fmt::format(" {}={}", key, value); }
    // Keeps the first line, since an error text goes on with its list of calls, which differs from
    // build to build.
    void Log(const std::string& text) override { calls += "log " + text.substr(0, text.find('\n')); }
    void LogException(const std::exception_ptr& failure) override { calls += " issue " + Describe(failure); }
};

TEST_F(Logging, CrashReportsGetWarningsErrorsAndIdentity)
{
    // Static, so that the lambdas can use it without capturing it and it is still there if one is
    // called after the test.
    static Reporter reporter;
    Store::Main().SetString("InstallVersion", "1.2.3");
    CrashlyticsInitializer::InvokeWithInitSafety = [](const CrashlyticsInitializer::Action& action) { action(reporter); };
    CrashlyticsInitializer::InitCrashlytics();
    EXPECT_EQ(std::exchange(reporter.calls, {}), "user  it= iv=1.2.3");
    Debugger::Warning("w");
    EXPECT_EQ(std::exchange(reporter.calls, {}), "log w");
    Debugger::Error("e");
    // An error arrives twice, as a log line and as an issue made from its text. A warning is a log
    // line alone.
    EXPECT_EQ(std::exchange(reporter.calls, {}), "log e issue std::runtime_error: e");
    SetLevel(LogLevel::Silent);
    Q7NLogger::LogError(std::make_exception_ptr(std::out_of_range("o")));
    // Silent holds back the console but not the crash report, and the log line is just the prefix,
    // as the failure goes along as the issue.
    EXPECT_EQ(std::exchange(reporter.calls, {}), "log " + Main() + " issue std::out_of_range: o");
    CrashlyticsInitializer::InvokeWithInitSafety = [](const CrashlyticsInitializer::Action&) { throw std::runtime_error("offline"); };
    Said();
    Debugger::Error("e");
    // The level is still Silent, so "e" itself is not written. The failed report is, and it does
    // not reach the caller of Error.
    EXPECT_EQ(Said(), "std::runtime_error: offline\n");
    CrashlyticsInitializer::InvokeWithInitSafety = [](const CrashlyticsInitializer::Action& action)
    {
        action(reporter);
        // The calls are recorded in the memory of the child process that dies, so they have to go
        // out through stderr, which EXPECT_DEATH compares. The threadsafe style runs this test
        // again from its start in that child.
        fmt::print(stderr, "{}", reporter.calls);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_DEATH(std::thread([] { throw std::runtime_error("nobody caught it"); }).join(), "issue std::runtime_error: nobody caught it");
    // Leaves an action that does nothing, so that the logs of later tests no longer reach
    // reporter.
    CrashlyticsInitializer::InvokeWithInitSafety = [](const CrashlyticsInitializer::Action&) {};
}

TEST(Results, CarryTypeMessageAndData)
{
    const Q7NResult<int> failed(Q7NResultType::Fail, "no", 3);
    const Q7NResult<> plain = failed;
    EXPECT_TRUE(plain.HasError() && plain.Message == "no");
    // Going through the plain result drops the 3, so the way back yields the default value of int.
    EXPECT_EQ(Q7NResult<int>(plain).Data, 0);
    const auto [type, message, data] = Q7NResult<int>(7).ChangeType(std::string("seven"));
    EXPECT_TRUE(type == Q7NResultType::Success && message.empty() && data == "seven");
    EXPECT_FALSE(Q7NResult<>().HasError());
}

TEST_F(Logging, GzipKeepsEveryText)
{
    using Q7NPlatform::GZipCompressor::Compressor;
    for (const std::string& text : {std::string(), std::string("Zoë 世界"), std::string(200'000, 'x')})
        EXPECT_EQ(Compressor::DecompressFromBytes(Compressor::CompressFromString(text)), text);
    EXPECT_THROW(Compressor::DecompressFromBytes("no gzip"), std::runtime_error);
    // A plain gzip header takes ten bytes, so twelve hold hardly any of the data and nothing of
    // the checksum. This must fail and not give a shorter text.
    EXPECT_THROW(Compressor::DecompressFromBytes(Compressor::CompressFromString("cut short").substr(0, 12)), std::runtime_error);

    // FF FE marks little-endian UTF-16, and 16 4E is U+4E16. The length is given because the text
    // contains a zero byte. After the round trip the file holds the same text as UTF-8.
    WriteFile(folder / "wide.txt", std::string("\xFF\xFEZ\0\x16\x4E", 6)); // UTF-16
    Compressor::CompressFile(folder / "wide.txt", folder / "wide.gz");
    Compressor::DecompressFile(folder / "wide.gz", folder / "text.txt");
    EXPECT_EQ(ReadFile(folder / "text.txt"), "Z世");
}

}

void Blocker::Hit(int count)
{
    while (count--) EXPECT_TRUE(target->IsAlive());
}

namespace
{

// As if these stood in other rooms, whose failures go to other loggers.
#line 7 "match3/play/Board.cpp"
void FailInFramework()
{
    Guard([]
    {
        Board::Pass(12.5);
        throw std::runtime_error("f");
    });
}
#line 7 "platform/store/Shop.cpp"
void FailInPlatform()
{
    Guard([]
    {
        Board::Pass(12.5);
        throw std::runtime_error("p");
    });
}

}
