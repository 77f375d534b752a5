/*
 * Lets time pass by frames and by hand and checks which clocks follow when the calendar is set to
 * another day.
 */
#include "engine/core/Calendar.h"

#include "engine/core/Program.h"

using namespace Engine;

TEST(Calendar, TimePassesForBothClocksButOnlyTheCalendarCanBeSet)
{
    const DateTime noon(2026, 3, 1, 12, 0, 0, DateTime::Kind::Utc);
    Calendar::FollowFrames(noon);
    const double start = Monotonic::Seconds();

    Program::Step(0.5f);
    Calendar::Pass(TimeSpan(0, 10, 0));
    EXPECT_EQ(DateTime::UtcNow(), noon.AddSeconds(600.5));

    Calendar::Set(noon.AddDays(-3));
    Program::Step(0.5f);
    EXPECT_EQ(DateTime::UtcNow(), noon.AddDays(-3).AddSeconds(0.5));
    EXPECT_EQ(Calendar::TrueUtcNow(), noon.AddSeconds(601));
    EXPECT_NEAR(Monotonic::Seconds() - start, 601, 1e-6);

    Calendar::SetZone(TimeSpan(13, 0, 0));
    // Noon on 26 February plus thirteen hours is one o'clock on the 27th.
    EXPECT_EQ(DateTime::Today(), DateTime(2026, 2, 27));
    EXPECT_EQ(DateTime::Now().ToUniversalTime(), DateTime::UtcNow());

    Calendar::FollowMachine();
    // Going back to the machine's clock must not turn monotonic time back.
    EXPECT_GE(Monotonic::Seconds() - start, 600.999);
}
