/*
 * Checks how seasons follow from the calendar and how a player's record of them moves from
 * MayBegin through Running and Owing to Settled or Closed. The later tests build on this with
 * reward ladders, overlapping sets of seasons, and quests whose rewards hold up the next season.
 * Tests pass time with PassDays, which moves the shared clock, so the order of the steps within a
 * test matters. Where a test calls Play first, the clock has been confirmed by the server; without
 * it, only the device's date counts.
 */
#include "engine/core/Calendar.h"
#include "game/events/common/Quests.h"
#include "game/events/common/RewardLadder.h"
#include "game/events/common/SeasonSets.h"
#include "tests/sandbox/SandboxTest.h"

using namespace Engine;
using enum SeasonPhase;
using testing::ElementsAre;

namespace
{

/// It is Wednesday, 31 January 2024, 12:00. Season 0 began on New Year's Day, a Monday, and each lasts until Friday night.
struct SeasonsTest : SandboxTest
{
    // The arguments are the first start, the distance between starts and the length. Season 4 thus
    // starts 28 days after New Year, on 29 January, and ends on 3 February at 00:00; the weekend
    // belongs to none.
    const Seasons workingWeeks = Seasons::Every(DateTime(2024, 1, 1), TimeSpan::FromDays(7), TimeSpan::FromDays(5));
    static void PassDays(double days) { Calendar::Pass(TimeSpan::FromDays(days)); }
};

TEST_F(SeasonsTest, AreComputedFromTheDate)
{
    // Between two seasons At gives nothing, and the index of a default Season, -1, stands for
    // that.
    const auto at = [&](DateTime moment) { return workingWeeks.At(moment).value_or(Season()).index; };
    EXPECT_EQ(at(DateTime(2023, 12, 31, 23, 59, 59)), -1);
    EXPECT_EQ(at(DateTime(2024, 1, 1)), 0);
    EXPECT_EQ(at(DateTime(2024, 1, 5, 23, 59, 59)), 0);
    EXPECT_EQ(at(DateTime(2024, 1, 6)), -1);
    EXPECT_EQ(at(DateTime(2024, 1, 8)), 1);
    EXPECT_EQ(workingWeeks.Of(4)->end, DateTime(2024, 2, 3));
    // The extremes must be refused as well, though a start computed from INT_MAX would lie far
    // outside the range of dates.
    for (const int none : {-1, INT_MIN, INT_MAX}) EXPECT_FALSE(workingWeeks.Of(none)) << none;
}

TEST_F(SeasonsTest, APlayerBeginsAndSettlesThem)
{
    Play(0.1);
    SeasonRecord record("Apples", workingWeeks);
    StrictSeasonRecord strict("Pears", workingWeeks);
    // The cast gives both pointers one type, without which the braced list would not compile. The
    // loop holds what the two kinds of record have in common; their differences follow after it.
    for (SeasonRecord* one : {&record, static_cast<SeasonRecord*>(&strict)})
    {
        EXPECT_EQ(one->PhaseNow(), MayBegin);
        EXPECT_FALSE(one->Settle());
        EXPECT_TRUE(one->Begin());
        EXPECT_EQ(one->PhaseNow(), Running);
        // From Wednesday noon to Saturday 00:00.
        EXPECT_NEAR(one->RemainTime().TotalDays(), 2.5, 0.001);
        EXPECT_EQ(one->NextIndex(0), 5);
    }
    EXPECT_TRUE(record.Begin());
    EXPECT_FALSE(strict.Begin()) << "it was begun";
    EXPECT_EQ(record.PhaseOf(*workingWeeks.Of(3)), Settled) << "whoever begins a season has done with those before";

    // Saturday, 3 February, 12:00, half a day after the end of season 4.
    PassDays(3);
    for (SeasonRecord* one : {&record, static_cast<SeasonRecord*>(&strict)})
    {
        EXPECT_EQ(one->PhaseNow(), Owing);
        EXPECT_EQ(one->Owing()->index, 4);
        EXPECT_FALSE(one->Begin()) << "none is on";
        // Season 5 starts in a day and a half, so it is out of reach for 1 and within reach for 2.
        // With 0 it was found from four and a half days away.
        EXPECT_EQ(one->NextIndex(1), -1);
        EXPECT_EQ(one->NextIndex(2), 5);
        EXPECT_TRUE(one->Settle());
        EXPECT_EQ(one->PhaseNow(), Closed);
    }
    EXPECT_FALSE(strict.Settle());

    // Monday, 19 February, the first day of season 7. Season 5 went by without being begun: the
    // plain record still owes it, the strict one counts it as closed.
    PassDays(16);
    EXPECT_EQ(record.PhaseNow(), MayBegin);
    EXPECT_EQ(record.PhaseOf(*workingWeeks.Of(5)), Owing) << "missed";
    EXPECT_EQ(strict.PhaseOf(*workingWeeks.Of(5)), Closed);
}

TEST_F(SeasonsTest, TheyCanBeNamedByTheirNumber)
{
    Play(0.1);
    SeasonRecord record("Apples", workingWeeks);
    EXPECT_EQ(record.StartOf(2), DateTime(2024, 1, 15));
    EXPECT_EQ(record.EndOf(), DateTime(2024, 2, 3));
    EXPECT_EQ(record.EndOf(INT_MAX), DateTime::MinValue());
    EXPECT_TRUE(record.Begin(2)) << "one of before";
    EXPECT_EQ(record.LastBegun(), 2);
    EXPECT_TRUE(record.Settle(2));
    EXPECT_FALSE(record.Owing());

    StrictSeasonRecord strict("Pears", workingWeeks);
    // The strict record takes only the season that is on, here 4, for beginning as for settling.
    // The plain one has just accepted season 2, which ended weeks ago.
    for (const int other : {3, 5}) EXPECT_FALSE(strict.Begin(other)) << other;
    EXPECT_TRUE(strict.Begin(4));
    for (const int other : {3, 5}) EXPECT_FALSE(strict.Settle(other)) << other;
    EXPECT_EQ(strict.PhaseNow(), Running);
    EXPECT_TRUE(strict.Settle(4));

    PassDays(3);
    EXPECT_EQ(record.EndOf(), DateTime::MinValue()) << "none is on";
}

TEST_F(SeasonsTest, ADateAheadCostsNoSeason)
{
    // Season 51 runs from 23 to 28 December, so this date, set ahead on the device, makes the
    // record begin it.
    Calendar::Set(DateTime(2024, 12, 24, 0, 0, 0, DateTime::Kind::Utc));
    SeasonRecord record("Apples", workingWeeks);
    std::vector<int> wentBack;
    record.WentBack.Add([&](int season) { wentBack.push_back(season); });
    record.Begin();
    EXPECT_EQ(record.LastBegun(), 51);
    Play(0.1); // the server tells the time
    // Once the true date is known, the record falls back from 51 to 4 and reports the season it
    // went back to. Season 4 counts as running, and a week later it is owed like one begun in the
    // ordinary way.
    EXPECT_THAT(wentBack, ElementsAre(4));
    EXPECT_EQ(record.PhaseNow(), Running);
    PassDays(7);
    EXPECT_TRUE(record.Owing());
    record.Settle();
    EXPECT_EQ(record.PhaseNow(), MayBegin);
}

TEST_F(SeasonsTest, WithoutTheServerADateAheadBeginsNothingTwice)
{
    // The record is written straight into the preferences, as if season 51 had been begun earlier.
    // There is no Play here, so the clock stays unconfirmed.
    PlayerPrefsHelper::SetInt("Apples_LastStartedSeasonIndex", 51);
    PlayerPrefsHelper::SetInt("Apples_LastEndedSeasonIndex", 50);
    Calendar::Set(DateTime(2024, 1, 31, 0, 0, 0, DateTime::Kind::Utc));
    SeasonRecord record("Apples", workingWeeks);
    EXPECT_EQ(record.PhaseNow(), Running) << "what he has bought for it is still his";
    record.Begin();
    EXPECT_EQ(PlayerPrefsHelper::GetInt("Apples_LastStartedSeasonIndex"), 51) << "only the server's clock takes it back";
}

TEST_F(SeasonsTest, OneThatHasBegunGoesOnAfterAFlightWest)
{
    Play(0.1);
    SeasonRecord record("Apples", workingWeeks);
    PassDays(4.6); // it is Monday, 02:24
    record.Begin();
    // Season 5 is only 2 hours and 24 minutes old, so eight hours back the local date is before
    // its start. The record must go by what was begun, or the player would drop out of a running
    // season.
    Calendar::SetZone(TimeSpan::FromHours(-8));
    EXPECT_EQ(record.PhaseNow(), Running);
    EXPECT_FALSE(record.Owing());
    EXPECT_EQ(record.CurrentIndex(), 5);
}

TEST_F(SeasonsTest, ACountClimbsALadder)
{
    // The goals add up: the steps are reached at 10, 30 and 60. At 60 all three are done, so
    // StepAt gives 3, while the step on show stays at the last one, 2.
    const RewardLadder ladder{{{10, {}}, {20, {}}, {30, {}}}};
    const int cases[][3] = {{-5, 0, 0}, {0, 0, 0}, {9, 0, 0}, {10, 1, 1}, {29, 1, 1}, {30, 2, 2}, {60, 3, 2}, {99, 3, 2}};
    for (const auto& [count, step, shown] : cases)
    {
        EXPECT_EQ(ladder.StepAt(count), step) << count;
        EXPECT_EQ(ladder.ShownStepAt(count), shown) << count;
    }
    // A tier outside the ladder, above or below, falls back to the first, whose goal is 10.
    for (const auto& [tier, goal] : {std::pair(2, 30), {3, 10}, {-1, 10}}) EXPECT_EQ(ladder.GetTier(tier).goal, goal) << tier;
    EXPECT_EQ(ladder.GoalBefore(2), 30);
    EXPECT_EQ(ladder.TotalGoal(), 60);
    EXPECT_EQ(RewardLadder().ShownStepAt(3), 0);
}

TEST_F(SeasonsTest, OfOverlappingEditionsTheLaterIsPlayed)
{
    Play(0.1);
    const Seasons days = Seasons::Every(DateTime(2024, 1, 1), TimeSpan::FromDays(1), TimeSpan::FromDays(1));
    const auto first = New<SeasonSet>("First", days, DateTime(2024, 1, 1), DateTime(2024, 2, 2));
    const auto second = New<SeasonSet>("Second", days, DateTime(2024, 2, 1), DateTime(2024, 2, 3));
    SeasonSets sets("Fair", {first, second});
    std::vector<int> begun;
    second->Season.HasBegun.Add([&](int season) { begun.push_back(season); });

    EXPECT_FALSE(sets.IsActivated());
    EXPECT_TRUE(sets.HasAvailableSeason());
    sets.Activate();
    EXPECT_EQ(sets.Playing(), first.Get());
    EXPECT_EQ(first->SeasonCount(), 31);

    // On 1 February both editions have days left. The first counts as expired because the second
    // has taken over, and Activate begins the second with season 31, the 32nd day of the year.
    PassDays(1);
    EXPECT_TRUE(sets.IsExpired());
    sets.Activate();
    EXPECT_EQ(sets.PlayingNumber(), 2);
    EXPECT_FALSE(sets.IsExpired());
    EXPECT_THAT(begun, ElementsAre(31));

    // By 8 February both editions are over, so after the Reset there is nothing for Activate to
    // choose.
    PassDays(7);
    EXPECT_FALSE(sets.HasAvailableSeason());
    sets.Reset();
    EXPECT_EQ(second->Season.LastBegun(), -1);
    sets.Activate();
    EXPECT_FALSE(sets.IsActivated()) << "none is on";
}

// ---- quests

struct Picked : QuestParameter
{
    explicit Picked(int count) : count(count) {}
    int count;
};

// Adds what a Picked carries, which may be negative, and asks for a reset on a parameter of
// another type.
struct PickQuest : Quest
{
    using Quest::Quest;
    int Goal() const override { return 10; }
    int GetProgressIncreased(const QuestParameter& parameter) const override
    {
        const auto* const picked = GetParameterType<Picked>(parameter);
        return picked ? picked->count : 0;
    }
    bool NeedToResetProgress(const QuestParameter& parameter) const override { return !dynamic_cast<const Picked*>(&parameter); }
};

struct Garden : QuestController
{
    using QuestController::QuestController;
    const std::vector<Ref<Quest>> all{New<PickQuest>("A"), New<PickQuest>("B"), New<PickQuest>("C")};
    std::vector<int> varied;

    const std::vector<Ref<Quest>>& AllQuests() const override { return all; }
    // Keeps what it was given, so that the test can see which quests were handed over. The first
    // draw gives C and A, a later one only B, which makes the two seasons easy to tell apart.
    std::vector<int> DrawQuests(const std::vector<int>& previous) override
    {
        varied = previous;
        return previous.empty() ? std::vector{2, 0} : std::vector{1};
    }
};

TEST_F(SeasonsTest, QuestsOweTheirRewardsUntilTheyAreClaimed)
{
    Play(0.1);
    Garden garden("Garden", workingWeeks);
    int told = 0;
    garden.OnQuestProgressAdvanced.Add([&] { ++told; });
    garden.TryUpdateProgress(Picked(5));
    EXPECT_EQ(told, 0) << "nothing has begun";

    garden.TryResetAndLoadNewSeason();
    PlayerPrefsHelper::DeleteKey("Garden.GardenSeasonSet_SeasonSet_PlayingSeasonSetNumber");
    EXPECT_TRUE(garden.IsActivated()) << "also on his other phone, to which the number does not travel";
    const Ref<Quest> quest = garden.Assigned().at(0);
    EXPECT_EQ(quest, garden.all[2]);
    // Progress stays between 0 and the goal: 5 - 9 stops at 0, and 8 + 5 stops at 10. Having
    // reached 10, it no longer falls, even by -3.
    const int steps[][2] = {{8, 8}, {-3, 5}, {-9, 0}, {8, 8}, {5, 10}, {-3, 10}};
    for (const auto& [picked, progress] : steps)
    {
        garden.TryUpdateProgress(Picked(picked));
        EXPECT_EQ(quest->Progress(), progress) << picked;
    }
    garden.TryUpdateProgress(QuestParameter());
    EXPECT_EQ(quest->Progress(), 10) << "a completed quest stays completed";
    // The six picks and the plain parameter, including those that changed nothing. The pick before
    // the season began is not among them.
    EXPECT_EQ(told, 7);
    EXPECT_FALSE(quest->CanClaim(QuestProgressType::Previous)) << "he has not seen it";
    quest->ShownProgress = quest->Progress();
    EXPECT_TRUE(quest->CanClaim(QuestProgressType::Previous));

    PassDays(7);
    garden.TryResetAndLoadNewSeason();
    garden.TryUpdateProgress(Picked(5));
    // A and C took the same picks and both stand at 10. While their rewards are unclaimed, loading
    // a new season leaves the old one in place.
    EXPECT_EQ(garden.ClaimableQuestCount(), 2) << "the old season is not over yet";
    for (const int order : {0, 1}) EXPECT_TRUE(garden.Claim(order));
    EXPECT_FALSE(garden.Claim(2)) << "there are two";
    garden.TryResetAndLoadNewSeason();
    EXPECT_THAT(garden.varied, ElementsAre(2, 0));
    EXPECT_EQ(garden.Assigned().size(), 1u);
    EXPECT_EQ(quest->Progress(), 0);
}

}
