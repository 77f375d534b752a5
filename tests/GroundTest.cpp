/*
 * Provokes failures in the test harness itself and catches them with GoogleTest's own means, to
 * show that they are neither lost nor reported twice. The last case shows that games share the
 * calendar but not their static variables.
 */
#include "tests/GameTest.h"

#include <gtest/gtest-spi.h>

using namespace Engine;

namespace
{

void SwallowAFailure()
{
    Guard([] { throw std::runtime_error("out of sugar"); });
}

TEST(GroundTest, ASwallowedFailureFailsTheTestUnlessItIsExpected)
{
    EXPECT_NONFATAL_FAILURE(SwallowAFailure(), "out of sugar");
    // The temporary dies at the end of its statement with a count of 0, so its destructor adds the
    // failure.
    EXPECT_NONFATAL_FAILURE(ExpectedFailure("out of eggs"), "did not come");
    const ExpectedFailure expected("sugar");
    SwallowAFailure();
}

TEST(GroundTest, AFilterThatMatchesNothingFailsButAShardMayBeEmpty)
{
    // The link is read here, because /proc/self/exe would name another program once the shell
    // looks at it.
    const auto run = [program = std::filesystem::read_symlink("/proc/self/exe").string()](std::string_view shard, std::string_view filter)
    { return std::system(fmt::format("{} '{}' --gtest_filter='{}' >/dev/null 2>&1", shard, program, filter).c_str()); };
    EXPECT_NE(run("", "NoSuchTest*"), 0);
    // The one test that matches goes to shard 0, so shard 1 has none and must still succeed.
    EXPECT_EQ(run("GTEST_TOTAL_SHARDS=2 GTEST_SHARD_INDEX=1", "GroundTest.ASwallowed*"), 0);
}

TEST_F(GameTest, WhatFailsInAGameFailsTheTest)
{
    const auto failuresOf = [](const Script& script)
    {
        testing::TestPartResultArray results;
        const auto reporter = std::make_unique<std::optional<testing::ScopedFakeTestPartResultReporter>>(std::in_place, &results);
        try
        {
            Prepare([&]
            {
                // Drops the fake reporter in the game's process only. A failure there then takes
                // its usual way to the test's process, where the fake one still catches it.
                reporter->reset();
                script();
            });
        }
        catch (const testing::AssertionException&)
        {}
        return results.size() == 1 ? std::string(results.GetTestPartResult(0).message()) : "not one failure";
    };
    EXPECT_THAT(failuresOf([] { EXPECT_EQ(1 + 1, 3); }), testing::HasSubstr("1 + 1"));
    EXPECT_THAT(failuresOf(SwallowAFailure), testing::HasSubstr("out of sugar"));
    EXPECT_THAT(failuresOf([] { Tap("Nothing"); }), testing::HasSubstr("waited in vain for Nothing"));
    EXPECT_THAT(failuresOf([] { _exit(3); }), testing::HasSubstr("crashed"));

    const ExpectedFailure expected("sugar");
    Prepare(SwallowAFailure);
}

TEST_F(GameTest, EachGameStartsFreshAndTimeGoesOnAcrossThem)
{
    static int starts = 0;
    for (int day = 0; day < 2; ++day)
    {
        PlayAndKill([&]
        {
            // This would be 2 in the second game if both ran in one process.
            EXPECT_EQ(++starts, 1);
            EXPECT_EQ(Frame.Count, 0);
            // One day passes in the script and two after it, so the second game starts 3 days on,
            // on 7 March.
            EXPECT_EQ(DateTime::UtcNow().Date(), Ground::StartTime().Date() + TimeSpan::FromDays(3 * day));
            PassDays(1);
        });
        PassDays(2);
    }
}

}
