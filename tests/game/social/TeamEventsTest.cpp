/*
 * Plays the team event on sandbox phones against sandbox servers and checks what the player sees,
 * what the servers are asked and what the wallet holds. A test lays down saved progress, mostly
 * starts an event by command, and then runs one or more game sessions, each written as a lambda.
 * Phone and servers keep their state between sessions, so a later one shows what was really
 * stored. Spoil makes a server path misbehave and has to come before the step that calls it. The
 * clock is moved forward to reach the event's end, and coins are compared with a count taken
 * earlier.
 */
#include "engine/core/Calendar.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/text/Text.h"
#include "game/data/Items.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/lobby/LevelPage.h"
#include "game/notifications/GamePushes.h"
#include "game/social/team_events/BandChestBanner.h"
#include "game/social/team_events/BandChestPopups.h"
#include "game/social/team_events/TeamCandyJarPopups.h"
#include "game/social/team_events/TeamEventMembers.h"
#include "platform/band/TeamDBController.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"
#include "platform/team_events/Q7NBandchestServerConnector.h"
#include "sandbox/backend/people/People.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

using namespace Engine;
using namespace Custom;
using Q7NPlatform::Band::TeamDBController;
using Sandbox::Command, Sandbox::Servers, Sandbox::Trouble;
using Helper = TeamCandyJarHelper;

namespace
{

/// A team of one, whose jars hold 80, 160 and 240 sweets.
struct TeamEvents : GameTest
{
    static TeamCandyJarManager& Jars() { return Helper::Manager(); }
    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Coin); }
    // Requests add up over a session, so a test that wants an exact number calls
    // Servers::ForgetRequests first.
    static size_t Count(const char* path) { return Servers::Requests(path).size(); }

    /// The player has a team, and has joined the event.
    static void PrepareShop(int cleared = 30)
    {
        // The cleared levels and the running event have to be in place before the session starts.
        // The Play in here is a session of its own that ends with the event joined, so the test's
        // own Play begins from what was stored.
        PrepareCleared(cleared);
        Prepare([] { Command::Run({"team-event", "start"}); });
        Play([]
        {
            // The waits guard the calls after them: the team is made once the player's own data is
            // known and his name is set, and the event is joined once CanJoin agrees.
            WaitForLobby();
            WaitUntil([] { return TeamDBController::Instance().IsMyDataKnown(); });
            Q7NPlatform::Band::Band::SetMyUserName("Ann");
            Await(TeamDBController::Instance().CreateMyTeamAsync("Night Owls", "hoo", 3, 0, false));
            WaitUntil([] { return Helper::CanJoin(); });
            EXPECT_TRUE(Helper::StartTeamCandyJar(false));
        });
    }
    /// The player has no team yet, and the event ends in ten minutes.
    static void PrepareLastMinutes()
    {
        PrepareCleared(30);
        Prepare([] { Command::Run({"team-event", "start"}); });
        // The tests that begin here later pass twenty minutes, ten more than are left, and so land
        // behind the end.
        PassDays(4.41);
    }
    static void Enter()
    {
        // The lobby can stand before the event's data has come, and a test that read Progress() at
        // once could find it empty.
        WaitForLobby();
        WaitUntil([] { return Jars().Progress().HasData(); });
    }
    static void Bring(int sweets)
    {
        // Going through Enter first lets Bring open a session as well as follow other steps. The
        // player must have joined already, as nothing in here does that for him.
        Enter();
        Await(Jars().SendPoint(sweets));
    }
    static void LeaveTeamToAMate()
    {
        // The answer starts with the applicant's name, which is cut off before " waits" and handed
        // to the second command: "Pip waits" gives "Pip". The mate must be in before the player
        // leaves, or the team would be left without members, which is another case with a test of
        // its own.
        const std::string answer = Command::Run({"apply"});
        Command::Run({"mate", answer.substr(0, answer.find(" waits")), "joins"});
        Await(TeamDBController::Instance().LeaveTeamAsync());
    }
};

// No command starts the event here, so a won level must cause no request under /bandchest. The
// icon cannot be tapped while it is hidden, hence the direct call of OnClickIcon, with ten frames
// in which a popup could still turn up.
TEST_F(TeamEvents, NothingIsThereWhileItIsSwitchedOff)
{
    PrepareCleared(41);
    Play([]
    {
        EnterLevel(42);
        WinLevel();
        Tap("ClearPopup/Next");
        WaitForLobby();
        EXPECT_TRUE(Servers::Requests("/bandchest").empty());
        EXPECT_FALSE(IsShown("TeamCandyJarIcon") || Helper::CanShowEventWidget());
        Helper::OnClickIcon();
        Step(10);
        EXPECT_TRUE(PopupUtility::IsNoPopup());
    });
}

// With 12 levels cleared the popup does open, but it names 26 and offers no way in. The check
// fails if either of the two buttons is shown.
TEST_F(TeamEvents, ABeginnerIsToldWhenTheyOpen)
{
    PrepareCleared(12);
    Prepare([] { Command::Run({"team-event", "start"}); });
    Play([]
    {
        WaitForLobby();
        Tap("TeamCandyJarIcon");
        EXPECT_THAT(TextOf("TeamCandyJarStartPopup/Lock"), testing::HasSubstr("26"));
        EXPECT_FALSE(IsShown("TeamCandyJarStartPopup/Join") || IsShown("TeamCandyJarStartPopup/Play"));
    });
}

// Takes three sessions: the first finds that joining needs a team and makes one, the second joins
// and is killed, the third looks at what has survived.
TEST_F(TeamEvents, WhoJoinsHasHisLivesAlsoAfterAKill)
{
    PrepareCleared(30);
    Prepare([] { Command::Run({"team-event", "start"}); });
    Play([]
    {
        WaitForLobby();
        WaitUntil([] { return Helper::CanJoin(); });
        Tap("TeamCandyJarIcon");
        Tap("TeamCandyJarStartPopup/Join");
        WaitUntil([] { return LevelPage::Instance->CurrentTabType() == CustomTabType::Team; }); // he needs one first
        Q7NPlatform::Band::Band::SetMyUserName("Ann");
        Await(TeamDBController::Instance().CreateMyTeamAsync("Night Owls", "hoo", 3, 0, false));
    });
    PlayAndKill([]
    {
        EnterLevel(31);
        WinLevel();
        Tap("ClearPopup/Next");
        Tap("TeamCandyJarStartPopup/Join"); // it has come again by itself
        // Just one more frame runs between the start of the event and the kill. The endless lives
        // must be stored by then, or the next session would not find them.
        WaitUntil([] { return Helper::IsStartedEvent(); });
        Step();
    });
    Play([]
    {
        Enter();
        EXPECT_TRUE(Q7NModule::HeartSystem::HeartSystemHelper::IsInfinityTime());
        Tap("TeamCandyJarIcon");
        WaitFor("TeamCandyJarMainPopup");
    });
}

TEST_F(TeamEvents, HardLevelsBringMore)
{
    PrepareShop(54);
    Play([]
    {
        Enter();
        // A higher level does not simply bring more: 39 gives 1, 30 gives 2 and 40 gives 3. The
        // level won below is worth 2, which is what the contribution must show.
        EXPECT_EQ(std::tuple(Helper::CandiesFor(39), Helper::CandiesFor(30), Helper::CandiesFor(40)), std::tuple(1, 2, 3));
        EnterLevel(55);
        WinLevel();
        Tap("ClearPopup/Next");
        WaitForLobby();
        EXPECT_EQ(Jars().MyContributedPoint(), 2);
        WaitUntil([] { return Jars().AddedCandyCount() == 0; }); // the icon has shown them
    });
}

// Each part goes on from the total the one before has left, 20, then 23, 48 and 50, so the parts
// cannot change places without new numbers.
TEST_F(TeamEvents, WhatTheServiceDidNotHearIsSentOnce)
{
    PrepareShop();
    Play([]
    {
        Enter();
        Servers::Spoil("/bandchest/events/member/updatePoint", Trouble::Fail);
        // The first 15 fail and are kept on the phone. The next call adds 10, which would make 25,
        // yet only 20 arrive because the kept amount has a limit.
        Await(Jars().UpdatePoint(15));
        Await(Jars().UpdatePoint(10));
        WaitUntil([] { return Jars().MyContributedPoint() == 20; }); // no more than that is kept
        Servers::ForgetRequests();
        // All three tasks are under way together, and a refresh may also send what is still kept.
        // The total must be 20 + 1 + 2 = 23 with two requests, so the refresh has sent neither
        // amount again, and nothing stays saved.
        const Task<> first = Jars().UpdatePoint(1), meanwhile = Jars().UpdatePoint(2), refresh = Jars().RefreshInfo();
        Await(refresh);
        WaitUntil([] { return Jars().MyContributedPoint() == 23; });
        EXPECT_EQ(Count("/bandchest/events/member/updatePoint"), 2u);
        EXPECT_EQ(TeamCandyJarManager::SavedPointRequest().point, 0);

        Servers::Spoil("/bandchest/events/member/updatePoint", Trouble::Stall);
        // The 15 hang in the stalled request while the 10 are won. Together they are 25, more than
        // the limit of 20, but all of them count: 23 + 15 + 10 = 48.
        const Task<> slow = Jars().UpdatePoint(15), won = Jars().UpdatePoint(10); // the limit is for what is not on its way yet
        Step(5);
        Servers::Release();
        WaitUntil([] { return Jars().MyContributedPoint() == 48; });

        Servers::Spoil("/bandchest/events/member/updatePoint", Trouble::Fail);
        // These 2 fail and stay on the phone until the shop opens, which brings the total from 48
        // to 50 without another win.
        Await(Jars().UpdatePoint(2));
        PopupUtility::Show<TeamCandyJarMainPopup>(); // who looks at the shop sees them there
        WaitUntil([] { return Jars().MyContributedPoint() == 50; });
    });
}

TEST_F(TeamEvents, TwoFullJarsOpenInTurnAndAreNotEmptiedTwice)
{
    PrepareShop();
    const int before = Play([]
    {
        // 170 sweets are enough for the jars at 80 and 160 but not for the one at 240, so 100 and
        // 200 coins are due. The count returned is from before either jar is opened.
        Bring(170);
        return Coins();
    });
    // The same steps serve for the run that is cut off and for the one that follows it. They may
    // therefore find two jars, one or none still to open, and must end with the same coins each
    // time.
    const auto openAll = [before]
    {
        Enter();
        Tap("TeamCandyJarIcon");
        WaitFor("TeamCandyJarMainPopup");
        // The last reward can be off the list while its popup still covers the shop, so the loop
        // also waits for Close. It claims when it can and otherwise lets five frames pass, which
        // suits any number of jars left.
        while (Jars().Progress().GetClaimablePublicRewards().size() > 0 || !CanTap("TeamCandyJarMainPopup/Close"))
            if (CanTap("TeamCandyJarRewardedPopup/Claim")) Tap("TeamCandyJarRewardedPopup/Claim");
            else Step(5);
        Tap("TeamCandyJarMainPopup/Close");
        WaitForLobby();
        EXPECT_EQ(Coins(), before + 100 + 200);
        EXPECT_EQ(TextOf("CoinBar"), std::to_string(Coins())) << "nothing is held back";
    };
    const int states = KillAtAnyFrame(openAll, openAll);
    EXPECT_GE(states, 4);
}

TEST_F(TeamEvents, AClaimWhoseAnswerIsLostIsPaidOnce)
{
    PrepareShop();
    Play([]
    {
        Bring(90);
        WaitUntil([] { return IsShown("TeamCandyJarIcon/Badge"); });
        const int before = Coins();
        // The claim's reply is lost, and the two failing clickBadge calls put off the moment when
        // the game can learn how the jar stands. Until then the claim counts as not his and the
        // coins stay as they were.
        Servers::Spoil("/bandchest/events/member/getReward", Trouble::LoseReply);
        Servers::Spoil("/bandchest/events/member/clickBadge", Trouble::Fail, 2);
        const auto jar = Jars().Progress().PublicRewards.at(0);
        EXPECT_FALSE(TeamEventRewards::IsHis(Await(Jars().ReceiveReward(jar))));
        Step(5);
        EXPECT_EQ(Coins(), before);
        Await(Jars().RefreshInfo());
        Await(Jars().RefreshInfo());
        // The 100 coins come with the refreshes, without another claim by the test. Claiming the
        // same jar once more afterwards must be refused and add nothing.
        EXPECT_EQ(Coins(), before + 100);
        WaitForLobby();
        EXPECT_FALSE(TeamEventRewards::IsHis(Await(Jars().ReceiveReward(jar)))) << "he has it";
        EXPECT_EQ(Coins(), before + 100);
    });
}

TEST_F(TeamEvents, WhatCannotBeGivenCostsNobodyTheRest)
{
    PrepareShop();
    Play([]
    {
        Bring(90);
        WaitUntil([] { return IsShown("TeamCandyJarIcon/Badge"); });
        const int before = Coins();
        // This is a copy, so the odd prize added to it does not touch the manager's own progress.
        // The claim must still succeed and pay the 100 coins that the jar holds besides.
        auto jar = Jars().Progress().PublicRewards.at(0);
        jar.Prizes[""] = 1;
        EXPECT_TRUE(Await(Jars().ReceiveReward(jar)));
        EXPECT_EQ(Coins(), before + 100);
    });
}

TEST_F(TeamEvents, TheShopSaysHowHeStands)
{
    using State = TeamCandyJarMainPopup::EventDescState;
    const auto expects = [](State state)
    {
        // The icon is tapped only if it can be, since in some of the sessions the shop comes up by
        // itself.
        if (CanTap("TeamCandyJarIcon")) Tap("TeamCandyJarIcon");
        EXPECT_EQ(TextOf("TeamCandyJarMainPopup/Says"), Localized("TEAM_CANDY_JAR_" + NameOf(state)));
        // The condition also acts: it claims whatever reward popup lies over the shop until Close
        // is free. The last state of the first phone depends on this, because the jar claimed here
        // is what makes him one who has already claimed in another team.
        WaitUntil([]
        {
            if (CanTap("TeamCandyJarRewardedPopup/Claim")) Tap("TeamCandyJarRewardedPopup/Claim");
            return CanTap("TeamCandyJarMainPopup/Close");
        });
        WaitUntilGone("PhoneNotifications");
        Wait(0.5);
        Shoot("team_events/" + NameOf(state));
    };
    const auto closes = []
    {
        Tap("TeamCandyJarMainPopup/Close");
        WaitUntilGone("TeamCandyJarMainPopup");
    };
    PrepareShop();
    Play([&]
    {
        Enter();
        expects(State::NotContributed);
        closes();
        Bring(90);
        expects(State::JoinedEventNormally);
        closes();

        LeaveTeamToAMate();
        auto& teams = TeamDBController::Instance();
        Await(teams.CreateMyTeamAsync("Early Birds", "", 7, 0, false));
        // The progress may still be that of the team he left, so the test waits until it carries
        // the new team's id before it reads the shop.
        WaitUntil([&] { return Jars().Progress().TeamId == teams.MyData().TeamId; });
        expects(State::AlreadyClaimedAtOtherTeam);
    });

    // A new phone has no history, so the states that need another past start again with
    // PrepareShop.
    UsePhone("second");
    PrepareShop();
    Play([&]
    {
        Bring(240);
        expects(State::CompletedEventNormally);
        Tap("TeamCandyJarMainPopup/Continue");
        Tap("TeamCandyJarRewardedPopup/Claim");
        WaitForLobby();
    });

    UsePhone("third");
    PrepareShop();
    PassDays(4.3);
    Play([&]
    {
        Enter();
        Servers::Spoil("/bandchest/events/getOngoing", Trouble::Fail, Servers::Always);
        // 4.3 days and three hours make 4.425 days. The event ends ten minutes after 4.41, at
        // about 4.417, so it is over by now. getOngoing keeps failing, so that call cannot tell
        // the game so.
        Pass(TimeSpan::FromHours(3));
        expects(State::CompletedWithoutContributed);
    });
    Prepare([] { Command::Run({"team-event", "start"}); });
    Play([&]
    {
        WaitForLobby();
        WaitUntil([] { return Helper::CanJoin(); });
        Helper::StartTeamCandyJar(false);
        Bring(5);
        Command::Run({"team-event", "end"});
    });
    Play([&] { expects(State::FinishedEventNormally); });
}

TEST_F(TeamEvents, RemindersComeAtNoonUntilItsEnd)
{
    // Each call is a whole session on the same phone, and the points stay between calls: the 240
    // come after the 1. Titles are filtered by "jar" and "lid" because other parts of the game
    // have reminders too.
    const auto remindersAfter = [](int points)
    {
        return Play([points]
        {
            Enter();
            if (points > 0) Bring(points);
            std::vector<std::string> found;
            for (const Ref<GamePushes::PushBase>& push : GamePushes::Resting.Answers())
                for (const auto& one : push->GetPushInfos())
                    if (const std::string title = one.title.value_or("");
                        title.find("jar") != title.npos || title.find("lid") != title.npos)
                        found.push_back(one.date.ToString("dd HH ") + title);
            return found;
        });
    };
    PrepareShop();
    EXPECT_THAT(remindersAfter(0), testing::ElementsAre("05 12 The team's jar is open"));
    EXPECT_THAT(remindersAfter(1),
                testing::ElementsAre("05 12 The team's jar is open", "07 12 There's room in the jar", "08 12 The lid goes on soon"));
    EXPECT_THAT(remindersAfter(240), testing::ElementsAre("05 12 The team's jar is open", "08 12 The jar is full!"));
}

// 90 sweets fill the first jar, worth 100 coins, and his place brings 300. The second session gets
// the jar but fails at the place, so the third pays only the rest: 100 + 300 = 400. A new event
// can be joined after that.
TEST_F(TeamEvents, AnEarlierEventWaitsUntilAllOfItIsTaken)
{
    PrepareShop();
    const int before = Play([]
    {
        Bring(90);
        Command::Run({"team-event", "end"});
        return Coins();
    });
    Play([&]
    {
        Servers::Spoil("/bandchest/events/member/getContributionReward", Trouble::Fail);
        Tap("TeamCandyJarRewardedPopup/Claim");
        Tap("TeamCandyJarMainPopup/Continue");
        Tap("TeamCandyJarRewardedPopup/Claim");
        WaitForLobby();
        EXPECT_EQ(Coins(), before + 100);
        EXPECT_TRUE(Helper::IsNeedEndEvent()) << "his place's prize is still to take";
    });
    Play([&]
    {
        Tap("TeamCandyJarMainPopup/Continue");
        Tap("TeamCandyJarRewardedPopup/Claim");
        WaitForLobby();
        EXPECT_EQ(Coins(), before + 400);
        EXPECT_FALSE(Helper::IsNeedEndEvent());
        Command::Run({"team-event", "start"});
        Await(Jars().RefreshInfo());
        EXPECT_TRUE(Helper::CanJoin());
    });
}

TEST_F(TeamEvents, OneThatEndsInSightStillHasThePrizeOfHisPlace)
{
    PrepareShop();
    PassDays(4.41);
    Play([]
    {
        // 20 sweets are short of the first jar's 80, so the 300 coins at the end are for his place
        // alone.
        Bring(20);
        const int before = Coins();
        Tap("TeamCandyJarIcon");
        WaitFor("TeamCandyJarMainPopup/Jars");
        Pass(TimeSpan::FromMinutes(20));
        WaitUntil([] { return Helper::IsTimeOver(); });
        Tap("TeamCandyJarMainPopup/Close");
        Tap("TeamCandyJarRewardedPopup/Claim");
        EXPECT_FALSE(WaitFor("TeamCandyJarRewardedPopup/Claim").Get<Button>()->IsInteractableSelf()) << "it could be claimed twice";
        WaitForLobby();
        EXPECT_EQ(Coins(), before + 300);
    });
}

TEST_F(TeamEvents, OneThatEndsBeforeHeHasATeamAsksForNothing)
{
    PrepareLastMinutes();
    Play([]
    {
        WaitForLobby();
        WaitUntil([] { return Helper::CanJoin(); });
        Calendar::Pass(TimeSpan::FromMinutes(20));
        EXPECT_TRUE(Helper::IsNeedEndEvent());
        // The check follows the start at once, with no frame between, so it covers what the
        // process does straight away.
        Helper::ShowPopupProcess().Start(); // as he comes from a level
        EXPECT_TRUE(PopupUtility::IsNoPopup());
    });
}

TEST_F(TeamEvents, WhoNeverJoinedIsOutOfItAtOnce)
{
    PrepareLastMinutes();
    Play([]
    {
        WaitForLobby();
        WaitUntil([] { return Helper::CanJoin(); });
        Servers::Spoil("/bandchest/events/member/clickBadge", Sandbox::Reply::Failure("event team not found"), Servers::Always);
        Q7NPlatform::Band::Band::SetMyUserName("Ann");
        Await(TeamDBController::Instance().CreateMyTeamAsync("Night Owls", "hoo", 3, 0, false));
        WaitUntil([] { return Jars().HasNoPart(); });
        // The id is noted while the event still runs, to be compared with the one stored as
        // finished after the end.
        const std::string event = Jars().State().EventId;
        Calendar::Pass(TimeSpan::FromMinutes(20));
        Wait(2);
        EXPECT_EQ(TeamCandyJarManager::LastFinishedEventId(), event);
        EXPECT_FALSE(IsShown("TeamCandyJarIcon"));
    });
}

TEST_F(TeamEvents, NothingEndsWhileHisTeamDoesNotAnswer)
{
    PrepareLastMinutes();
    Play([]
    {
        WaitForLobby();
        WaitUntil([] { return Helper::CanJoin(); });
        Q7NPlatform::Band::Band::SetMyUserName("Ann");
        Await(TeamDBController::Instance().CreateMyTeamAsync("Night Owls", "hoo", 3, 0, false));
    });
    // The team was made in the session before, so this one has to ask the server for it and gets
    // no answer. The event's end must then stay open, not be settled as if he had no team.
    Play([]
    {
        Servers::Spoil("/band/teams/read", Trouble::Fail, Servers::Always);
        WaitForLobby();
        WaitUntil([] { return Helper::CanJoin(); });
        Calendar::Pass(TimeSpan::FromMinutes(20));
        Wait(2);
        EXPECT_TRUE(Helper::IsNeedEndEvent());
    });
}

TEST_F(TeamEvents, AnInvitationThatOutlivesItsEventSaysSo)
{
    PrepareLastMinutes();
    Play([]
    {
        WaitForLobby();
        WaitUntil([] { return Helper::CanJoin(); });
        Tap("TeamCandyJarIcon");
        WaitFor("TeamCandyJarStartPopup/Join");
        Pass(TimeSpan::FromMinutes(20));
        Tap("TeamCandyJarStartPopup/Join");
        EXPECT_EQ(TextOf("MessageBoxAnim"), Localized("TEAM_CANDY_JAR_CompletedWithoutContributed"));
        WaitForLobby();
    });
}

TEST_F(TeamEvents, ATeamThatIsGoneKeepsNobodyFromTheNextEvent)
{
    PrepareShop();
    Play([]
    {
        Bring(90);
        // He was the only member, so no team is left behind. The 90 sweets he brought there must
        // not hold him at the old event when the next one starts.
        Await(TeamDBController::Instance().LeaveTeamAsync());
        Command::Run({"team-event", "end"});
        Command::Run({"team-event", "start"});
    });
    Play([]
    {
        WaitForLobby();
        WaitUntil([] { return Helper::CanJoin(); });
        EXPECT_FALSE(Helper::IsNeedEndEvent());
    });
}

TEST_F(TeamEvents, ThePlayerHearsThatHisFormerTeamIsNotTold)
{
    PrepareShop();
    Play([]
    {
        Bring(90);
        LeaveTeamToAMate();
        Command::Run({"team-event", "end"});
    });
    Play([]
    {
        // The team lives on through the mate, but reading it is refused. The player gets a notice,
        // and the shop with its list must come all the same.
        Servers::Spoil("/band/teams/read", Sandbox::Reply::Failure("Invalid input"));
        EXPECT_EQ(TextOf("MessageBoxAnim"), Localized("Custom_Team_network_is_unstable"));
        WaitFor("TeamCandyJarMainPopup/List");
    });
}

TEST_F(TeamEvents, WithoutAnAnswerTheShopCloses)
{
    PrepareShop();
    Play([]
    {
        Enter();
        // Enter has already waited for the data, so the failure strikes the opening of the shop
        // and not the first load.
        Servers::Spoil("/bandchest/events/member/clickBadge", Trouble::Fail);
        Tap("TeamCandyJarIcon");
        Tap("AlarmPopup/Close");
        WaitForLobby();
    });
}

TEST_F(TeamEvents, AListOfEventsHasARowForThem)
{
    PrepareShop();
    Play([]
    {
        Enter();
        Template::Named("TeamCandyJarEventItem")->Make(WaitFor("LevelPage").GetBelow<Canvas>(true)->GetNode())->Get<EventItem>()->Redraw();
        Wait(0.5);
        Shoot("team_events/Row");
        Tap("TeamCandyJarEventItem/Open");
        WaitFor("TeamCandyJarMainPopup");
    });
}

TEST_F(TeamEvents, AMembersRowSaysHowMuchHisPlaceBrings)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        const Ref<Node> row = Template::Named("TeamCandyJarUserItem")->Make(LevelPage::Instance->GetNode());
        // The same amount of 60 is written in two ways: coins as a count, "x60", and endless lives
        // as minutes, "60m". The row takes the prize whose Ranking equals the place it is given,
        // here 1.
        for (const auto& [item, shown] : {std::pair("coin", "x60"), std::pair("heart_infinity", "60m")})
        {
            Q7NPlatform::BandChest::PrivateReward best;
            best.Prizes[item] = 60;
            best.Ranking = 1;
            row->Get<TeamEventRow>()->SetData(1, {.UserId = "Nougat", .ContributedPointCount = 5}, {.PrivateRewardsInfo = {best}}, {});
            EXPECT_EQ(TextOf("TeamCandyJarUserItem/Prize"), shown);
        }
    });
}

/// What it asks for follows from what its members win, and many win a level a day or less.
TEST_F(TeamEvents, AnyTeamInWhichThePlayerPlaysFillsAJar)
{
    PrepareShop();
    PassDays(4);
    Play([]
    {
        constexpr int ownSweets = 4 * 5;
        Enter();
        int filled = 0;
        for (const Sandbox::People::Team& team : Sandbox::People::Teams())
        {
            const auto progress = Await(Q7NPlatform::BandChest::Server::Q7NBandchestServerConnector::ClickBadgeAsync({"1", team.id})).data;
            // The player's 20 sweets are added to what the sandbox team has after four days. Where
            // the first jar asks for 80, a team counts from 60 on.
            if (progress.TotalPoints + ownSweets >= progress.PublicRewards.at(0).GoalCount) ++filled;
        }
        EXPECT_GT(filled, 50);
    });
}

TEST_F(TeamEvents, TheStarChestPaysWhatIsReached)
{
    PrepareShop();
    Play([]
    {
        Bring(90);
        const int before = Coins();
        // The chest gets the state the jars have loaded, so the 90 sweets brought above are what
        // its gauge shows. The 3 given to GainWithAnimation are not added there: it still reads
        // 90/240.
        BandChestManager::SetState(Jars().State());
        const Ref<Node> banner = Template::Named("BandChestBanner")->Make(LevelPage::Instance->GetNode());
        banner->Get<BandChestBanner>()->Redraw(Jars().State());
        Await(banner->Get<BandChestBanner>()->GainWithAnimation(3));
        Shoot("team_events/Banner");
        const Ref<Node> row = Template::Named("BandChestUserListItem")->Make(LevelPage::Instance->GetNode());
        row->Get<TeamEventRow>()->SetData(2, {"bob", "Bob", 0, {}}, {}, {});
        EXPECT_THAT(TextOf("BandChestUserListItem"), testing::StartsWith("2|Bob")) << "each has a number, also without stars";
        row->Destroy();
        banner->Get<BandChestBanner>()->OnClickButton();
        WaitFor("BandChestPopup");
        Wait(1);
        Shoot("team_events/StarChest");
        Tap("BandChestPopup/List/Table/Content/BandChestUserListItem");
        Tap("BandChestPopup/Bubble");
        EXPECT_EQ(TextOf("UserProfileViewPopup/Name"), "Ann");
        Tap("UserProfileViewPopup/Close");
        EXPECT_EQ(TextOf("BandChestPopup/Gauge/Count"), "90/240");
        Servers::Spoil("/bandchest/events/member/getReward", Trouble::Fail);
        Tap("BandChestPopup/Open");
        WaitFor("MessageBoxAnim/Inbox");
        Wait(0.5);
        Shoot("team_events/PrizeWaits");
        WaitUntil([] { return PopupUtility::IsNoPopup(); });
        EXPECT_EQ(Coins(), before);

        // The failed claim has left the coins untouched and the prize waiting, so the second visit
        // pays the 100. On the third the button only says "Continue" and the coins stay the same.
        banner->Get<BandChestBanner>()->OnClickButton();
        Tap("BandChestPopup/Open");
        Tap("BandChestRewardPopup/Open");
        Tap("BandChestRewardPopup/Claim");
        WaitUntil([] { return PopupUtility::IsNoPopup(); });
        EXPECT_EQ(Coins(), before + 100);
        banner->Get<BandChestBanner>()->OnClickButton();
        EXPECT_EQ(TextOf("BandChestPopup/Open"), "Continue");
        Tap("BandChestPopup/Open");
        WaitUntil([] { return PopupUtility::IsNoPopup(); });
        EXPECT_EQ(Coins(), before + 100);
    });
}

}
