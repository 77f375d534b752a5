/*
 * Checks the season pass from its calendar to its last payment: keys won in levels open doors,
 * plain gifts are taken there, and golden ones need the pass as well. Begin sets the clock, the
 * cleared levels and the keys, in that order; the tests then start the game, let time pass, kill
 * it or buy in the sandboxed store. Saves carry over between the starts on one phone, and UsePhone
 * gives a looped case a save of its own. Holdings before and after are compared, which shows a
 * gift that is lost or given twice.
 */
#include "engine/core/Calendar.h"
#include "engine/resources/Resources.h"
#include "game/analytics/LogHelper.h"
#include "game/app/LocalizationMediator.h"
#include "game/economy/shop/piggy_bank/PiggyBankData.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/season_pass/SeasonPassBuyPopup.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/PopupUtility.h"
#include "match3/play/PlayGameController.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "tests/game/economy/shop/Buying.h"

#include <fstream>
#include <set>

namespace
{

using namespace Engine;
using Door = PassEvent::Door;
using Q7NPlatform::Store::Wallet;

/// Behind the first door are 100 coins, and 500 behind the second, a golden one. The third has a booster.
struct SeasonPass : GameTest
{
    SeasonPass() { AllowEvents({"SeasonPass"}); }

    /// He has won so many keys, and has had the lesson.
    static void Begin(DateTime day, int keys)
    {
        // The day is set first, since a key counts for the season that runs when it is earned.
        Calendar::FollowFrames(day);
        PrepareCleared(31);
        Prepare([=]
        {
            // Without this mark the lesson would open over the steps of the tests.
            PlayerPrefsHelper::SetBool("SeasonPassDidShownTutorial", true);
            for (int i = 0; i < keys; ++i) PassEvent::Instance().EarnKey();
        });
    }
    /// From the lobby and back: the key flies into the icon, and has opened the first door.
    static void WinAKey()
    {
        // Relies on the 31 cleared levels of Begin, so 32 is the next one. It returns as soon as
        // the icon shows Open, and the caller waits for the lobby if it needs it.
        WaitForLobby();
        EnterLevel(32);
        WinLevel();
        Tap("ClearPopup/Next");
        WaitFor("SeasonPassIcon/Open");
    }
    static int Coins() { return Wallet::GetItemCount("coin"); }
    // The first four doors hold two plain gifts, 100 coins and one liner, so this pair tells
    // whether both were given, and how often.
    static std::vector<int> Owned() { return {Coins(), Wallet::GetItemCount("liner")}; }
};

// A season runs from a Friday at 8:00 to a Sunday at 17:00. The index goes up by one a month:
// September 2023 is 12, and October 2024, thirteen months later, is 25. February 2025 is the
// exception in the table and lasts from the 1st to the last second of the month.
TEST_F(SeasonPass, LastsFromTheFirstFridayOfAMonthToItsLastSunday)
{
    Prepare([]
    {
        const Seasons& dates = PassEvent::Instance().Season.Dates;
        // A moment between two seasons gives no value. A default Season takes its place, and its
        // index is -1.
        const auto at = [&](DateTime moment) { return dates.At(moment).value_or(Season()).index; };
        for (const auto& [index, start, end] : {
                 std::tuple(12, DateTime(2023, 9, 1, 8), DateTime(2023, 9, 24, 17)),
                 std::tuple(25, DateTime(2024, 10, 4, 8), DateTime(2024, 10, 27, 17)),
                 std::tuple(27, DateTime(2024, 12, 6, 8), DateTime(2024, 12, 29, 17)),
                 std::tuple(29, DateTime(2025, 2, 1, 8), DateTime(2025, 2, 28, 23, 59, 59)),
                 std::tuple(30, DateTime(2025, 3, 7, 8), DateTime(2025, 3, 30, 17)),
             })
        {
            EXPECT_EQ(dates.Of(index)->start, start) << index;
            EXPECT_EQ(dates.Of(index)->end, end) << index;
            // One second outside either bound there is no season, while both bounds themselves
            // belong to it.
            EXPECT_EQ(at(start.AddSeconds(-1)), -1) << index;
            EXPECT_EQ(at(start), index);
            EXPECT_EQ(at(end), index) << "the last moment belongs to it";
            EXPECT_EQ(at(end.AddSeconds(1)), -1) << index;
        }
        // Indices before the first season and far beyond the calendar give nothing, instead of a
        // date reckoned from them.
        for (const int none : {-1, 10, INT_MAX}) EXPECT_FALSE(dates.Of(none)) << none;
    });
}

// The look belongs to certain seasons and not to a month of the year: October 2024 has the Pumpkin
// Pass, but October 2023 and 2027 have the Golden Pass, and so has February 2028 after the
// Sweetheart Pass of 2025.
TEST_F(SeasonPass, FourSeasonsHaveALookOfTheirOwn)
{
    // The days go forward in time because the rounds share one save. The 1st of February is tried
    // at 9:00, since the season begins at 8:00.
    const std::pair<DateTime, const char*> names[]{
        {{2023, 8, 20}, "Summer Pass"},  {{2023, 10, 10}, "Golden Pass"},      {{2024, 9, 10}, "Golden Pass"},
        {{2024, 10, 8}, "Pumpkin Pass"}, {{2024, 11, 5}, "Golden Pass"},       {{2024, 12, 10}, "Winter Pass"},
        {{2025, 1, 10}, "Golden Pass"},  {{2025, 2, 1, 9}, "Sweetheart Pass"}, {{2027, 10, 4}, "Golden Pass"},
        {{2028, 2, 10}, "Golden Pass"},
    };
    for (const auto& [day, name] : names)
    {
        Begin(day, 0);
        // The names of a structured binding are copied into captures of their own, because a
        // lambda cannot capture them directly before C++20.
        Prepare([day = day, name = name]
        {
            LocalizationMediator::Initialize();
            // This has to come before the key: as long as an older season is unsettled, the pass
            // still speaks of that one.
            PassEvent::Instance().Settle(); // the one before it
            PassEvent::Instance().EarnKey();
            EXPECT_EQ(Localized(PassEvent::Instance().KeyOf("SeasonPass")), name) << day.ToString();
        });
    }
}

TEST_F(SeasonPass, KeysOpenDoorsAndThePassTheGoldenOnes)
{
    Begin(DateTime(2024, 11, 4, 12), 0);
    Play([]
    {
        WaitForLobby();
        PassEvent& pass = PassEvent::Instance();
        pass.EarnKey();
        // Doors are numbered from 0 here. One key reaches door 0; the second reaches door 1, which
        // is golden and stays shut without the pass.
        EXPECT_EQ(pass.StateOf(0), Door::Ready);
        EXPECT_EQ(pass.StateOf(1), Door::Ahead);
        pass.EarnKey();
        EXPECT_EQ(pass.StateOf(1), Door::NeedsPass);
        EXPECT_TRUE(pass.Take({1}).empty());

        // Counted before the first gift, so the 100 behind door 0 and the 500 behind door 1 make
        // the 600 expected below.
        const int coins = Coins();
        EXPECT_FALSE(pass.Take({0}).empty());
        for (const int door : {0, -1, 99}) EXPECT_TRUE(pass.Take({door}).empty()) << "taken, or not there: " << door;
        pass.AddPass();
        EXPECT_FALSE(pass.Take({1}).empty());
        EXPECT_EQ(Coins(), coins + 600);

        // One damaged number closes neither the pass nor the doors beside it.
        PlayerPrefsHelper::SetString("PremiumPassTierRecord_26", "1,2,oops");
        // These are more keys than the ladder asks for, and Keys stops at its total goal.
        for (int i = 0; i < 300; ++i) pass.EarnKey();
        EXPECT_EQ(pass.Keys(), pass.Ladder().TotalGoal());
        EXPECT_FALSE(pass.Take({2}).empty());
        // The number that could not be read counts as a door not taken. Taking it writes 1 in that
        // place and leaves the other two as they were. The 26 is November 2024, one after
        // October's 25.
        EXPECT_EQ(PlayerPrefsHelper::GetString("PremiumPassTierRecord_26"), "1,2,1");
        EXPECT_EQ(pass.StateOf(pass.DoorCount() - 1), Door::Ready) << "the treasure";
        pass.TakeAll();
        EXPECT_TRUE(pass.IsComplete());
    });
}

/// The first doors take 1, 1, 2 and 3 keys.
TEST_F(SeasonPass, ADoorIsReportedOnceTheKeysThatLeadJustToItAreSeen)
{
    Begin(DateTime(2024, 11, 4, 12), 0);
    Prepare([]
    {
        PassEvent& pass = PassEvent::Instance();
        std::vector<int> reported;
        pass.OnUnlock.Add([&](int door) { reported.push_back(door); });
        for (const auto& [keys, all] : {std::pair(1, std::vector{1}), {2, {1}}, {1, {1, 3}}, {0, {1, 3}}})
        {
            // The doors are reached at 1, 2, 4 and 7 keys, and the rounds see totals of 1, 3, 4
            // and 4. So 1 reports door 1, 3 has gone past door 2 and reports nothing, 4 reports
            // door 3, and the last round, without a new key, reports nothing again. The reported
            // number counts from 1.
            for (int key = 0; key < keys; ++key) pass.EarnKey();
            pass.MarkKeysAsSeen();
            EXPECT_EQ(reported, all) << pass.Keys();
        }
    });
}

TEST_F(SeasonPass, ADoorMayHaveNoGiftOrOneOfEachType)
{
    // The stream is a temporary, so the file is closed at the end of this statement and is whole
    // when its folder is added as a source. The first step has no gift, and the second has a plain
    // and a golden one.
    std::ofstream(Ground::Folder() / "TierDataContainer2.json") << R"({"steps": [
        {"goal": 1},
        {"goal": 1, "rewards": [{"itemId": "coin", "count": 100}], "premiumRewards": [{"itemId": "coin", "count": 500}]}]})";
    // The priority of downloaded data lets this ladder of two doors take the place of the usual
    // one.
    Resources::Add(New<FolderSource>(Ground::Folder()), Resources::Priority::Downloaded);
    // Both orders end at 600 coins. With the pass first, one tap takes 100 and 500 together;
    // without it, the 500 come with a second tap.
    for (const bool buysFirst : {false, true})
    {
        SCOPED_TRACE(buysFirst);
        UsePhone(buysFirst ? "buys first" : "takes first");
        Begin(DateTime(2024, 11, 4, 12), 2);
        Play([buysFirst]
        {
            WaitForLobby();
            PassEvent& pass = PassEvent::Instance();
            EXPECT_EQ(pass.StateOf(0), Door::Taken) << "it waits for nobody";
            // The empty door counts as taken once its key is there, so of the two doors reached
            // just the second is ready.
            EXPECT_EQ(pass.Count(Door::Ready), 1);
            const int coins = Coins();
            if (buysFirst) pass.AddPass();
            Tap("SeasonPassIcon");
            if (buysFirst) Tap("SeasonPassBuySuccessPopup/Ok");
            Tap("SeasonPassDoor/Take");
            EXPECT_EQ(Coins(), coins + (buysFirst ? 600 : 100));
            // A door with two gifts is not finished after the plain one: without the pass it goes
            // back to waiting for it.
            EXPECT_EQ(pass.StateOf(1), buysFirst ? Door::Taken : Door::NeedsPass);
            if (buysFirst) return;
            WaitFor("SeasonPassDoor/Golden");
            Shoot("events/pass_both");
            pass.AddPass();
            Tap("SeasonPassBuySuccessPopup/Ok");
            Tap("SeasonPassDoor/Take");
            EXPECT_EQ(Coins(), coins + 600);
        });
    }
}

TEST_F(SeasonPass, APassThatComesBetweenTwoSeasonsOpensTheNext)
{
    // October's season ended on the 27th and November's begins on the 1st, so on this day there is
    // none for the pass to open.
    Begin(DateTime(2024, 10, 29, 12), 0);
    Prepare([]
    {
        PassEvent::Instance().AddPass();
        EXPECT_FALSE(PassEvent::Instance().HasPass());
    });
    // Leads to 5 November. After the first key of that season the kept pass is in force.
    PassDays(7);
    Prepare([]
    {
        PassEvent::Instance().EarnKey();
        EXPECT_TRUE(PassEvent::Instance().HasPass());
    });
    // Leads to noon on 6 December, the first Friday, four hours after the next season began.
    PassDays(31);
    Prepare([]
    {
        PassEvent::Instance().Settle();
        PassEvent::Instance().EarnKey();
        EXPECT_FALSE(PassEvent::Instance().HasPass()) << "it was for one season";
        PlayerPrefsHelper::SetInt("SeasonPassKeptForNextSeason", 1); // as with the save of another phone
        PassEvent::Instance().EarnKey();
        EXPECT_TRUE(PassEvent::Instance().HasPass()) << "this season has none, so it need not wait for the next";
    });
}

TEST_F(SeasonPass, AfterItsEndThePassBringsOnlyWhatTheKeysHaveReached)
{
    // One key reaches the first door, and the first golden one takes two. Two days later the
    // season is over, so the pass would open nothing in it.
    Begin(DateTime(2024, 10, 26, 12), 1); // before the first golden door
    PassDays(2);
    Prepare([]
    {
        PassEvent& pass = PassEvent::Instance();
        pass.AddPass();
        EXPECT_FALSE(pass.HasPass()) << "it is kept for a season in which it opens something";
        // Lifts the count to 2, as far as the golden door, so a pass now has 500 coins to bring
        // and is accepted for the ended season.
        pass.Record().NewKeys = 2;
        const RewardInfos gifts = pass.GoldenGifts();
        // ASSERT leaves the lambda when the size is wrong, because the next line reads the first
        // gift and must not do so in an empty list.
        ASSERT_EQ(gifts.size(), 1u);
        EXPECT_EQ(gifts[0].count, 500);
        pass.AddPass();
        EXPECT_TRUE(pass.HasPass());
    });
}

TEST_F(SeasonPass, ItsPiggyBankStaysLargeUntilTheSeasonIsSettled)
{
    Begin(DateTime(2024, 10, 26, 12), 1);
    Prepare([] { PassEvent::Instance().AddPass(); });
    PassDays(2);
    Prepare([]
    {
        // The season is over by now but not settled, and the pass still holds the limit at 5000.
        // Settling ends the pass, and the limit falls to 4000.
        EXPECT_EQ(PiggyBankData::MaxCoinCount(), 5000);
        PassEvent::Instance().Settle();
        EXPECT_EQ(PiggyBankData::MaxCoinCount(), 4000);
    });
}

TEST_F(SeasonPass, TheFirstKeyFliesIntoTheLobbyAndItsLessonEndsWithAGift)
{
    // Begin is not used here, because it marks the lesson as seen and the lesson is what this test
    // follows.
    Calendar::FollowFrames(DateTime(2024, 11, 4, 12));
    PrepareCleared(31);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("SeasonPassIcon"));
        EnterLevel(32);
        WinLevel();
        Tap("ClearPopup/Next");
        WaitFor("SeasonPassIcon/Key");
        // No tap on the icon is made: the first key leads into the lesson, and the lesson opens
        // the doors.
        WaitUntil([] { return CanTap("SeasonPassDoor/Take"); });
        Wait(1);
        Shoot("events/pass_lesson");
        const int coins = Coins();
        Tap("SeasonPassDoor/Take");
        EXPECT_EQ(Coins(), coins + 100);
        EXPECT_NEAR(Find("SeasonPassMainPopup/Doors")->AnchoredPosition().y, 0, 1) << "the first door lies below the open head";
        // Two tips are left after the gift, and a tap near the corner sends each of them away.
        for (int tip = 0; tip < 2; ++tip)
        {
            Wait(3);
            TapAt({20, 20});
        }
        Tap("SeasonPassMainPopup/Close");
        WaitForLobby();
        EXPECT_TRUE(IsShown("SeasonPassIcon"));
        EXPECT_FALSE(IsShown("SeasonPassIcon/Open"));
        Shoot("events/pass_icon");
        Tap("SeasonPassIcon");
        Tap("SeasonPassDoor/Dark"); // of the next one
        Wait(0.5);
        Shoot("events/pass_ahead");
        // He has three keys after this, more than the two that the golden second door takes, so
        // its lock can be tapped once the popup is opened again.
        for (int key = 0; key < 2; ++key) PassEvent::Instance().EarnKey();
        TapAt({20, 20}); // closes the hint
        Tap("SeasonPassMainPopup/Close");
        Tap("SeasonPassIcon");
        WaitUntil([] { return CanTap("SeasonPassDoor/Locked"); });
        Tap("SeasonPassDoor/Locked"); // what is behind a golden door, before he has the pass
        Wait(0.5);
        Shoot("events/pass_golden");
    });
}

TEST_F(SeasonPass, WhoLooksBeforeHeIsInvitedGetsHisLessonThen)
{
    Calendar::FollowFrames(DateTime(2024, 11, 4, 12));
    PrepareCleared(31);
    Play([]
    {
        WaitForLobby();
        PassEvent::Instance().EarnKey();
        // Opened by a call before the lobby has invited him, so the lesson has to begin from here
        // too.
        PassEvent::Instance().OpenMainPopup();
        WaitFor("UITutorialPopup");
        Tap("SeasonPassDoor/Take");
        EXPECT_FALSE(PassEvent::Instance().HasNewsBelow()) << "the lobby need not call him again";
    });
}

TEST_F(SeasonPass, TheIconSaysThatADoorHasOpenedUntilHeLooks)
{
    Begin(DateTime(2024, 11, 4, 12), 0);
    Play([]
    {
        WinAKey();
        Shoot("events/pass_open");
    });
    Play([]
    {
        WaitForLobby();
        WaitFor("SeasonPassIcon/Open"); // after a new start, too
        EXPECT_EQ(TextOf("SeasonPassIcon/Bar"), "1/1");
        Tap("SeasonPassIcon");
        WaitUntil([] { return CanTap("SeasonPassMainPopup/Close"); });
        Tap("SeasonPassMainPopup/Close");
        WaitForLobby();
        // Looking was enough to clear the mark: he closed the popup without taking the gift.
        EXPECT_FALSE(IsShown("SeasonPassIcon/Open"));
    });
}

TEST_F(SeasonPass, TheIconForgetsAnOpenedDoorWhenTheLobbyIsLeftOrDrawnAnew)
{
    // The icon goes in two ways: a level is entered, or the page is drawn anew and one frame
    // passes.
    const std::pair<const char*, std::function<void()>> ways[]{{"left", [] { EnterLevel(33); }},
                                                               {"drawn anew", [] { LevelPage::Instance->Redraw(), Step(); }}};
    for (const auto& [name, end] : ways)
    {
        SCOPED_TRACE(name);
        UsePhone(name);
        Begin(DateTime(2024, 11, 4, 12), 0);
        // The kill follows right after the icon has gone, so the stored mark has to be cleared at
        // that moment and cannot wait for an orderly end.
        PlayAndKill([end = end]
        {
            WinAKey();
            WaitForLobby();
            end();
        });
        Prepare([] { EXPECT_FALSE(PassEvent::Instance().IconShows.IsStored()); });
    }
}

TEST_F(SeasonPass, WhatASeasonOwesIsPaidOnceHoweverItsLastPopupCloses)
{
    // The first two ways leave the gifts lying at their doors, and the third takes both by hand
    // until the popup closes by itself. The holdings must come out the same.
    const std::pair<const char*, std::function<void()>> ways[]{{"the close button", [] { Tap("SeasonPassMainPopup/Close"); }},
                                                               {"the back key", PressBack},
                                                               {"the last gift", []
    {
        Tap("SeasonPassDoor/Take");
        Tap("SeasonPassMainPopup/Above"); // the other
        Tap("SeasonPassDoor/Take");
        WaitUntilGone("SeasonPassMainPopup");
    }}};
    for (const auto& [name, leave] : ways)
    {
        SCOPED_TRACE(name);
        UsePhone(name);
        Begin(DateTime(2024, 10, 26, 12), 7); // doors 1, 3 and two golden ones
        const std::vector<int> before = Play([]
        {
            WaitForLobby();
            return Owned();
        });
        // From noon on 26 October this leads to the first midnight of 2 November, while the next
        // season began on the 1st at 8:00. The old one is still shown first, because it owes
        // something.
        PassDays(6.5); // the next one has begun
        PlayAndKill([leave = leave]
        {
            WaitFor("SeasonPassMainPopup/Over");
            WaitUntil([] { return CanTap("SeasonPassDoor/Take"); });
            // Seven keys reach four doors, of which the two golden ones are not ready without the
            // pass.
            EXPECT_EQ(PassEvent::Instance().Count(Door::Ready), 2) << "each waits at its door";
            leave();
            // The closing gets one more frame before the game is killed.
            Step();
        });
        Play([&]
        {
            WaitForLobby();
            EXPECT_FALSE(IsShown("SeasonPassMainPopup"));
            EXPECT_EQ(Owned(), (std::vector{before[0] + 100, before[1] + 1}));
        });
    }
}

TEST_F(SeasonPass, NoKillAtItsEndLosesAGiftOrGivesItTwice)
{
    Begin(DateTime(2024, 10, 26, 12), 7);
    const std::vector<int> before = Play([]
    {
        WaitForLobby();
        return Owned();
    });
    PassDays(6.5);
    // The first function is the way that a kill cuts short, and the second is what a new start has
    // to find. Settling there completes what the kill left open, so the holdings must be the same
    // wherever it struck.
    const int states = KillAtAnyFrame(
        []
    {
        Tap("SeasonPassDoor/Take");
        Tap("SeasonPassMainPopup/Close");
        Step(3);
    }, [&]
    {
        WaitForPage();
        PassEvent::Instance().Settle();
        EXPECT_EQ(Owned(), (std::vector{before[0] + 100, before[1] + 1}));
    });
    // Guards the test itself: with fewer than three states the kills would hardly have fallen into
    // the payment.
    EXPECT_GE(states, 3);
}

TEST_F(SeasonPass, WhoIsBelowAtItsEndGetsAllThere)
{
    // The season ends at 17:00, and the 31 minutes that pass below lead to 17:01 with the popup
    // still open.
    Begin(DateTime(2024, 10, 27, 16, 30), 7);
    Play([]
    {
        WaitForLobby();
        Tap("SeasonPassIcon");
        WaitUntil([] { return CanTap("SeasonPassMainPopup/ClaimAll"); });
        const int coins = Coins();
        Calendar::Pass(TimeSpan::FromMinutes(31));
        Wait(2);
        EXPECT_TRUE(IsShown("SeasonPassMainPopup/Over"));
        Shoot("events/pass_over");
        Tap("SeasonPassDoor/Dark");
        EXPECT_EQ(TextOf("MessageBubble/Text"), Localized("SeasonPassEnd")) << "more keys would not open it any more";
        Wait(0.5);
        Shoot("events/pass_too_late");
        TapAt({20, 20}); // closes the hint
        Tap("SeasonPassMainPopup/Close");
        // He has taken nothing himself: closing the popup pays the plain doors, and the first of
        // them holds the 100 coins.
        EXPECT_EQ(Coins(), coins + 100);
        WaitFor("GainItemAnimatePopup"); // he sees what he has left there
        WaitForLobby();
        // October is settled by now and November has not begun, so no season is left to show.
        EXPECT_EQ(PassEvent::Instance().Phase(), SeasonPhase::Closed);
    });
}

TEST_F(SeasonPass, WhoOpensItAfterItsEndIsToldSo)
{
    Begin(DateTime(2024, 10, 27, 16, 30), 7);
    Play([]
    {
        WaitForLobby();
        Calendar::Pass(TimeSpan::FromMinutes(31));
        PassEvent::Instance().OpenMainPopup(); // before the lobby has heard of the end
        WaitFor("SeasonPassMainPopup/Over");
        EXPECT_FALSE(IsShown("SeasonPassMainPopup/Gauge"));
    });
}

TEST_F(SeasonPass, ASeasonFromBeforeTheCommonCalendarIsStillPaid)
{
    // Season 12 ended on 24 September, so none runs on this day and the popup below can come just
    // from the older season 11.
    Begin(DateTime(2023, 9, 27, 12), 0);
    Prepare([]
    {
        PlayerPrefsHelper::SetInt("SeasonPassLastSeasonIndex", 11);
        // The count of keys is stored under the index of its season. One key reaches the first
        // door, so a gift is still owed.
        PlayerPrefsHelper::SetInt("SeasonPassMissionCount_11", 1);
    });
    Play([]
    {
        WaitFor("SeasonPassMainPopup/Over");
        Tap("SeasonPassMainPopup/Close");
        WaitForLobby();
        EXPECT_EQ(PassEvent::Instance().Season.LastSettled(), 11);
    });
    // Season 11 is recorded as settled, so this start must reach the lobby without the popup.
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(PassEvent::Instance().Phase(), SeasonPhase::Closed) << "once";
    });
}

TEST_F(SeasonPass, GiftsThatLieFurtherUpCanBeTakenTogether)
{
    Begin(DateTime(2024, 10, 8, 12), 70);
    Prepare([] { PassEvent::Instance().AddPass(); });
    Play([]
    {
        Tap("SeasonPassBuySuccessPopup/Ok"); // the way down opens by itself: the pass is new
        WaitUntil([] { return CanTap("SeasonPassMainPopup/ClaimAll"); });
        EXPECT_EQ(TextOf("SeasonPassMainPopup/Name"), "Pumpkin Pass") << "it is October";
        Shoot("events/pass_unclaimed");
        // This is the node that a finger on the timer would meet. Its path has to lie in the head,
        // which covers the doors that scroll behind it.
        const Node* const touched = Pointers::Top(OnScreen(*Find("SeasonPassMainPopup/Timer")));
        EXPECT_TRUE(touched && touched->Path().find("/Head/") != std::string::npos)
            << "a finger on the clock would take a gift that lies behind it";
        const int ready = PassEvent::Instance().Count(Door::Ready);
        EXPECT_GT(ready, 5);
        // The number at Above counts the gifts out of view, so it stays below the count of ready
        // doors.
        EXPECT_LT(std::stoi(TextOf("SeasonPassMainPopup/Above")), ready);
        const int coins = Coins();
        Tap("SeasonPassMainPopup/ClaimAll");
        EXPECT_EQ(PassEvent::Instance().Count(Door::Ready), 0);
        EXPECT_GT(Coins(), coins);
        WaitUntilGone("PassGain");
        EXPECT_TRUE(IsShown("SeasonPassMainPopup")) << "he sees the last gift to its end";
        // No tap closes it: the popup goes by itself once the gifts have been shown.
        WaitUntilGone("SeasonPassMainPopup");
    });
}

TEST_F(SeasonPass, WhoTakesAllAfterItsEndSeesEachGiftToo)
{
    Begin(DateTime(2024, 10, 27, 16, 30), 70);
    Prepare([] { PassEvent::Instance().AddPass(); });
    Play([]
    {
        Tap("SeasonPassBuySuccessPopup/Ok");
        WaitUntil([] { return CanTap("SeasonPassMainPopup/ClaimAll"); });
        // The season ends while the popup is open and the gifts lie untaken, so ClaimAll is tapped
        // in the view of an ended season.
        Calendar::Pass(TimeSpan::FromMinutes(31));
        WaitFor("SeasonPassMainPopup/Over");
        Tap("SeasonPassMainPopup/ClaimAll");
        WaitUntilGone("PassGain");
        EXPECT_TRUE(IsShown("SeasonPassMainPopup"));
        WaitUntilGone("SeasonPassMainPopup");
    });
}

TEST_F(SeasonPass, TheTreasureComesOutOfAChest)
{
    // 300 keys fill the ladder to its end, where the treasure lies.
    Begin(DateTime(2024, 11, 4, 12), 300);
    Prepare([]
    {
        PassEvent::Instance().AddPass();
        PassEvent::Instance().MarkKeysAsSeen();
    });
    Play([]
    {
        Tap("SeasonPassBuySuccessPopup/Ok"); // the golden doors open one after another, down to the treasure
        const int coins = Coins();
        Tap("SeasonPassTreasure/Open"); // the chest itself, and not the button below it
        // The coins are booked at the tap, before the chest is shown and its Claim can be reached.
        EXPECT_EQ(Coins(), coins + 1000);
        WaitUntil([] { return CanTap("TreasureChest/Claim"); });
        Shoot("events/pass_treasure");
        Tap("TreasureChest/Claim");
        Tap("SeasonPassMainPopup/Close");
        WaitForLobby();
    });
}

TEST_F(SeasonPass, TheTreasureDoesNotHideWhatIsTakenWithIt)
{
    Begin(DateTime(2024, 11, 4, 12), 300);
    Prepare([]
    {
        PassEvent::Instance().AddPass();
        PassEvent::Instance().MarkKeysAsSeen();
    });
    Play([]
    {
        Tap("SeasonPassBuySuccessPopup/Ok");
        Tap("SeasonPassMainPopup/ClaimAll");
        Wait(0.5);
        EXPECT_FALSE(IsShown("TreasureChest")) << "the gifts rise first";
        // A set keeps one entry for each x, so gifts that rise in the same column count once. Four
        // entries show that they rise side by side.
        std::set<float> columns;
        for (const EffectHandler* effect : WaitFor("SeasonPassMainPopup").GetAllBelow<EffectHandler>())
            if (effect->GetNode().Name() == "PassGain") columns.insert(effect->GetNode().Position().x);
        EXPECT_GE(columns.size(), 4u) << "and none hides another";
        // The chest follows the gifts. Once it is claimed the popup closes by itself, and the pass
        // is complete.
        Tap("TreasureChest/Claim");
        WaitUntilGone("SeasonPassMainPopup");
        EXPECT_TRUE(PassEvent::Instance().IsComplete());
    });
}

TEST_F(SeasonPass, TheShopShowsItFirstAndThenSellsIt)
{
    Begin(DateTime(2024, 12, 9, 12), 7); // in the winter's look
    Play([]
    {
        // The store has to be ready before something can be bought, so this wait comes first.
        WaitForTheStore();
        WaitForLobby();
        Tap("ShopTab");
        Wait(1);
        Shoot("events/pass_shop");
        // Buy on the card leads to the pass's own popup, and the pay sheet comes after a second
        // Buy there.
        Tap("SeasonPassBundle/Buy");
        Tap("SeasonPassBuyPopup/Buy");
        Tap(PaySheet::Buy);
        WaitFor("SeasonPassBuySuccessPopup");
        EXPECT_TRUE(IsShown("SeasonPassMainPopup")) << "it lies below the thanks";
        EXPECT_FALSE(IsShown("SeasonPassBuyPopup"));
        EXPECT_TRUE(PassEvent::Instance().HasPass());
        Tap("SeasonPassBuySuccessPopup/Ok");
        WaitUntil([] { return CanTap("SeasonPassMainPopup/Close"); });
        Wait(5); // it snows
        Shoot("events/pass_winter");
        Tap("SeasonPassMainPopup/Close");
        WaitUntilGone("SeasonPassBundle");
    });
}

TEST_F(SeasonPass, AnOfferThatOutlastsTheSeasonSellsOnlyWhatThePassStillBrings)
{
    for (const int keys : {1, 7}) // before the first golden door, and behind it
    {
        SCOPED_TRACE(keys);
        UsePhone(std::to_string(keys));
        Begin(DateTime(2024, 10, 27, 16, 30), keys);
        Play([keys]
        {
            WaitForTheStore();
            WaitForLobby();
            Tap("SeasonPassIcon");
            Tap("SeasonPassMainPopup/Offer");
            WaitUntil([] { return CanTap("SeasonPassBuyPopup/Buy"); });
            // Kept to see that the popup rewrites its goods after the season's end.
            const std::string goods = TextOf("SeasonPassBuyPopup/Goods");
            Calendar::Pass(TimeSpan::FromMinutes(31));
            // The first tap after the end does not lead to the pay sheet. With one key the popup
            // closes, because the pass would bring nothing; with seven it lists what can still be
            // had, and a second tap buys that.
            Tap("SeasonPassBuyPopup/Buy");
            if (keys == 1) return WaitUntilGone("SeasonPassBuyPopup");
            Wait(1);
            EXPECT_FALSE(IsShown(PaySheet::Buy));
            EXPECT_NE(TextOf("SeasonPassBuyPopup/Goods"), goods);
            Tap("SeasonPassBuyPopup/Buy");
            Tap(PaySheet::Buy);
            Tap("SeasonPassBuySuccessPopup/Ok");
            Tap("SeasonPassMainPopup/ClaimAll");
            WaitUntilGone("SeasonPassMainPopup");
            EXPECT_EQ(PassEvent::Instance().Season.LastSettled(), 25);
        });
    }
}

TEST_F(SeasonPass, TheOpenShopTakesItAwayWhenTheSeasonEnds)
{
    Begin(DateTime(2024, 10, 27, 16, 30), 1);
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        PassEvent::Instance().TakeAll(); // or a popup would tell of the end
        Tap("ShopTab");
        WaitFor("SeasonPassBundle");
        // The tab is already open when the season ends, so the card has to go without the shop
        // being entered again.
        Calendar::Pass(TimeSpan::FromMinutes(31));
        WaitUntilGone("SeasonPassBundle");
        Wait(1); // until the other cards are back
        EXPECT_FALSE(IsShown("SeasonPassBundle"));
    });
}

TEST_F(SeasonPass, WhoseApprovalComesLateDoesNotPayTwice)
{
    Begin(DateTime(2024, 11, 4, 12), 7);
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        Tap("SeasonPassIcon");
        Tap("SeasonPassMainPopup/Offer");
        WaitUntil([] { return CanTap("SeasonPassBuyPopup/Buy"); });
        // The pass arrives while the offer is still on the screen. The tap that follows must close
        // the offer and not open the pay sheet.
        PassEvent::Instance().AddPass();
        Tap("SeasonPassBuyPopup/Buy");
        WaitUntilGone("SeasonPassBuyPopup");
        EXPECT_FALSE(IsShown(PaySheet::Buy));
        Tap("SeasonPassBuySuccessPopup/Ok");
        WaitFor("SeasonPassMainPopup/Padlock");
    });
}

TEST_F(SeasonPass, ABuyerWhoIsInterruptedSeesTheDoorsOpenNextTime)
{
    Begin(DateTime(2024, 11, 4, 12), 7);
    // The kill comes with the thanks on the screen: the pass is his, but he has not seen the
    // golden doors open.
    PlayAndKill([]
    {
        WaitForTheStore();
        WaitForLobby();
        Tap("SeasonPassIcon");
        Tap("SeasonPassMainPopup/Offer");
        Tap("SeasonPassBuyPopup/Buy");
        Tap(PaySheet::Buy);
        WaitFor("SeasonPassBuySuccessPopup");
    });
    Play([]
    {
        // Nobody confirmed the thanks before the kill, so they come again by themselves in this
        // start.
        Tap("SeasonPassBuySuccessPopup/Ok");
        Tap("SeasonPassMainPopup/ClaimAll");
        WaitUntilGone("SeasonPassMainPopup");
        EXPECT_EQ(PassEvent::Instance().Count(Door::Ready), 0);
        // Seven keys reach the doors at 1, 2, 4 and 7, two plain and two golden, and with the pass
        // none of them is left.
        EXPECT_EQ(PassEvent::Instance().Count(Door::Taken), 4);
    });
}

TEST_F(SeasonPass, APassThatComesAsAGiftOpensTheDoorsBeforeHisEyes)
{
    Begin(DateTime(2024, 11, 4, 12), 7);
    Play([]
    {
        WaitForLobby();
        Tap("SeasonPassIcon");
        WaitUntil([] { return CanTap("SeasonPassMainPopup/Offer"); });
        // The popup is open when the pass comes, so it has to notice it, thank him and drop its
        // offer without being opened anew.
        PassEvent::Instance().AddPass();
        Tap("SeasonPassBuySuccessPopup/Ok");
        WaitFor("SeasonPassMainPopup/Padlock");
        EXPECT_FALSE(IsShown("SeasonPassMainPopup/Offer"));
    });
}

TEST_F(SeasonPass, BoughtOutOfMovesItOpensTheGoldenDoorsAtOnceAndGivesFive)
{
    Begin(DateTime(2024, 11, 4, 12), 7);
    Play([]
    {
        WaitForTheStore();
        EnterLevel(32);
        LoseLevel();
        Tap("SeasonPassBanner");
        WaitFor("SeasonPassBuyPopup/Moves");
        Tap("SeasonPassBuyPopup/Buy");
        Tap(PaySheet::Buy);
        WaitFor("SeasonPassBuySuccessPopup/Moves");
        // The four doors reached are ready from the moment of purchase, though he sees them open
        // later.
        EXPECT_EQ(PassEvent::Instance().Count(Door::Ready), 4);
        EXPECT_FALSE(PassEvent::Instance().Record().HasSeenPass()) << "the doors open once he has read the thanks";
        Tap("SeasonPassBuySuccessPopup/Ok");
        WaitFor("SeasonPassMainPopup/Padlock");
        Wait(1.1);
        Shoot("events/pass_new");
        Tap("SeasonPassMainPopup/Close");
        WaitForTurn();
        // He had run out of moves, so these 5 are the ones the purchase brings.
        EXPECT_EQ(Custom::CurrentGameData::PlayController()->AllowedMove(), 5);
        WinLevel();
        Tap("ClearPopup/Next");
        WaitForLobby(); // he has seen them
    });
}

TEST_F(SeasonPass, OrderedOutOfMovesItBringsThemWheneverItIsApprovedInThatLevel)
{
    // The enum is unscoped, so a value turns into a number for the trace and the phone's name.
    enum Moment { ItIsStillOffered, HeIsAboutToPay, HeHasPaid };
    // The order is placed at the first offer and approved at three moments. While it is still
    // offered, he gets 5 moves. Just before he pays with coins, both bring 5, which makes 10.
    // After he has paid, he first plays on with 5, and the pass's 5 come when he runs out again.
    for (const Moment moment : {ItIsStillOffered, HeIsAboutToPay, HeHasPaid})
    {
        SCOPED_TRACE(moment);
        UsePhone(std::to_string(moment));
        Begin(DateTime(2024, 11, 4, 12), 7);
        Play([moment]
        {
            const auto moves = [] { return Custom::CurrentGameData::PlayController()->AllowedMove(); };
            const auto goesOnWith = [&](int count)
            {
                WaitForTurn();
                EXPECT_EQ(moves(), count);
                // The record names the first offer in all three cases, because the order was
                // placed there, even when the moves come at the second loss.
                EXPECT_EQ(LogHelper::GetUsedItemCount("continue_1_iap"), 1) << "as the records tell it";
            };
            const auto approve = []
            {
                Sandbox::Command::Run({"approve"});
                // The approval may reach the game some frames later, so the pass is awaited before
                // the test goes on.
                WaitUntil([] { return PassEvent::Instance().HasPass(); });
            };
            WaitForTheStore();
            Wallet::Gain("coin", 900, "");
            EnterLevel(32);
            LoseLevel();
            Tap("SeasonPassBanner");
            Tap("SeasonPassBuyPopup/Buy");
            // Defer leaves the order open until it is approved, and he is told so in a message.
            Tap(PaySheet::Defer);
            WaitFor("MessageBoxAnim");
            if (moment == ItIsStillOffered)
            {
                approve();
                Tap("SeasonPassBuySuccessPopup/Ok");
                Tap("SeasonPassMainPopup/Close");
                goesOnWith(5);
                GoToLobby();
                Wait(3);
                EXPECT_FALSE(IsShown("BuySuccessPopup")) << "he was thanked";
                return;
            }
            Tap("SeasonPassBuyPopup/Close");
            WaitUntil([] { return CanTap("ContinuePopup/Coins"); });
            if (moment == HeIsAboutToPay) approve();
            Tap("ContinuePopup/Coins");
            if (moment == HeIsAboutToPay) return goesOnWith(10);
            WaitForTurn();
            EXPECT_EQ(moves(), 5);
            approve();
            // Running out again draws on the moves that the approved order still owes him.
            LoseLevel();
            goesOnWith(5); // without another offer
        });
    }
}

TEST_F(SeasonPass, ApprovedWhileTheGameWasClosedItBringsTheMovesToTheLevelThatGoesOn)
{
    // The number is the offer at which he orders. For 2 he pays with coins at the first loss and
    // orders at the second, so the record reads continue_2_iap.
    for (const int offer : {1, 2})
    {
        SCOPED_TRACE(offer);
        UsePhone(std::to_string(offer));
        Begin(DateTime(2024, 11, 4, 12), 7);
        PlayAndKill([offer]
        {
            WaitForTheStore();
            Wallet::Gain("coin", 900, "");
            EnterLevel(32);
            MakeMove();
            LoseLevel();
            if (offer == 2)
            {
                Tap("ContinuePopup/Coins");
                WaitForTurn();
                MakeMove();
                LoseLevel();
            }
            Tap("SeasonPassBanner");
            Tap("SeasonPassBuyPopup/Buy");
            Tap(PaySheet::Defer);
            WaitFor("MessageBoxAnim");
        });
        // Approved between the two starts, so the game first hears of it when it runs again.
        Sandbox::Command::Run({"approve"});
        Play([offer]
        {
            WaitUntil([] { return PassEvent::Instance().HasPass(); });
            LoseLevel();
            WaitForTurn();
            EXPECT_EQ(Custom::CurrentGameData::PlayController()->AllowedMove(), 5);
            EXPECT_EQ(LogHelper::GetUsedItemCount(fmt::format("continue_{}_iap", offer)), 1);
        });
    }
}

TEST_F(SeasonPass, WhoHasGivenTheLevelUpIsPromisedNoMoves)
{
    Begin(DateTime(2024, 11, 4, 12), 7);
    Play([]
    {
        EnterLevel(32);
        LoseLevel();
        WaitFor("ContinuePopup");
        // One tap may not be enough to give the level up, so closing is repeated, at most four
        // times, until FailPopup is there.
        for (int i = 0; i < 4 && !IsShown("FailPopup"); ++i) Tap("ContinuePopup/Close"), Wait(1);
        WaitFor("FailPopup");
        PopupUtility::Show<SeasonPassBuyPopup>(); // as from the shop
        WaitUntil([] { return CanTap("SeasonPassBuyPopup/Buy"); });
        // The pass can still be offered, but with the level given up there is nothing that its
        // moves could continue.
        EXPECT_FALSE(IsShown("SeasonPassBuyPopup/Moves"));
    });
}

TEST_F(SeasonPass, WhatIsLeftBehindTheDoorsDuringALevelArrivesInTheLobby)
{
    // This is the last Sunday of November, so the season ends at 17:00 and the 31 minutes below
    // lead past it during the level.
    Begin(DateTime(2024, 11, 24, 16, 30), 7);
    Play([]
    {
        const auto arrives = [] { return GainAnimateHelper::NeedAnimate(PassEvent::Instance().Origin); };
        EnterLevel(33);
        WaitForTurn();
        Calendar::Pass(TimeSpan::FromMinutes(31));
        PassEvent::Instance().OpenMainPopup(); // as after a purchase there
        WaitFor("SeasonPassMainPopup/Over");
        Tap("SeasonPassMainPopup/Close");
        WaitUntilGone("SeasonPassMainPopup");
        // The gifts were paid when the popup closed, but their flight waits, since there is no
        // lobby to fly into during a level.
        EXPECT_TRUE(arrives());
        WinLevel();
        Tap("ClearPopup/Next");
        WaitForLobby();
        // The lobby has shown the gifts by now, and nothing is left that would fly in a second
        // time.
        EXPECT_FALSE(arrives());
    });
}

}
