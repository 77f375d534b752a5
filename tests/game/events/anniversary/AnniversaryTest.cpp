/*
 * Plays the anniversary event from the invitation to the last present, mostly in its Christmas
 * form and once as a birthday. Badges collected in a level become tickets when it is won, tickets
 * pay for the presents of a ladder, and the season's phase decides what is still offered. Several
 * tests end the game with PlayAndKill or move the clock past the last day, to see that nothing
 * earned gets lost. Prepare changes the saved state before a game starts, while Play drives the
 * running one.
 */
#include "game/events/anniversary/AnniversaryEvent.h"
#include "game/events/anniversary/InGameAnniversaryEvent.h"
#include "game/events/common/ChestIcon.h"
#include "game/events/marshmallow_cup/MarshmallowCup.h"
#include "game/play/PlayPage.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "match3/model/Tile.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

namespace
{

using namespace Engine;
using Q7NPlatform::Store::Wallet;

struct AnniversaryTest : GameTest
{
    // Noon on 10 December lies within the event. Tests that need another day set the clock again
    // before they prepare the player.
    AnniversaryTest()
    {
        AllowEvents({"ChristmasEvent"});
        Calendar::FollowFrames(DateTime(2024, 12, 10, 12));
    }
    static AnniversaryEvent& Event() { return SeasonEvent::Of<AnniversaryEvent>("ChristmasEvent"); }
    // Asks the level being played, so it only makes sense between entering a level and leaving it.
    // The tickets already banked are in Event().Progress().
    static int Collected() { return Custom::InGameEventController::Playing<Custom::InGameAnniversaryEvent>()->CollectedCount(); }
    static void RefuseTheOffer() { Tap("ChristmasBundlePopup/Close"); }
    // Begins the season with the tutorial marked as played, so that neither the invitation nor the
    // guide comes between a test and its level. With 50 cleared, the next level is 51.
    static void Join()
    {
        PrepareCleared(50);
        Prepare([]
        {
            AnniversaryEventRecorder::IsTutorialPlayed = true;
            Event().Season.Begin();
        });
    }
};

TEST_F(AnniversaryTest, IsJoinedBackFromALevelAndShowsTheWayOnce)
{
    PrepareCleared(49);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("ChristmasEventStartPopup"));
        // Counted before the level, so that the one bomb more can be told as the gift for joining.
        const int bombs = Wallet::GetItemCount("bomb");
        EnterLevel(50);
        WinLevel();
        Tap("ClearPopup/Next");
        RefuseTheOffer();
        Tap("ChristmasEventStartPopup/Ok");
        EXPECT_EQ(Wallet::GetItemCount("bomb"), bombs + 1);
        Tap("ChristmasEventIcon"); // at which the finger points
        Tap("ChristmasEventMainPopup/Info"); // and at this
        Wait(2.5);
        Shoot("events/christmas_rules");
        TapAt({360, 1200});
        WaitUntilGone("ChristmasEventTutorialPopup");
        Tap("ChristmasEventMainPopup/Close");
        WaitForLobby();
        EXPECT_TRUE(AnniversaryEventRecorder::IsTutorialPlayed());
    });
}

TEST_F(AnniversaryTest, BadgesOfAnInterruptedLevelAreCounted)
{
    Join();
    const int before = PlayAndKill([]
    {
        EnterLevel(51);
        WaitForTurn();
        const auto level = Q7NModule::Thimbrel::PageManager::CurrentPage().As<Custom::PlayPage>()->Controller();
        // Makes sure that there are badges on the board to collect; without them the moves below
        // would prove nothing.
        const auto badges = std::ranges::count_if(level->Tiles(), [](const Gildrake::Tile* tile)
        { return tile->HasEntity(Gildrake::EntityIndex::ATTACHMENT); });
        EXPECT_GT(badges, 2);
        Shoot("events/christmas_level");
        for (int move = 0; move < 6; ++move) MakeMove();
        WaitForTurn();
        EXPECT_GT(Collected(), 0);
        return Collected();
    });
    Play([&]
    {
        // The killed game comes back in the middle of its level, so there is no EnterLevel here.
        WaitForTurn();
        EXPECT_EQ(Collected(), before);
        WinLevel();
        // Winning may sweep up more badges, so the count before the kill is only a lower bound.
        EXPECT_GE(Event().Progress().Earned(), before);
        Tap("ClearPopup/Next");
        RefuseTheOffer();
        WaitForLobby();
        EXPECT_EQ(Event().Progress().Shown(), Event().Progress().Earned());
    });
}

TEST_F(AnniversaryTest, BadgesThatGoInTheBonusTimePromiseNothing)
{
    Join();
    Play([]
    {
        EnterLevel(51);
        WinLevel();
        // Read as soon as the level is won. What the bonus time adds raises Collected but must
        // leave the earned tickets at this number.
        const int earned = Collected();
        bool wasPromised = false;
        WaitUntil([&]
        {
            // The effect could come and go before the popup appears, so it is looked for at every
            // poll and remembered.
            wasPromised |= IsShown("ChristmasEventMissionCountEffect");
            return IsShown("ClearPopup");
        });
        EXPECT_GT(Collected(), earned);
        EXPECT_EQ(Event().Progress().Earned(), earned);
        EXPECT_FALSE(wasPromised);
    });
}

TEST_F(AnniversaryTest, TicketsForTwoPresentsOpenThemInTurnAndTheLastIsCelebrated)
{
    Join();
    Play([]
    {
        WaitForLobby();
        const RewardLadder& tiers = Event().Ladder();
        // Pays for exactly two presents and leaves 7 tickets, which the gauge later shows against
        // the goal of the third.
        Event().Earn(tiers.GoalBefore(2) + 7);
        Tap("ChristmasEventIcon");
        for (int opened = 1; opened <= 2; ++opened)
        {
            Tap("ChristmasEventRewardPopup/Claim");
            WaitUntilGone("ChristmasEventRewardPopup");
            EXPECT_EQ(Event().RewardReceivedCount(), opened);
            const std::string news = Localized(fmt::format("POPUP_ANNIVERSARY_EVENT_MAIN_PROGRESS_{}", opened));
            WaitUntil([&] { return TextOf("Tickets/Words") == news; });
        }
        Wait(5);
        EXPECT_EQ(TextOf("ChristmasEventMainPopup/Gauge/Bar"), fmt::format("7/{}", tiers.steps[2].goal));
        Tap("Presents/First");
        EXPECT_TRUE(CanTap("Presents/Third") && !CanTap("Presents/First")) << "the first is on show already";
        Tap("Tickets/Box");
        EXPECT_TRUE(IsShown("RewardBubble")) << "what was in it";
        Tap("ChristmasEventMainPopup/Close");

        // Together with the 7 that are left this is more than the remaining three presents cost,
        // so they can be claimed one after another up to the fifth.
        Event().Earn(tiers.TotalGoal());
        Tap("ChristmasEventIcon");
        for (int opened = 3; opened <= 5; ++opened)
        {
            Tap("ChristmasEventRewardPopup/Claim");
            WaitUntilGone("ChristmasEventRewardPopup");
        }
        WaitFor("ChristmasEventMainPopup/Tap");
        Wait(0.5);
        Shoot("events/christmas_feast");
        // The feast waits for a tap before the closing popup comes. After that the event is
        // complete and its icon leaves the lobby.
        TapAt({360, 640});
        Tap("ChristmasEventCompletePopup/Ok");
        WaitForLobby();
        EXPECT_FALSE(IsShown("ChristmasEventIcon"));
    });
}

TEST_F(AnniversaryTest, TheIconsGaugeIsEmptyBeforeItFillsForTheNextPresent)
{
    Join();
    Play([]
    {
        WaitForLobby();
        const RewardLadder& tiers = Event().Ladder();
        Event().Earn(tiers.GoalBefore(1) + 3);
        ChestIcon::ShowNewsOf(Event()).Start();
        const auto tickets = [] { return TextOf("ChristmasEventIcon/Gauge/Bar"); };
        // The number after the slash changes to the second goal once the first present is reached.
        // From then on the gauge may show at most the 3 tickets left over, not the count that
        // filled the first.
        WaitUntil([&] { return tickets().ends_with(fmt::format("/{}", tiers.steps[1].goal)); });
        EXPECT_LE(std::stoi(tickets()), 3);
    });
}

TEST_F(AnniversaryTest, WhatWasPaidForIsGivenWhenTheDaysAreOver)
{
    Calendar::FollowFrames(DateTime(2024, 12, 29, 12));
    Join();
    const int coins = PlayAndKill([]
    {
        WaitForLobby();
        AnniversaryEventRecorder::IsTutorialPlayed = false; // there is nothing left to learn it for
        Event().Earn(Event().Ladder().GoalBefore(1) + 3);
        Step();
        return Wallet::GetItemCount("coin");
    });
    // From 29 December to 2 January, so the event is over with one present paid for but not handed
    // out.
    PassDays(4);
    // The game dies while the present is on offer. It has to be offered again at the next start,
    // and the coins below show that it is given once.
    PlayAndKill([] { WaitFor("ChristmasEventRewardPopup"); });
    Play([&]
    {
        Tap("ChristmasEventRewardPopup/Claim");
        Tap("ChristmasEventMainPopup/Continue");
        Tap("ChristmasEventCompletePopup/Ok");
        WaitForLobby();
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 150);
        EXPECT_EQ(Event().Phase(), SeasonPhase::Closed);
    });
}

TEST_F(AnniversaryTest, ALevelThatWasBegunInTimeCountsAfterTheLastMidnight)
{
    Calendar::FollowFrames(DateTime(2024, 12, 31, 12));
    Join();
    Play([]
    {
        EnterLevel(51);
        for (int move = 0; move < 6; ++move) MakeMove();
        WaitForTurn();
        const int collected = Collected();
        EXPECT_GT(collected, 0);
        // Noon on 1 January, with the level still open. It was begun while the event ran, so its
        // badges must still be credited.
        Calendar::Pass(TimeSpan::FromDays(1));
        WinLevel();
        EXPECT_GE(Event().Progress().Earned(), collected);
    });
}

TEST_F(AnniversaryTest, ItsBadgesCountAfterAKillToo)
{
    Calendar::FollowFrames(DateTime(2024, 12, 31, 12));
    Join();
    const int collected = PlayAndKill([]
    {
        EnterLevel(51);
        for (int move = 0; move < 6; ++move) MakeMove();
        WaitForTurn();
        return Collected();
    });
    EXPECT_GT(collected, 0);
    PassDays(1);
    Play([&]
    {
        WaitForTurn();
        // After the kill and the midnight the season is over but not settled, and in this phase
        // the resumed level can still pay in.
        EXPECT_EQ(Event().Phase(), SeasonPhase::Owing);
        WinLevel();
        EXPECT_GE(Event().Progress().Earned(), collected);
    });
}

TEST_F(AnniversaryTest, KeepsWhatIsLeftOfTheTicketsUnderItsOwnKeys)
{
    Join();
    Play([]
    {
        using Record = AnniversaryEventRecorder;
        const RewardLadder& tiers = Event().Ladder();
        WaitForLobby();
        Event().Earn(tiers.GoalBefore(2) + 7);
        EXPECT_EQ(PlayerPrefsHelper::GetString("AnniversaryEventEventNameKey"), "ChristmasEvent");
        EXPECT_EQ(PlayerPrefsHelper::GetInt("AnniversaryEventTicketCountKey"), tiers.GoalBefore(2) + 7);
        // Each call takes the price of one present from the tickets and moves the index on by one.
        // The 7 that remain do not pay for a third.
        EXPECT_TRUE(Event().ReceiveReward() && Event().ReceiveReward());
        EXPECT_EQ(PlayerPrefsHelper::GetInt("AnniversaryEventTicketCountKey"), 7);
        EXPECT_EQ(PlayerPrefsHelper::GetInt("AnniversaryEventLastRewardedIndex"), 2);
        EXPECT_FALSE(Event().ReceiveReward()) << "not paid for";
        Event().Season.Settle();
        EXPECT_EQ(PlayerPrefsHelper::GetString("AnniversaryEventCompletedEventName"), "ChristmasEvent_End_2024");
        // Name and count are checked in one string: only an empty name followed by a count of zero
        // gives "0".
        EXPECT_EQ(Record::EventName() + std::to_string(Record::TicketCount()), "0");
        EXPECT_EQ(Event().Phase(), SeasonPhase::Settled);
        Record::CompletedEventName = "";
        Record::EventName = "ChristmasEvent"; // an older record has no year
        EXPECT_EQ(Event().Phase(), SeasonPhase::Running);
    });
    Play([]
    {
        Calendar::Set(DateTime(2026, 12, 10));
        // Two years on, the record without a year counts as one left from an earlier season. It
        // has to be settled before the event of 2026 may begin.
        EXPECT_EQ(Event().Phase(), SeasonPhase::Owing);
        Event().Season.Settle();
        EXPECT_EQ(Event().Phase(), SeasonPhase::MayBegin);
        AnniversaryEventRecorder::ClearData();
        AnniversaryEventRecorder::EventName = "BirthdayEvent";
        // The two events share one record, and the name in it says whose tickets these are.
        // However many there are, Christmas must not spend them.
        AnniversaryEventRecorder::TicketCount = 900;
        EXPECT_EQ(Event().AvailableRewardCount(), 0) << "those tickets are for the cake";
    });
}

TEST_F(AnniversaryTest, WhoTookPartInAnotherYearBeginsWithAnEmptyGauge)
{
    Calendar::FollowFrames(DateTime(2026, 12, 10, 12));
    PrepareCleared(50);
    Prepare([]
    {
        AnniversaryEventRecorder::CompletedEventName = "ChristmasEvent_End_2024";
        // The gauge last shown was full. That must not carry over into 2026, where the icon starts
        // at 0 of the first goal.
        Event().MarkShown(Event().Ladder().TotalGoal());
    });
    Play([]
    {
        WaitForLobby();
        const std::string icon = TextOf("ChristmasEventIcon");
        EXPECT_NE(icon.find(fmt::format("0/{}", Event().Ladder().steps[0].goal)), icon.npos) << icon;
        EXPECT_EQ(icon.find("Finished"), icon.npos) << icon;
    });
}

/// Its row is long past. An operator who writes another brings it back.
TEST_F(AnniversaryTest, TheBirthdayComesWithARowOfTheCalendar)
{
    AllowEvents({"BirthdayEvent"});
    Calendar::FollowFrames(DateTime(2023, 12, 5, 12));
    PrepareCleared(15);
    Play([]
    {
        EnterLevel(16);
        WinLevel();
        Tap("ClearPopup/Next");
        WaitFor("BirthdayEventStartPopup");
        Wait(0.6);
        Shoot("events/birthday_start");
        Tap("BirthdayEventStartPopup/Ok");
        Tap("BirthdayEventIcon");
        Tap("BirthdayEventMainPopup/Info");
        Wait(2.5);
        Shoot("events/birthday_rules");
        TapAt({360, 1200});
        Tap("BirthdayEventMainPopup/Close");
        WaitForLobby();
        // Event() would look up the Christmas event, so the one being played is asked for instead.
        // 210 tickets are enough for a first present.
        AnniversaryEvent::Played().Earn(210);
        EXPECT_EQ(AnniversaryEvent::Played().Name, "BirthdayEvent");
        Tap("BirthdayEventIcon");
        WaitFor("BirthdayEventRewardPopup/Claim");
        Wait(0.6);
        Shoot("events/birthday_present");
        Tap("BirthdayEventRewardPopup/Claim");
        WaitUntilGone("BirthdayEventRewardPopup");
        Wait(4);
        Shoot("events/birthday_cake");
        Tap("BirthdayEventMainPopup/Play");
        WaitFor("ReadyPopup");
    });
}

TEST_F(AnniversaryTest, ATapJoinsAndOpensItOnceThereIsAConnection)
{
    PrepareCleared(50);
    // Offline, the tap on the icon must end in the notice about the connection and not join the
    // event. The second game, online again, therefore still meets the start popup.
    Sandbox::Command::Run({"offline"});
    Play([]
    {
        WaitForLobby();
        Tap("ChristmasEventIcon");
        Tap("NoConnectionPopup/Ok");
    });
    Sandbox::Command::Run({"online"});
    Prepare([] { AnniversaryEventRecorder::IsTutorialPlayed = true; }); // in another year
    Play([]
    {
        WaitForLobby();
        Tap("EventTab");
        Tap("ChristmasEventTile/Open");
        Tap("ChristmasEventStartPopup/Ok");
        Tap("ChristmasEventMainPopup/Play");
        WaitFor("ReadyPopup");
    });
}

TEST_F(AnniversaryTest, WelcomesAlsoWhoHasNoLevelLeft)
{
    PrepareAllCleared();
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Event().Phase(), SeasonPhase::MayBegin) << "for its gift";
        // The other events are let in as well, so that a Closed below comes from the player's
        // progress or the date and not from their being left out.
        SeasonRecord::OnlyEvents->insert({"MarshmallowCup", "ZurIvore", "UltimateSundae"});
        EXPECT_EQ(SeasonEvent::Of("ZurIvore").Phase(), SeasonPhase::Closed) << "it wants levels of the map";
        EXPECT_FALSE(SeasonEvent::Of("ZurIvore").IsShown());
        Cup().StartEvent();
        Calendar::Pass(TimeSpan::FromDays(15));
        EXPECT_EQ(SeasonEvent::Of("UltimateSundae").Phase(), SeasonPhase::Closed) << "the cup is over, too";
    });
}

TEST_F(AnniversaryTest, GivingUpWouldCostTheBadgesAndThePresentThatTheyPayFor)
{
    Sandbox::Command::Run({"ads", "no-fill"}); // a video would be advised instead
    Join();
    Play([]
    {
        WaitForLobby();
        // One ticket short of the first present, so a single badge from the level would pay for
        // it. That makes the present part of what giving up costs.
        Event().Earn(Event().Ladder().GoalBefore(1) - 1);
        SeasonRecord::OnlyEvents->insert("ZurIvore");
        SeasonEvent& flight = SeasonEvent::Of("ZurIvore");
        flight.Season.Begin();
        EnterLevel(51);
        for (int move = 0; move < 6; ++move) MakeMove();
        WaitForTurn();
        const int collected = Collected();
        Collect(Custom::CustomColorIndex::BLUE, 1);
        EXPECT_GT(Custom::InGameEventController::SavePlaying().CollectCount("ZurIvore"), 0);
        flight.Season.Settle(); // it has ended since the level began, so its fuel is no loss
        LoseLevel();
        // Closing does not leave at once: the first tap brings up the badges that would be lost,
        // the second the present they would pay for. Its gauge stands full, at the goal and no
        // higher.
        Tap("ContinuePopup/Close");
        EXPECT_EQ(TextOf("ChristmasFailInfo/Tickets"), std::to_string(collected));
        Wait(1);
        Shoot("events/christmas_fail");
        Tap("ContinuePopup/Close");
        EXPECT_EQ(TextOf("ChristmasFailInfoAdditional/Gauge/Bar"), fmt::format("{0}/{0}", Event().Ladder().GoalBefore(1)));
        Wait(0.4);
        Shoot("events/christmas_fail_present");
    });
}

}
