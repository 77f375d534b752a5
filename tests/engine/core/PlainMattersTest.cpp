/*
 * Checks small tools of the engine: formats, words, dates, random numbers, the ordered map,
 * threads, the frame loop and the log. Texts and numbers are compared with results worked out by
 * hand. Callbacks that stay registered write to static strings, which are still there when a later
 * frame or message calls them.
 */
#include <gtest/gtest.h>

#include "engine/core/Calendar.h"
#include "engine/core/Format.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "engine/core/Threads.h"
#include "engine/core/Words.h"

using namespace Engine;

namespace
{

TEST(Format, FillsFormatsThatComeAsData)
{
    EXPECT_EQ(Format("{0:D2}:{1:00} {0}", 7, 5), "07:05 7");
    // Halves are rounded away from zero: 0.25 gives 0.3 and -9876.5 gives -9,877. The # in 0.0#
    // shows a digit just when there is one.
    EXPECT_EQ(Format("{0:#,##0} {1:0.0#} {2:F1} {3:N0} {4:P0}", 1234567, 2.5, 0.25, -9876.5, 0.5), "1,234,567 2.5 0.3 -9,877 50 %");
    EXPECT_EQ(Format("{{{0,4}|{0,-4}}}", "ab"), "{  ab|ab  }");
    EXPECT_EQ(Format("{0:X4} {1} {2} {3}", 255, 0.1f, true, 1e21), "00FF 0.1 True 1e+21");
    // The parts are for positive, negative and zero.
    EXPECT_EQ(Format("{0:+0;-0;none}{1:+0;-0;none}", 0, -3), "none-3");
    for (const char* damaged : {"{0", "}", "{1}", "{x}", "{0,99999999}"})
        EXPECT_THROW(Format(damaged, 1), std::invalid_argument) << damaged;
}

TEST(Words, LeaveWhatIsNoAsciiAlone)
{
    EXPECT_EQ(Trim(" \r\n two words\t"), "two words");
    EXPECT_TRUE(IsBlank("") && IsBlank(" \t\v\f\r\n") && !IsBlank("\u00a0"));
    EXPECT_EQ(InSmallLetters("\u00c4PFEL [7]"), "\u00c4pfel [7]");
    // The signs compared here lie 32 apart like a capital and its small letter, but are no
    // letters.
    EXPECT_TRUE(IsSameWord("Content-TYPE", "content-type") && !IsSameWord("@[", "`{") && !IsSameWord("word", "words"));
}

TEST(DateTime, CountsAndWritesTime)
{
    const DateTime day(2024, 2, 29, 13, 5, 9);
    EXPECT_EQ(DateTime().ToString(), "01/01/0001 00:00:00");
    // 2025 has no 29 February, so the day falls back to the 28th.
    EXPECT_EQ(day.AddYears(1).ToString("yyyy-MM-dd"), "2025-02-28");
    EXPECT_EQ(day.ToString("ddd, d MMMM yy 'at' h:mm tt"), "Thu, 29 February 24 at 1:05 PM");
    EXPECT_EQ((DateTime(2024, 3, 1) - day).ToString(), "10:54:51");
    EXPECT_EQ(TimeSpan(1, 2, 3, 4, 50).ToString(), "1.02:03:04.0500000");
    EXPECT_EQ(TimeSpan(2, 3, 4).ToString(R"(hh\:mm\:ss)"), "02:03:04");
    EXPECT_EQ(DateTime::UnixEpoch().Ticks(), DateTime(1970, 1, 1).Ticks());
    EXPECT_THROW(DateTime(2023, 2, 29), std::out_of_range);
    EXPECT_THROW(DateTime() - TimeSpan(1), std::out_of_range);
}

TEST(DateTime, ReadsWhatPeopleAndServersWrite)
{
    const DateTime expected(2026, 12, 26, 5, 36, 38);
    // The second one is two hours ahead: 07:36 less 2 is 05:36.
    for (const char* text :
         {"2026-12-26T05:36:38Z", "2026-12-26T07:36:38+02:00", "12/26/2026 05:36:38", "2026-12-26 05:36:38", "12/26/2026 5:36:38 AM"})
        EXPECT_EQ(DateTime::Parse(text), expected) << text;
    EXPECT_EQ(DateTime::Parse("2026-12-26T05:36:38.25Z")->Millisecond(), 250);
    for (const char* text : {"", "soon", "2026-13-01", "2026-02-30", "2026-12-26T25:00:00"}) EXPECT_FALSE(DateTime::Parse(text)) << text;
}

TEST(DateTime, LocalTimeFollowsTheClockChange)
{
    setenv("TZ", "Europe/Berlin", 1);
    // tzset makes the C library read the new TZ, and nullopt drops a zone set by hand.
    tzset();
    Calendar::SetZone(std::nullopt);
    const DateTime summer(2026, 7, 1, 12, 0, 0, DateTime::Kind::Utc), winter(2026, 1, 1, 12, 0, 0, DateTime::Kind::Utc);
    EXPECT_EQ(summer.ToLocalTime().Hour(), 14);
    EXPECT_EQ(winter.ToLocalTime().Hour(), 13);
    EXPECT_EQ(summer.ToLocalTime().ToUniversalTime(), summer);
    // An hour less would lie before year 1, so the value stays as it is.
    EXPECT_EQ(DateTime().ToUniversalTime(), DateTime());
}

TEST(Random, KeepsToItsRanges)
{
    Random::SetSeed(7);
    const uint32_t first = Random::Next();
    std::set<int> seen;
    for (int i = 0; i < 1000; ++i) seen.insert(Random::Range(-2, 3));
    EXPECT_EQ(seen, (std::set{-2, -1, 0, 1, 2}));
    // The upper end is left out, and an empty range gives its start.
    EXPECT_EQ(Random::Range(4, 4), 4);
    Random::SetSeed(7);
    EXPECT_EQ(Random::Next(), first);
}

TEST(OrderedMap, IsWalkedInTheOrderOfItsKeys)
{
    OrderedMap<std::string, int> map;
    for (const char* key : {"z", "a", "m", "b"}) map[key] = key[0];
    map.Remove("a");
    // Keys stand in the order they first came, not sorted; a new value leaves z in front.
    map["z"] = 1;
    std::string order;
    for (const auto& [key, value] : map) order += key;
    EXPECT_EQ(order, "zmb");
    EXPECT_EQ(*map.Find("b"), 'b');
}

Task<> AddUp(std::vector<int> numbers, int* sum)
{
    *sum = co_await Threads::Run([numbers] { return std::accumulate(numbers.begin(), numbers.end(), 0); });
    // The sum is worked out on another thread; after the wait the task is on the main one again.
    EXPECT_TRUE(Threads::IsMain());
    EXPECT_THROW(co_await Threads::Run([] { throw std::runtime_error("x"); }).OrThrow(), std::runtime_error);
}

TEST(Program, RunsAFrameInItsOrderAndEndsWhatWaits)
{
    static std::string order;
    // They are added in another order than they run: the stage decides.
    Program::At(FrameStage::LateUpdates, [] { order += "late "; });
    Program::At(FrameStage::Input, [] { order += "input "; });
    Program::At(FrameStage::Updates, [] { order += "update "; });
    Threads::Post([] { order += "posted "; });
    Program::Step();
    EXPECT_EQ(order, "input posted update late ");
    int sum = 0;
    AddUp({1, 2, 3}, &sum).Start();
    // sum is local, so the task has to end before the test does; no step follows, and the two
    // calls bring it home.
    Threads::Finish();
    Program::Finish();
    EXPECT_EQ(sum, 6);
}

TEST(Log, TheConsoleShowsWhatWentWrongAndListenersHearAll)
{
    static std::string heard;
    Log::Heard.Add([&](LogLevel, std::string_view text, std::string_view) { heard += text; });
    testing::internal::CaptureStderr();
    Log::Info("step");
    Log::Warning("careful");
    // Listeners also hear the plain message, which the console shows under VERBOSE only.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), std::getenv("VERBOSE") ? "step\nWarning: careful\n" : "Warning: careful\n");
    EXPECT_EQ(heard, "stepcareful");
}

TEST(Log, ALineForWhichTheDiskHasNoRoomIsNoFailure)
{
    ASSERT_TRUE(std::freopen("/dev/full", "w", stderr));
    EXPECT_NO_THROW(Log::ToStandardError(LogLevel::Warning, "lost"));
}

}
