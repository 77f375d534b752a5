/*
 * Tests time measurement, timers, version comparison and random choice, with chance and time
 * pinned down where possible. The trackers read a clock that moves only when a test adds to it, so
 * elapsed times are exact. Weighted choice takes its draw from a lambda, while the Gaussian and
 * point sampling tests check properties that hold for the numbers drawn, with tolerances where
 * needed. Timers run on the real clock and pass through the store.
 */
#include "tests/foundation/FoundationTest.h"

#include "foundation/spare/PoissonDiskSampling.h"
#include "foundation/spare/Timer.h"
#include "foundation/utility/GaussianRandom.h"
#include "foundation/utility/ProbabilityCalculator.h"
#include "foundation/utility/SemanticVersion.h"
#include "foundation/utility/TimeTracker.h"
#include "foundation/utility/UserUniqueIndex.h"
#include "tests/Ground.h"

using namespace Q7NModule::Utility;
using Engine::DateTime, Engine::TimeSpan;

namespace
{

// Swaps the stopwatch's clock for a hand-moved one and puts the steady clock back afterwards,
// since the clock and the listeners are static and would reach into other tests.
class TimeTrackers : public FoundationTest
{
protected:
    TimeTrackers()
    {
        Stopwatch::Now = [] { return now; };
    }
    ~TimeTrackers() override
    {
        Stopwatch::Now = Stopwatch::SteadyNow;
        ANRLoggingTimeTracker::listeners.clear();
    }
    // Keeps its value from test to test, so tests may only add to it and rely on differences.
    static inline int64_t now = 0;
};

TEST_F(TimeTrackers, ExportTheirCheckPoints)
{
    TimeTracker tracker("Load");
    EXPECT_EQ(tracker.ExportDebugLog(), "TimeTracker_Load\n\n[Detailed]\n");
    now += 5;
    tracker.CheckPoint("A");
    now += 12;
    tracker.CheckPoint("B");
    // A check point records the time since the one before it: 5, then 12 and not 17.
    EXPECT_EQ(tracker.ExportDebugLog(), "TimeTracker_Load\n 5 | 12 \n\n[Detailed]\n[1] A: 5ms\n[2] B: 12ms\n");

    // Adds 14 points to the first two, 16 in all. The summary breaks after ten, and the export
    // below splits them into groups of 15 and 1.
    for (int i = 2; i < 16; ++i) tracker.CheckPoint("more");
    EXPECT_NE(tracker.ExportDebugLog().find(" 5 | 12 | 0 | 0 | 0 | 0 | 0 | 0 | 0 | 0 \n 0 |"), std::string::npos);
    const auto groups = tracker.ExportDrovaneLog();
    ASSERT_EQ(groups.size(), 2);
    EXPECT_EQ(groups[0].size(), 15);
    EXPECT_EQ(groups[1].size(), 1);
}

TEST_F(TimeTrackers, WarnOfTheLargestThresholdThatWasExceeded)
{
    struct Listener : IWarnEvent
    {
        explicit Listener(std::string& heard) : heard(heard) {}
        void OnWarn(const std::string& name, int milliSecond) override { heard += fmt::format("{} {};", name, milliSecond); }
        std::string& heard;
    };
    std::string heard;
    ANRLoggingTimeTracker::listeners.push_back(std::make_unique<Listener>(heard));

    // With no thresholds given, 1250 and 2500 apply. A threshold must be exceeded, not just
    // reached: 2500 still warns of 1250, and 2501 warns of 2500 alone.
    const std::tuple<int, std::vector<int>, const char*> uses[] = {
        {1250, {}, ""},           {1251, {}, "Work 1250;"},  {2500, {}, "Work 1250;"},
        {2501, {}, "Work 2500;"}, {501, {500}, "Work 500;"}, {499, {500}, ""}};
    for (const auto& [duration, thresholds, warning] : uses)
    {
        heard.clear();
        {
            // The inner block ends the tracker's use, and that is what sends the warning and the
            // total; so the clock moves inside it and the checks follow it.
            const auto tracker = ANRLoggingTimeTracker::Get("Work", thresholds);
            now += duration;
        }
        EXPECT_EQ(heard, warning) << duration;
        EXPECT_TRUE(Said(fmt::format("TimeTracker_Work : Total {}ms", duration)));
    }
    {
        const auto tracker = ANRLoggingTimeTracker::Get("Again");
        tracker->CheckPoint("Step");
    }
    EXPECT_TRUE(Said("[1] Step: 0ms\n[2] Again :: End Process: 0ms"));
    // All seven uses came one after another, so a single pooled tracker served them. Its numbering
    // started at 1 again, so nothing of the earlier uses remained.
    EXPECT_EQ(ANRLoggingTimeTracker::Pool().IdleCount(), 1);
}

TEST_F(TimeTrackers, AreHeldByKey)
{
    TimeTrackerHolder holder;
    EXPECT_EQ(holder.StartTimeCheck("key").Name(), "key");
    now += 7;
    EXPECT_EQ(holder.CheckTime("key", "Done")->LastElapsedTime(), 7);
    EXPECT_EQ(holder.CheckTime("other", "Done"), nullptr);
    // Ending adds a last check point, hence 2, reports the log and removes the key, while the
    // returned tracker can still be read.
    EXPECT_EQ(holder.EndTimeTracking("key")->Count(), 2);
    EXPECT_TRUE(Said("[1] Done: 7ms"));
    EXPECT_EQ(holder.GetTimeTracker("key"), nullptr);
    {
        AutoTimeTracker automatic("Auto");
    }
    EXPECT_TRUE(Said("Auto :: End Process"));
    {
        DebugTimeTracker silent("Debug");
    }
    EXPECT_EQ(said, "");
}

class TimeAndChance : public FoundationTest
{};

TEST_F(TimeAndChance, TimersCountDownAndOutliveTheProgram)
{
    const ExpectedFailure expected("damaged format");
    const DateTime now = DateTime::Now();
    // The day is left out of the display. The extra 500 ms absorb the time that passes before
    // Display is called, which would otherwise show 02:03:03.
    EXPECT_EQ(Timer(now + TimeSpan(1, 2, 3, 4, 500)).Display(), "02:03:04");
    EXPECT_EQ(Timer(now - TimeSpan(0, 0, 5)).Display(), "00:00:-05");
    EXPECT_TRUE(Timer(now - TimeSpan(0, 0, 5)).IsDone());
    EXPECT_EQ(Timer(now).DisplayByFormat("{7}"), "");
    EXPECT_NE(std::exchange(said, ""), "");

    EXPECT_FALSE(TimerManager::GetTimer("gift"));
    TimerManager::SetTimer("gift", now);
    // Taken before the destination changes, to show that SetTimer updates the existing timer
    // rather than replacing it.
    const auto timer = TimerManager::GetTimer("gift");
    const DateTime end(2030, 12, 31, 23, 59, 58);
    TimerManager::SetTimer("gift", end.AddMilliseconds(300));
    EXPECT_EQ(timer->DestTimeString(), "2030/12/31 23:59:58");
    // Saving keeps whole seconds, so the 300 ms are lost and the loaded timer equals end exactly.
    EXPECT_EQ(TimerManager::LoadTimer("gift")->DestTime(), end);
    Engine::Store::Main().SetString("gift", "soon");
    EXPECT_FALSE(TimerManager::LoadTimer("gift"));
    EXPECT_EQ(said, "");
}

TEST_F(TimeAndChance, VersionsAreComparedByTheirNumbers)
{
    const ExpectedFailure expected("not comparable");
    EXPECT_GT(SemanticVersion("1.2.10"), SemanticVersion("1.2.9"));
    EXPECT_LT(SemanticVersion("1.99.99"), SemanticVersion("2.0.0"));
    // The first run of three dotted numbers counts: the 7 in "v7" is passed over, and so are the
    // suffix and a fourth number.
    EXPECT_EQ(SemanticVersion("v7 app-1.2.3-beta"), SemanticVersion("1.2.3.4"));
    EXPECT_EQ(SemanticVersion("app-1.2.3").ToString(), "app-1.2.3");
    EXPECT_EQ(SemanticVersion("25.0124.00").CompareTo(SemanticVersion("25.124.0")), 0);
    for (const char* text : {"1.2", "1.2.x", "", "1..2.3"}) EXPECT_THROW(SemanticVersion{text}, std::invalid_argument) << text;
    EXPECT_THROW(SemanticVersion("1.2.99999999999"), std::out_of_range);

    // When both have a code, the codes decide, 20 against 10, even against the version text.
    EXPECT_GT(Q7NVersion("1.0.0", 20), Q7NVersion("2.0.0", 10));
    // One side has no code, so == falls back to the version text. Equals is stricter and wants the
    // code to match as well.
    EXPECT_TRUE(Q7NVersion("1.2.3", 7) == Q7NVersion("1.2.3"));
    EXPECT_FALSE(Q7NVersion("1.2.3", 7).Equals(Q7NVersion("1.2.3")));
    EXPECT_LT(Q7NVersion(5), Q7NVersion(6));
    EXPECT_EQ(said, "");
    // With a code on one side and only a version text on the other, each counts as less than the
    // other, so such a mix has no order to sort by; the message is the sign of it.
    EXPECT_TRUE(Q7NVersion(5) < Q7NVersion("1.0.0") && Q7NVersion("1.0.0") < Q7NVersion(5));
    EXPECT_TRUE(Said("The SemVer and the Code are not comparable!"));
    EXPECT_EQ(Q7NVersion("1.2.3", 7).ToString(), "Version: 1.2.3, BundleVersionCode: 7");
    EXPECT_EQ(Q7NVersion(7).ToString(), "7");
}

TEST_F(TimeAndChance, WeightsShareTheRange)
{
    const std::vector<std::pair<int, char>> candidates{{3, 'a'}, {0, 'b'}, {1, 'c'}};
    std::string chosen;
    for (int drawn = 0; drawn < 4; ++drawn)
        chosen += ProbabilityCalculator::Calculate(candidates, [&](int end) { return end == 4 ? drawn : -1; });
    EXPECT_EQ(chosen, "aaac");
    EXPECT_EQ(ProbabilityCalculator::Calculate<char>({{0, 'a'}, {5, 'b'}}), 'b');
    EXPECT_EQ(said, "");
    // With no weight at all the first candidate is returned and a message left; with no candidates
    // it is a value-initialised result.
    EXPECT_EQ(ProbabilityCalculator::Calculate<char>({{0, 'a'}, {0, 'b'}}), 'a');
    EXPECT_NE(std::exchange(said, ""), "");
    EXPECT_EQ(ProbabilityCalculator::Calculate<char>({}), '\0');
    EXPECT_NE(said, "");
}

TEST_F(TimeAndChance, GaussianNumbersSpreadAroundTheMean)
{
    double sum = 0, squares = 0;
    constexpr int count = 20000;
    for (int i = 0; i < count; ++i)
    {
        const double x = GaussianRandom::Next(3, 2);
        sum += x;
        // Measured from the known mean 3, so the average approaches the variance, 2 * 2 = 4.
        squares += (x - 3) * (x - 3);
    }
    // The mean of 20000 draws has a standard error of about 2 / 141 = 0.014, so 0.1 leaves room of
    // some seven errors and chance failures are very rare.
    EXPECT_NEAR(sum / count, 3, 0.1);
    EXPECT_NEAR(squares / count, 4, 0.3);
    // Strictly below 1: values cut off at the bounds would be exactly 1 and fail.
    for (int i = 0; i < 100; ++i) EXPECT_LT(std::abs(GaussianRandom::NextClamped(0, 5, -1, 1)), 1);
    EXPECT_EQ(GaussianRandom::NextClamped(7, 1, 2, 2), 7);
}

TEST_F(TimeAndChance, DevicesHaveTheirBucket)
{
    const std::array<uint8_t, 16> empty{0xd4, 0x1d, 0x8c, 0xd9}; // of no identifier at all
    EXPECT_TRUE(std::ranges::equal(std::span(UserUniqueIndex::HashedVid()).first(4), std::span(empty).first(4)));
    EXPECT_EQ(UserUniqueIndex::GetUniqueIndex(0), 645128748);
    // The remainder picks the bucket: 645128748 % 10 = 8. A count of 0 returns the number
    // undivided and a negative count gives 0.
    EXPECT_EQ(UserUniqueIndex::GetUniqueIndex(10), 8);
    EXPECT_EQ(UserUniqueIndex::GetUniqueIndex(-1), 0);
    // Read with the low byte first, this is the smallest 32-bit int, whose magnitude doesn't fit
    // an int; the bucket must still stay below the count.
    EXPECT_LT(UserUniqueIndex::IndexOf({0, 0, 0, 0x80}, 10), 10);
}

TEST_F(TimeAndChance, PointsKeepTheirDistanceAndFillTheirArea)
{
    constexpr float apart = 10;
    const auto points = PoissonDiskSampling::Sampling({-50, 20}, {50, 80}, apart);
    for (size_t i = 0; i < points.size(); ++i)
    {
        EXPECT_TRUE(std::abs(points[i].x) <= 50 && points[i].y >= 20 && points[i].y <= 80);
        for (size_t j = 0; j < i; ++j) EXPECT_GT((points[i] - points[j]).Length(), apart);
    }
    // 6000 / 200 = 30, so more than 30 points are required.
    EXPECT_GT(points.size(), 100 * 60 / (apart * apart * 2)); // or there would be holes
    // The diagonal of a 3 by 4 area is 5, less than the distance 6, so a second point can't fit.
    EXPECT_EQ(PoissonDiskSampling::Sampling({}, {3, 4}, 6).size(), 1u);
}

}
