/*
 * Plays a weekday show from start to finish against a simulated calendar and checks its levels,
 * tickets, wands, gifts and treasure. Prepare blocks call the event's own logic and set stored
 * values directly, while Play blocks drive the screens with taps and waits. PlayAndKill does the
 * same but ends with the game being killed, and the following Play has to carry on from what was
 * kept. The blocks of a test share the stored records and the clock, so their order matters: a
 * date is set first, wins are booked on it, and PassDays or Pass then moves to the moment to be
 * checked.
 */
#include "game/events/daily_event/DailyEvent.h"
#include "engine/core/Calendar.h"
#include "engine/store/Store.h"
#include "foundation/utility/DateTimeExtension.h"
#include "game/app/SwitchSceneManager.h"
#include "game/badges/BadgeMediator.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/boosters/selector/CharacterBoosterSelector.h"
#include "game/events/daily_event/DailyEventLives.h"
#include "game/events/daily_event/DailyEventMainPopup.h"
#include "game/events/daily_event/spare/DailyEventRewards.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/rewards/CustomHeartController.h"
#include "game/ui/time/TextTimer.h"
#include "platform/core/Profile.h"
#include "platform/store/Wallet.h"
#include "tests/game/economy/ads/Watching.h"
#include "tests/game/economy/Owning.h"
#include "tests/GameTest.h"

namespace
{

using namespace Engine;
using Lives = DailyEventLifeController;
using Q7NPlatform::Store::Wallet;

/// 4 November 2024 is a Monday.
struct MagicShow : GameTest
{
    // Other events stay out, so that their popups don't get between the taps. A test that wants a
    // rival has to call AllowEvents again with both names, as
    // NothingElseInvitesOnTheWayBackToTheStage does.
    MagicShow() { AllowEvents({"DailyEvent"}); }

    static DailyEvent& Event() { return DailyEvent::Instance(); }

    // The default of 33 cleared levels is just enough, since the show unlocks at level 34. A
    // smaller number gives the locked show. The tutorial is marked as seen because Enter expects
    // the main popup's Play button straight after the icon.
    static void Begin(DateTime day, int cleared = 33)
    {
        Calendar::FollowFrames(day);
        PrepareCleared(cleared);
        Prepare([] { BasePopupHandler::SetHaveEverSeen("DailyEventTutorialPopup", true); });
    }
    /// As if he had won so many levels today, and had so many wands.
    static void BeginWith(DateTime day, int wins, int wands)
    {
        // Begin has to come first: the wins that Pretend sets are meant for the day that Begin
        // puts on the calendar.
        Begin(day);
        Prepare([=] { Event().Pretend(wins, wands); });
    }

    // Goes from the lobby to the first turn of the day's next level, which costs one of the show's
    // tickets. With no ticket left the last tap leads to the purchase popup instead, and the wait
    // for a turn would not be met.
    static void Enter()
    {
        WaitForLobby();
        Tap("DailyEventIcon");
        Tap("DailyEventMainPopup/Play");
        Tap("DailyEventReadyPopup/Play");
        WaitForTurn();
    }
    // Ends on the stage, not in the lobby. After the day's third win the gift popup follows, which
    // the caller has to claim.
    static void Win()
    {
        WinLevel();
        Tap("DailyEventClearPopup/Next");
        WaitFor("DailyEventMainPopup");
    }

    // Counts what the player owns of the things the treasure contains. Coins have to stay at index
    // 0: the callers check them against a range, because levels pay coins too, and compare the
    // other items exactly from index 1 on.
    static std::vector<int> Treasure()
    {
        std::vector<int> owned;
        for (const char* item : {"coin", "liner", "bomb", "rainbow", "hammer", "honey_brush", "honey_stick", "minibomb", "magic_glove"})
            owned.push_back(Wallet::GetItemCount(item));
        return owned;
    }
    // A won day is settled once neither the gift nor the treasure is still owed. Being clear is
    // not enough, because the win is booked before the rewards are claimed.
    static bool IsPaid() { return Event().IsClearToday() && !Event().OwesDayReward() && !Event().OwesTreasure(); }
    /// Does the next thing on the way to the end of the show, if there is one now.
    static void PlayOn()
    {
        // A running level comes before the buttons, as there is nothing else to do while it is the
        // player's turn.
        if (IsPlayersTurn()) return WinLevel();
        const bool isWon = Event().IsClearToday();
        // The order matters: rewards and results are dealt with before the stage below them, and
        // the lobby's icon comes last. On the stage a finished day is closed and an unfinished one
        // played on, or the loop would never get back to the lobby. One call taps at most one
        // button and does nothing if none can be tapped, so it can be repeated frame after frame.
        for (const char* button : {"DailyEventGainItemPopup/Claim", "DailyEventClearPopup/Next", "DailyEventReadyPopup/Play",
                                   isWon ? "DailyEventMainPopup/Close" : "DailyEventMainPopup/Play", "DailyEventIcon"})
            if (CanTap(button)) return Tap(button);
    }
    // Rounded, so that a gift of 15 minutes still reads 15 a few seconds after it was claimed.
    static int UnlimitedMinutes() { return int(std::lround(HeartSystemHelper::GetInfinityTimeSpan().TotalMinutes())); }
};

// Walks one player through four weeks. Five weekdays with three levels each make 15 levels a week,
// and five weeks make a block of 75.
TEST_F(MagicShow, EachWeekdayHasLevelsOfItsOwn)
{
    Begin(DateTime(2024, 11, 4, 12));
    Prepare([]
    {
        EXPECT_EQ(Event().NextLevelIndex(), 1);
        EXPECT_EQ(Event().StageName(), "001_DAILY/001_SEASON/0101");
        Event().BookWin();
        EXPECT_EQ(Event().NextLevelIndex(), 2);
        EXPECT_EQ(Event().Phase(), SeasonPhase::Running);
    });
    PassDays(7); // an unfinished day begins anew
    Prepare([]
    {
        Event().BeginDay();
        EXPECT_EQ(Event().NextLevelIndex(), 1);
        for (int win = 0; win < 5; ++win) Event().BookWin(); // there are but three
        EXPECT_TRUE(Event().IsClearToday());
        // The two surplus wins bring no second wand either.
        EXPECT_EQ(Event().MagicWandCount(), 1);
        // From noon to midnight, when Tuesday's show begins.
        EXPECT_EQ(Event().RemainTime().TotalHours(), 12);
    });
    PassDays(7); // and a finished one leads to the next week's levels
    Prepare([]
    {
        Event().BeginDay();
        EXPECT_EQ(Event().TodayClearCount(), 0);
        // One finished Monday is behind him, so he is in the second week: 15 + 1 = 16. The
        // unfinished Monday before it did not count.
        EXPECT_EQ(Event().NextLevelIndex(), 16);
        // Fifteen wins are five finished Mondays of three levels. The week index 5 wraps round to
        // 0, which gives level 1 again.
        PlayerPrefsHelper::SetInt("DailyEventClear_Monday", 15);
        EXPECT_EQ(Event().NextLevelIndex(), 1) << "after five weeks the same ones come";
        PlayerPrefsHelper::SetInt("DailyEvent_SeasonIndex", 3);
        // Three blocks of 75 lie before this one: 3 * 75 + 1 = 226. There are four blocks, so
        // index 4 in the next step wraps round to the first.
        EXPECT_EQ(Event().NextLevelIndex(), 226);
        PlayerPrefsHelper::SetInt("DailyEvent_SeasonIndex", 4);
        EXPECT_EQ(Event().NextLevelIndex(), 1);
    });
    PassDays(5); // a Saturday
    Prepare([]
    {
        EXPECT_EQ(Event().Phase(), SeasonPhase::Closed);
        // Twelve hours are left of Saturday, and 24 of Sunday.
        EXPECT_EQ(Event().RemainTime().TotalHours(), 36);
    });
    PassDays(6);
    Prepare([]
    {
        // With two wins recorded, the one booked next finishes Friday. The time left therefore
        // runs to the next show: 12 hours of Friday and 48 of the weekend.
        PlayerPrefsHelper::SetInt("DailyEventClear_Friday", 2);
        Event().BookWin();
        EXPECT_EQ(Event().RemainTime().TotalHours(), 60) << "on a Friday, the next show is on Monday";
        // Monday's 15 wins set above still give week 5. The week index itself is not wrapped
        // round, only the level chosen from it.
        EXPECT_EQ(Event().PlayingOn(DailyEvent::Monday).weekIndex, 5) << "what Friday has won is none of Monday's";
    });
}

// The numbers go into a set, so a level listed twice would make it smaller than 4 * 75 = 300. Each
// number must then also lead to a level that can be played.
TEST_F(MagicShow, EveryDayOfEachSeasonHasItsThreeLevels)
{
    Begin(DateTime(2024, 11, 9, 12)); // a Saturday: nothing opens by itself
    Play([]
    {
        WaitForLobby();
        std::set<int> numbers;
        for (int season = 0; season < DailyEvent::SeasonCount; ++season)
            for (const DailyEvent::Case& level : DailyEvent::GetCases(season)) numbers.insert(level.Number());
        EXPECT_EQ(numbers.size(), 300u);
        for (const int number : numbers) EXPECT_TRUE(Custom::PlayPageParam::Of(Custom::LevelPlayMode::DailyEvent, number)) << number;
    });
}

// Replaces chance with a count from 0 to 99. The expected counts add up to 100, so over a range of
// 100 each value is drawn once and an item comes up exactly as often as its weight says.
TEST_F(MagicShow, ARewardIsDrawnByItsWeight)
{
    const auto ids = [](const DailyEventRewards::Portions& portions)
    {
        std::map<std::string, int> counts;
        for (int drawn = 0; drawn < 100; ++drawn)
            ++counts[DailyEventRewards::GetRandomByPortions(portions, [drawn](int end) { return drawn % end; }).itemId];
        return counts;
    };
    Prepare([&]
    {
        EXPECT_EQ(ids(DailyEventRewards::WeekRewards()), (std::map<std::string, int>{{"liner", 40}, {"bomb", 40}, {"rainbow", 20}}));
        EXPECT_EQ(
            ids(DailyEventRewards::DayOfWeekRewards()),
            (std::map<std::string, int>{
                {"liner", 30}, {"bomb", 30}, {"rainbow", 17}, {"hammer", 10}, {"honey_brush", 5}, {"honey_stick", 5}, {"minibomb", 3}}));
    });
}

// Reads the rewards from JSON, where the weekday and the level's place in the day are part of the
// key. The index arrives as a string and is read as a number.
TEST_F(MagicShow, ASeasonsRewardsCanBeWrittenDown)
{
    Prepare([]
    {
        DailyEventData data;
        FromJson(data, ParseJson(R"({"seasonDatas": [
            {"indexString": "7",
             "tuesday2ndRewards": [{"item": "liner", "countOrTime": 2}, {"item": "heart_infinity", "countOrTime": 30}],
             "fridayClearRewards": [{"item": "coin", "countOrTime": 100}]}]})"));
        const DailyEventSeasonData& season = data.seasonDatas.at(0);
        EXPECT_EQ(season.Index(), 7);
        EXPECT_EQ(season.GetRewards(DailyEvent::Tuesday, 2), (RewardInfos{RewardInfo::Line(2), RewardInfo::HeartInfinite(30)}));
        EXPECT_EQ(season.GetClearRewards(DailyEvent::Friday), RewardInfos{RewardInfo::Coin(100)});
        // Levels 1 and 3 have no entry in the JSON, and 0 and 4 lie outside the day's three. Both
        // cases give an empty list rather than an error, and so does Sunday, which has no show.
        for (const int level : {0, 1, 3, 4}) EXPECT_TRUE(season.GetRewards(DailyEvent::Tuesday, level).empty()) << level;
        EXPECT_TRUE(season.GetClearRewards(DailyEvent::Sunday).empty());
    });
}

// The local date can go back a day and forward again. BeginDay is called on both dates, and
// neither call may take the change for a new day and clear the win booked on the 6th.
TEST_F(MagicShow, AFlightWestTakesNoWonLevelAway)
{
    Begin(DateTime(2024, 11, 6, 1));
    Prepare([]
    {
        Event().BeginDay();
        Event().BookWin();
    });
    for (const DateTime local : {DateTime(2024, 11, 5, 22), DateTime(2024, 11, 6, 2)})
    {
        Calendar::FollowFrames(local);
        Prepare([] { Event().BeginDay(); });
    }
    Prepare([] { EXPECT_EQ(Event().TodayClearCount(), 1); });
}

// Twelve calendar days from a Monday hold ten weekdays: days 0 to 4 and 7 to 11. The treasure is
// therefore due on day 11, a Friday.
TEST_F(MagicShow, TenWonDaysBringATreasureAndTheNextLevels)
{
    Begin(DateTime(2024, 11, 4, 12));
    for (int day = 0; day < 12; ++day)
    {
        Prepare([=]
        {
            Event().BeginDay();
            // Leaves this block only. The loop still goes on to PassDays, so the weekend passes
            // without wins.
            if (Event().Phase() != SeasonPhase::Running) return; // it is the weekend
            for (int win = 0; win < 3; ++win) Event().BookWin();
            EXPECT_EQ(Event().OwesTreasure(), day == 11);
            EXPECT_EQ(Event().OwesDayReward(), true);
            // Removes the gift owed for this day. If it stayed, the next day's check could pass on
            // the old gift without a new one having been earned.
            PlayerPrefsHelper::DeleteKey("DailyEvent_OwedDayRewards");
        });
        PassDays(1);
    }
    PassDays(2);
    Prepare([]
    {
        Event().BeginDay();
        EXPECT_EQ(Event().MagicWandCount(), 0);
        // The second block starts at 75 + 1. The ten wands move him on after two weeks, though the
        // first block has levels for five.
        EXPECT_EQ(Event().NextLevelIndex(), 76);
    });
}

// The show has two tickets, and one comes back every 60 minutes. Spending the second must not
// restart the countdown of the first: after ten minutes 50 are left, not 60.
TEST_F(MagicShow, ItsLevelsCostTicketsOfTheirOwn)
{
    Begin(DateTime(2024, 11, 4, 12));
    Prepare([]
    {
        Lives& lives = Lives::Instance();
        EXPECT_EQ(lives.GetGainFullHeartTime(), PlayerPrefsHelper::Now()) << "they are full";
        lives.UseHeart(1);
        EXPECT_EQ(lives.GetCurrentHeartCount(), 1);
        EXPECT_EQ(lives.GetRemainGainHeartTimeSpan().TotalMinutes(), 60);
    });
    Pass(TimeSpan::FromMinutes(10));
    Prepare([]
    {
        Lives::Instance().UseHeart(1);
        EXPECT_FALSE(Lives::Instance().IsAnyHeart());
        EXPECT_EQ(Lives::Instance().GetRemainGainHeartTimeSpan().TotalMinutes(), 50) << "the countdown goes on";
    });
    Calendar::FollowFrames(DateTime(2024, 10, 7, 12)); // the clock is set back
    // The stored time now lies weeks ahead. The wait shown is held to one full interval, so a
    // clock set back can't lock the player out for a month.
    Prepare([] { EXPECT_EQ(Lives::Instance().GetRemainGainHeartTimeSpan().TotalMinutes(), 60); });
    // The first ticket was spent at noon, so by 13:01 one is back, and the second is not due
    // before 14:00. Enter then spends the one he has.
    Calendar::FollowFrames(DateTime(2024, 11, 4, 13, 1));
    Play([]
    {
        WaitForLobby();
        WaitUntil([] { return Lives::Instance().GetCurrentHeartCount() == 1; });
        Enter();
        EXPECT_EQ(Lives::Instance().GetCurrentHeartCount(), 0);
        // Puts the next ticket's time at this very moment while the count is still 0. The check
        // has to notice the ticket that is due instead of offering one for sale.
        Store::Main().SetString(Lives::NextGainDateKey, Q7NModule::Utility::ToExactString(PlayerPrefsHelper::Now()));
        EXPECT_TRUE(Lives::Instance().HasAnyOrOffers()) << "nobody pays for one that is due";
    });
}

// Starts on a Tuesday with one win. Tuesday's levels are 4 to 6, so the next one is 5. Winning
// gives the ticket back, which is why the count goes from 1 to 2 again.
TEST_F(MagicShow, ThreeWonLevelsBringTheGiftAndAWand)
{
    BeginWith(DateTime(2024, 11, 5, 12), 1, 0);
    Play([]
    {
        Enter();
        EXPECT_EQ(Custom::CurrentGameData::LevelIndex(), 5);
        EXPECT_EQ(Lives::Instance().GetCurrentHeartCount(), 1);
        // Taken during the level, to show at the end that the show has left the ordinary hearts
        // alone.
        const int hearts = HeartSystemHelper::GetCurrentHeartCount();
        Shoot("events/daily_level");
        Win();
        EXPECT_EQ(Lives::Instance().GetCurrentHeartCount(), 2);
        Tap("DailyEventMainPopup/Play"); // and on with the next
        Tap("DailyEventReadyPopup/Play");
        WaitForTurn();
        EXPECT_EQ(Custom::CurrentGameData::LevelIndex(), 6);
        Win();
        // The third win alone brings nothing yet: the 15 minutes without limit start when the gift
        // is claimed.
        EXPECT_EQ(UnlimitedMinutes(), 0);
        WaitFor("DailyEventGainItemPopup");
        Wait(2.5);
        Shoot("events/daily_reward");
        Tap("DailyEventGainItemPopup/Claim");
        WaitUntil([] { return CanTap("DailyEventMainPopup/Close"); });
        Shoot("events/daily_won");
        EXPECT_EQ(TextOf("DailyEventMainPopup/Wands/Bar"), "1/10");
        EXPECT_EQ(UnlimitedMinutes(), 15);
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), hearts);
        PressBack();
        WaitForLobby();
        EXPECT_FALSE(IsShown("DailyEventIcon")) << "until tomorrow";
        EXPECT_EQ(DynamicThemeHelper::CurrentTheme(), DynamicThemeHelper::Theme::Normal);
        Tap("EventTab");
        WaitFor("DailyEventWidget").Get<EventWidget>()->OnClickOpen();
        WaitFor("DailyEventMainPopup/Won"); // it can still be looked at
    });
}

// Starts two wins and nine wands in, so a single level brings both the gift and the treasure.
// Wherever the game dies after that win, the next start must pay what is still owed, and pay it
// once.
TEST_F(MagicShow, TheTenthWandBringsTheTreasureOnceWheneverTheGameIsKilled)
{
    const std::pair<const char*, Script> moments[]{{"as the level is won",
                                                    []
    {
        WinLevel();
        WaitUntil([] { return Event().OwesDayReward(); });
        // Gives the game time to write down the win. Killed sooner, it might start again without
        // it, and this case is about a reward that is owed.
        Step(2); // it is kept
    }},
                                                   {"as the gift is shown",
                                                    []
    {
        Win();
        WaitFor("DailyEventGainItemPopup");
    }},
                                                   {"between gift and treasure", []
    {
        Win();
        Tap("DailyEventGainItemPopup/Claim");
        WaitUntilGone("DailyEventGainItemPopup");
    }}};
    for (const auto& [name, play] : moments)
    {
        SCOPED_TRACE(name);
        UsePhone(name);
        // A Friday.
        BeginWith(DateTime(2024, 11, 15, 12), 2, 9);
        const std::vector<int> before = PlayAndKill([play = play]
        {
            Enter();
            const std::vector<int> owned = Treasure();
            play();
            return owned;
        });
        Play([&]
        {
            WaitUntil([]
            {
                // The number of popups still to come depends on the moment of the kill, so this
                // claims whatever appears until nothing is owed.
                if (CanTap("DailyEventGainItemPopup/Claim")) Tap("DailyEventGainItemPopup/Claim");
                return CanTap("TopBar/Settings") && !Event().OwesDayReward() && !Event().OwesTreasure();
            });
            const std::vector<int> now = Treasure();
            EXPECT_GE(now[0], before[0] + 1500 + 20); // with the level's own coins
            // A treasure paid twice would bring at least 3000 coins and fail here. Paid once, it
            // leaves room for what the level itself earns.
            EXPECT_LT(now[0], before[0] + 2500);
            for (size_t item = 1; item < now.size(); ++item) EXPECT_EQ(now[item], before[item] + 1);
            EXPECT_EQ(Event().MagicWandCount(), 0);
            EXPECT_TRUE(Event().IsClearToday());
            EXPECT_EQ(PlayerPrefsHelper::GetInt("DailyEvent_SeasonIndex"), 1);
        });
    }
}

// The wands arrive while the game is already in the lobby, with no win to set off the reward. The
// tap on the icon has to find the full count, show the treasure first and leave the bar at 0.
TEST_F(MagicShow, WandsFromAnotherPhoneOpenTheBoxBeforeTheDaysFirstLevel)
{
    Begin(DateTime(2024, 11, 6, 12));
    Play([]
    {
        WaitForLobby();
        Event().Pretend(0, DailyEvent::WeekCount);
        Tap("DailyEventIcon");
        Tap("DailyEventGainItemPopup/Claim");
        WaitUntilGone("DailyEventGainItemPopup");
        Wait(0.5);
        EXPECT_FALSE(IsShown("DailyEventMainPopup/Light")) << "today nothing is won yet";
        EXPECT_EQ(TextOf("DailyEventMainPopup/Wands/Bar"), "0/10");
        Tap("DailyEventMainPopup/Play");
        WaitFor("DailyEventReadyPopup");
    });
}

/// On each of them two levels are in his records, the third he plays, and the game dies on the way, each day a little later.
TEST_F(MagicShow, TenWeekdaysBringTenGiftsAndOneTreasureThoughTheGameKeepsDying)
{
    // Day 1 is a Monday and day 10 the Friday of the following week.
    Begin(DateTime(2024, 11, 4, 12));
    std::vector<int> owned;
    for (int day = 1; day <= 10; ++day)
    {
        SCOPED_TRACE(fmt::format("day {}", day));
        Prepare([]
        {
            Event().BeginDay();
            for (int win = 0; win < 2; ++win) Event().BookWin();
        });
        PlayAndKill([day]
        {
            // Day 1 is cut off at 6 seconds and day 10 at 33, so the kills fall on different steps
            // between the lobby and the last reward. A day that is paid sooner ends its loop
            // early.
            const double end = 3 + 3 * day;
            while (Frame.Time < end && !IsPaid()) Step(), PlayOn();
        });
        // The script copies the previous day's counts, and its result replaces them. On day 1 they
        // are empty, so there is nothing to compare with yet.
        owned = Play([=]
        {
            WaitUntil([]
            {
                PlayOn();
                return IsPaid() && CanTap("TopBar/Settings");
            });
            EXPECT_EQ(Event().MagicWandCount(), day % 10);
            // A second gift of 15 minutes would take it above 15. The lower bound leaves room for
            // the time spent getting back to the lobby.
            EXPECT_THAT(UnlimitedMinutes(), testing::AllOf(testing::Gt(9), testing::Le(15))) << "one gift";
            std::vector<int> now = Treasure();
            const int treasures = day == 10;
            // On day 10 the treasure's 1500 coins are taken off first. What remains is the level's
            // own pay, so the same bounds fit all ten days.
            if (!owned.empty()) EXPECT_THAT(now[0] - owned[0] - 1500 * treasures, testing::AllOf(testing::Ge(20), testing::Lt(1000)));
            for (size_t item = 1; item < owned.size(); ++item) EXPECT_EQ(now[item], owned[item] + treasures);
            return now;
        });
        // Days 5 and 10 are Fridays, and three days later it is Monday.
        PassDays(day % 5 == 0 ? 3 : 1);
    }
    Prepare([]
    {
        Event().BeginDay();
        EXPECT_EQ(Event().NextLevelIndex(), 76) << "the next block";
    });
}

TEST_F(MagicShow, TestersWinOnTheStageWithButtonsThatAreFoldedAway)
{
    BeginWith(DateTime(2024, 11, 6, 12), 2, 0);
    Play([]
    {
        // The stage has to exist and have finished its movements. Find gives nothing while it is
        // closed, hence the check before Get.
        const auto isAtRest = []
        {
            const auto stage = Find("DailyEventMainPopup");
            return stage && stage->Get<DailyEventMainPopup>()->IsAtRest();
        };
        WaitForLobby();
        Tap("DailyEventIcon");
        WaitUntil(isAtRest);
        EXPECT_FALSE(IsShown("Testers/Show")) << "to others";
        Tap("DailyEventMainPopup/Close");
        WaitForLobby();
        BecomeTester();
        Tap("DailyEventIcon");
        WaitUntil(isAtRest);
        EXPECT_FALSE(IsShown("Testers/Clear"));
        Tap("Testers/Show");
        Tap("Testers/ClearAll");
        WaitUntil(isAtRest);
        Tap("Testers/Clear");
        Tap("DailyEventGainItemPopup/Claim");
        // The gift and the treasure use a popup of the same name. Without this wait the second
        // Claim could meet the first popup while it is still closing.
        WaitUntilGone("DailyEventGainItemPopup");
        Tap("DailyEventGainItemPopup/Claim"); // the tenth wand's
        WaitUntil(isAtRest);
        EXPECT_TRUE(Event().IsClearToday());
        EXPECT_EQ(TextOf("DailyEventMainPopup/Wands/Bar"), "0/10");
        // The day was complete, so another win opens the same weekday's following week and counts
        // as its first.
        Tap("Testers/Clear");
        EXPECT_EQ(Event().TodayClearCount(), 1) << "of the weekday's next week";
    });
}

// A level started on Friday belongs to Friday, even if the clock says Saturday when it is won and
// the game was killed in between. Two minutes are left when it starts, and seven pass.
TEST_F(MagicShow, WhatIsWonAfterMidnightCountsForTheDayBefore)
{
    BeginWith(DateTime(2024, 11, 8, 23, 58), 2, 3);
    PlayAndKill([]
    {
        WaitForLobby();
        Tap("DailyEventIcon");
        Tap("DailyEventMainPopup/Play");
        Tap("DailyEventReadyPopup/Play");
        Pass(TimeSpan::FromMinutes(7)); // while it loads it is Saturday
        WaitForTurn();
        EXPECT_EQ(Event().DayOfWeek(), DailyEvent::Friday);
    });
    Play([]
    {
        // The game comes back in the level itself and not in the lobby, so there is no icon to
        // tap.
        WaitForTurn();
        Win();
        Tap("DailyEventGainItemPopup/Claim");
        WaitForLobby(); // on a Saturday the stage closes by itself
        // Three wands before and one for Friday. Had the win been counted for Saturday, when there
        // is no show, there would be no fourth.
        EXPECT_EQ(Event().MagicWandCount(), 4);
        EXPECT_EQ(Event().Phase(), SeasonPhase::Closed);
    });
}

// Here the day after is a show day too. The finished stage must then announce the new show instead
// of counting down to it.
TEST_F(MagicShow, WhoWinsAfterMidnightReadsThatTheNextIsOpen)
{
    BeginWith(DateTime(2024, 11, 6, 23, 58), 2, 3);
    Play([]
    {
        WaitForLobby();
        Tap("DailyEventIcon");
        Tap("DailyEventMainPopup/Play");
        Tap("DailyEventReadyPopup/Play");
        Pass(TimeSpan::FromMinutes(7));
        WaitForTurn();
        Win();
        Tap("DailyEventGainItemPopup/Claim");
        WaitUntil([] { return TextOf("Won/Board") == "Wednesday's show is won! The next one has begun."; }); // and no clock
        Wait(1);
        Shoot("events/magic_show_after_midnight");
    });
}

// Ten minutes before midnight he loses and is led back to the stage. Fifteen minutes later it
// stands for a day that is over, and it has to close without a tap.
TEST_F(MagicShow, AStageThatTheLobbyHasOpenedClosesWithItsDay)
{
    Begin(DateTime(2024, 11, 6, 23, 50));
    Play([]
    {
        Enter();
        LoseLevel();
        // The first tap brings up a warning about what giving up costs, and the second one gives
        // up.
        Tap("ContinuePopup/Close");
        Tap("ContinuePopup/Close");
        Tap("FailPopup/Close");
        WaitFor("DailyEventMainPopup");
        Pass(TimeSpan::FromMinutes(15));
        WaitUntilGone("DailyEventMainPopup");
        WaitForLobby();
    });
}

// Two spent tickets need two hours to come back, so three are enough. The purchase popup is open
// all the while and has to take back its offer by itself.
TEST_F(MagicShow, WhoseTicketsHaveComeBackIsOfferedNoVideoForOne)
{
    Begin(DateTime(2024, 11, 6, 12));
    Prepare([]
    {
        Own("coin", 100);
        Lives::Instance().UseHeart(2);
    });
    Play([]
    {
        WaitForLobby();
        WaitForAVideo();
        Tap("DailyEventIcon");
        Tap("DailyEventMainPopup/Play");
        WaitFor("DailyEventLifePurchasePopup/Video");
        Pass(TimeSpan::FromHours(3));
        WaitUntilGone("DailyEventLifePurchasePopup/Video");
        EXPECT_TRUE(IsShown("DailyEventLifePurchasePopup/Guide"));
    });
}

// The win leads to the stage once. After he closes it, no popup may be left, and the flag of the
// won level must be down, since a later loading screen would read it.
TEST_F(MagicShow, WhoLeavesTheStageAfterAWinIsNotLedBackToIt)
{
    Begin(DateTime(2024, 11, 6, 12));
    Play([]
    {
        Enter();
        Win();
        Tap("DailyEventMainPopup/Close");
        WaitForLobby();
        EXPECT_EQ(PopupUtility::CurrentPopupCount(), 0);
        EXPECT_FALSE(SwitchSceneManager::levelPageParameters->isCleared) << "or a cup's loading screen would cheer";
    });
}

TEST_F(MagicShow, ALostLevelLeadsBackToTheShow)
{
    Begin(DateTime(2024, 11, 6, 12));
    Play([]
    {
        WaitForLobby();
        Shoot("events/daily_icon");
        Tap("EventTab");
        Wait(0.5);
        Shoot("events/daily_tile");
        Tap("HomeTab");
        Enter();
        LoseLevel();
        Tap("ContinuePopup/Close");
        WaitFor("ContinuePopup/Warning");
        EXPECT_TRUE(IsShown("ContinuePopup/DailyEventLifeStatusBar"));
        Wait(1);
        Shoot("events/daily_warning");
        Tap("ContinuePopup/Close");
        Tap("FailPopup/Retry");
        // The title counts within the day. On a Wednesday this is level 7 of the week, after three
        // for Monday and three for Tuesday.
        EXPECT_EQ(TextOf("DailyEventReadyPopup/Panel/Title"), "Level 1");
        Tap("DailyEventReadyPopup/Play");
        WaitForTurn();
        LoseLevel();
        Tap("ContinuePopup/Close");
        Tap("ContinuePopup/Close");
        Tap("FailPopup/Retry");
        Tap("DailyEventReadyPopup/Play");
        WaitFor("DailyEventLifePurchasePopup"); // both tickets are gone
        Tap("DailyEventLifePurchasePopup/Buy");
        // Buying fills up both tickets, not just the one that was needed.
        EXPECT_EQ(Lives::Instance().GetCurrentHeartCount(), 2);
        Tap("DailyEventReadyPopup/Close");
        Tap("DailyEventMainPopup/Close");
        WaitForLobby();
    });
}

TEST_F(MagicShow, NothingElseInvitesOnTheWayBackToTheStage)
{
    AllowEvents({"DailyEvent", "MerrikRush"});
    Begin(DateTime(2024, 11, 6, 12), 60);
    Play([]
    {
        Enter();
        LoseLevel();
        Tap("ContinuePopup/Close");
        Tap("ContinuePopup/Close");
        Tap("FailPopup/Close");
        // Stops at whichever comes first. If it waited for the stage alone, a wrong invitation
        // would show up only as a timeout and not as the failed check below.
        WaitUntil([] { return PopupUtility::IsOpening<DailyEventMainPopup>() || IsShown("HeroRushJoinPopup"); });
        EXPECT_FALSE(IsShown("HeroRushJoinPopup"));
    });
}

// He has seen the stage under an older install version, and some other invitation is already
// waiting. The first return to the lobby must leave the stage closed, and the second must open it.
TEST_F(MagicShow, WhoKnewItBeforeAnUpdateIsInvitedAgainEvenIfSomethingElseComesFirst)
{
    Begin(DateTime(2024, 11, 5, 12));
    Prepare([]
    {
        Vorteq::Profile::SetInstallVersion("24.1212.00");
        BasePopupHandler::SetHaveEverSeen("DailyEventMainPopup", true);
        PlayerPrefsHelper::SetString("LOBBY_INVITATION_WAITS", "SomethingElse");
    });
    Play([]
    {
        const auto winAndReturn = [](int level)
        {
            EnterLevel(level);
            WinLevel();
            Tap("ClearPopup/Next");
        };
        winAndReturn(34);
        WaitForLobby();
        EXPECT_FALSE(IsShown("DailyEventMainPopup"));
        winAndReturn(35);
        WaitFor("DailyEventMainPopup");
        Own("heart", 0);
        Tap("DailyEventMainPopup/Close");
        WaitForLobby(); // nor is he told then that the show needs no lives
    });
}

/// The show's own levels begin at 1.
TEST_F(MagicShow, WhomThePlayerHasMetOnTheMapComesAlong)
{
    // With 120 map levels cleared he has met the friend, while the show's level number is far
    // lower. Who may come along has to be judged by the map and not by that number.
    Begin(DateTime(2024, 11, 6, 12), 120);
    Play([]
    {
        WaitForLobby();
        Tap("DailyEventIcon");
        Tap("DailyEventMainPopup/Play");
        CharacterBoosterSelector& friends = *WaitFor("DailyEventReadyPopup").GetBelow<CharacterBoosterSelector>();
        // SelectByIndex takes a place in the list and not the character's own index, so the place
        // is looked up first.
        const int place =
            int(std::ranges::find(friends.BoosterIndexes, Custom::CustomCharacterBoosterIndex::Green) - friends.BoosterIndexes.begin());
        friends.SelectByIndex(place, CharacterBoosterSelector::DirectionInput::Instant);
        Tap("DailyEventReadyPopup/Play");
        WaitForTurn();
        EXPECT_EQ(CharacterBoosterHelper::SelectedBoosterIndex(), Custom::CustomCharacterBoosterIndex::Green);
    });
}

// Looking at the stage clears the badge for that day only. It returns at 00:03 on Friday and goes
// on Saturday, when there is no show, both while the lobby stays open.
TEST_F(MagicShow, ANewShowIsNewsUntilTheWeekend)
{
    Begin(DateTime(2024, 11, 7, 23, 58));
    Play([]
    {
        const auto isNews = [] { return BadgeMediator::HasBadge(BadgeTypeImpl::RedDot, BadgeMediator::BadgeType::DailyEvent); };
        WaitForLobby();
        Tap("DailyEventIcon");
        Tap("DailyEventMainPopup/Close");
        EXPECT_FALSE(isNews());
        Pass(TimeSpan::FromMinutes(5));
        WaitUntil(isNews);
        PassDays(1);
        WaitUntil([&] { return !isNews(); });
    });
}

// Twenty cleared levels are too few for the show. The lock must explain itself on a weekend,
// through the event tab, and on a show day, through the icon.
TEST_F(MagicShow, BelowItsLevelItTellsWhenItOpens)
{
    Begin(DateTime(2024, 11, 2, 12), 20); // a Saturday
    Play([]
    {
        WaitForLobby();
        Tap("EventTab");
        WaitFor("DailyEventWidget").Get<EventWidget>()->OnClickOpen();
        WaitFor("DailyEventInfoPopup/Lock");
        // From Saturday noon to Monday's midnight. The tolerance of 0.1 hours, six minutes, covers
        // the time the test has taken so far.
        EXPECT_NEAR(CountdownText::Ends.Call("Weekday", "Monday")->TotalHours(), 36, 0.1);
        EXPECT_LE(*CountdownText::Ends.Call("Weekday", "Saturday"), TimeSpan()) << "it is on";
    });
    PassDays(2);
    Play([]
    {
        WaitForLobby();
        Tap("DailyEventIcon");
        // On a show day the icon is there even for a locked player, but it leads to the
        // explanation and not to the stage.
        EXPECT_TRUE(IsShown("DailyEventInfoPopup/Lock"));
        Tap("DailyEventInfoPopup/Close");
        WaitForLobby();
        Tap("EventTab");
        EXPECT_EQ(TextOf("DailyEventWidget/Lock"), "Unlocks at level 34");
    });
}

}
