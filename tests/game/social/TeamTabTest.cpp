/*
 * Plays the team tab and the box of lives sent by mates through the real screens, with sandbox
 * servers behind them. Tests tap and write as a player would, and turn to the team controller,
 * sandbox commands or the database when something should happen without the player's hand. A
 * killed session followed by another shows what was stored in time. One test runs two phones side
 * by side that hand the turn to each other. Lives are counted both in the box and among the
 * player's own, since taking one moves it from the first to the second.
 */
#include "engine/drawing/Image.h"
#include "engine/interface/InputField.h"
#include "engine/text/AsWritten.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/teams/BandMediator.h"
#include "game/lobby/teams/CustomBand.h"
#include "platform/band/TeamDBController.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"
#include "sandbox/backend/people/People.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"
#include "tests/Await.h"
#include "tests/GameTest.h"
#include "ui_framework/widgets/TableView.h"

using namespace Engine;
using Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NPlatform::Band::Band, Q7NPlatform::Band::TeamDBController;
using Q7NPlatform::Store::Wallet;
using Sandbox::Command;
using testing::HasSubstr, testing::StartsWith;

namespace
{

struct TeamTab : GameTest
{
    static void Open()
    {
        WaitForLobby();
        Tap("TeamTab");
        // The tab has two faces: without a team its Join tab can be tapped, with one the chat line
        // is there. Waiting for either lets tests of both kinds begin here.
        WaitUntil([] { return CanTap("TeamTabView/Tabs/Join") || IsShown("TeamTabView/Group/Line"); });
    }
    static void Write(std::string_view field, const char* words) { WaitFor(field).Get<InputField>()->SetValue(words); }
    static void Say(const char* words)
    {
        Write("Line/Words", words);
        Tap("Line/Send");
        Wait(0.5);
    }
    // Ends with the popup of the mates' lives open over a lost level. What can be tapped there
    // depends on the box: callers with a life in it use the drawer, one with an empty box goes on
    // to the teams.
    static void WantToTryAgainWithoutALife()
    {
        EnterLevel(30);
        WaitForTurn();
        // All lives are spent while the level runs, because the level could not be entered without
        // one.
        HeartSystemHelper::UseHeart(HeartSystemHelper::GetCurrentHeartCount());
        LoseLevel();
        WaitUntil([]
        {
            // The popup that offers to go on may come before the one with Retry, so it is closed
            // whenever it is in the way.
            if (CanTap("ContinuePopup/Close")) Tap("ContinuePopup/Close");
            return CanTap("FailPopup/Retry");
        });
        Tap("FailPopup/Retry");
        Tap("ReadyPopup/Play");
        Tap("HeartPurchasePopup/FromMates");
    }
    static void PreparePhone(const char* phone)
    {
        // The phone is chosen first, so that the cleared levels are stored on it and not on the
        // one used before.
        UsePhone(phone);
        PrepareCleared(30);
    }
};

// The two games take turns. PlayMeanwhile runs each up to its first Yield, and each GoOn runs it
// to the next one or to its end. Ann has three Yields and gets three GoOns, Bob has two and gets
// two. Whoever adds a Yield needs a GoOn at the matching place.
TEST_F(TeamTab, TwoPhonesFoundJoinTalkAndHelp)
{
    PreparePhone("A");
    GameProcess ann = PlayMeanwhile([]
    {
        Open();
        Band::SetMyUserName("Ann");
        // Leaves exactly 100 coins, the price of a team, so the wallet must be at 0 once the team
        // is made. The refused try without a name must not have cost anything.
        Wallet::Use("coin", Wallet::GetItemCount("coin") - 100, "");
        Tap("TeamTabView/Tabs/Create");
        Tap("Create/Card/Create");
        EXPECT_TRUE(IsShown("MessageBoxAnim")) << "it has no name";
        // The spaces around the name are there to be removed: the team must be called "Night Owls"
        // without them.
        Write("Create/Card/Form/Name", "  Night Owls ");
        Tap("Create/Card/Form/Type/More");
        Tap("Create/Card/Create");
        WaitFor("TeamTabView/Group/Line");
        EXPECT_EQ(Wallet::GetItemCount("coin"), 0);
        EXPECT_EQ(TeamDBController::Instance().TeamData().Name, "Night Owls");
        Yield();

        Tap("Band_ChatJoinRequest/Accept");
        Yield();

        // Bob's message looks like a size tag. AsWritten gives the form in which it is shown
        // letter by letter, so a player cannot change the look of the chat.
        EXPECT_THAT(TextOf("Band_ChatNormal_Other"), HasSubstr(AsWritten("<size=300>hi")));
        Tap("TeamTabView/Group/Ask");
        // A second may pass between asking and reading the clock, so both values are right.
        EXPECT_THAT(TextOf("TeamTabView/Group/Waiting/Time"), testing::AnyOf("04:00:00", "03:59:59"));
        Yield();

        WaitUntil([] { return HeartBox::Lives().size() == 1; });
    });
    PreparePhone("B");
    GameProcess bob = PlayMeanwhile([]
    {
        Open();
        Band::SetMyUserName("Bob");
        Write("TeamTabView/Search/Name", "night");
        Tap("TeamTabView/Search/Search");
        // The list can still hold other teams while the search is under way, so the name is
        // checked along with the button.
        WaitUntil([] { return CanTap("Band_TeamListItem/View") && TextOf("Band_TeamListItem/Name") == "Night Owls"; });
        Tap("Band_TeamListItem/View");
        Tap("TeamInfoPopup/Join");
        WaitFor("Band_TeamListItem/Pending");
        Yield();

        WaitFor("TeamTabView/Group/Line"); // by itself
        Say("<size=300>hi");
        Yield();

        const int coins = Wallet::GetItemCount("coin");
        Tap("Band_ChatHeartRequest/Help");
        WaitFor("Band_ChatHeartRequest/Helped");
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 5);
    });
    // The order is Ann accepts, Bob writes, Ann reads and asks, Bob helps. The last GoOn below
    // lets Ann see the life arrive.
    for (int turn = 0; turn < 2; ++turn)
    {
        ann.GoOn();
        bob.GoOn();
    }
    ann.GoOn();
}

TEST_F(TeamTab, ItOpensWithItsLevelAndTheFingerPointsAtItOnce)
{
    PrepareCleared(CustomBand::UnlockLevel - 1);
    Play([]
    {
        WaitForLobby();
        Tap("TeamTab");
        EXPECT_THAT(TextOf("TeamTabView/Locked/Says"), HasSubstr(std::to_string(CustomBand::UnlockLevel + 1)));
        EnterLevel(CustomBand::UnlockLevel);
        WinLevel();
        // The condition also taps Next when the win popup is up. The comma then yields false, so
        // the wait goes on until the tutorial itself is shown.
        WaitUntil([] { return IsShown("UITutorialPopup") || (CanTap("ClearPopup/Next") && (Tap("ClearPopup/Next"), false)); });
        const Node &sign = WaitFor("UITutorialPopup/TapToContinue"), &hand = WaitFor("UITutorialPopup/Finger/Hand");
        // The right edge of the text must lie left of the hand's left edge. A text 200 wide around
        // 400 ends at 500, and a hand 80 wide around 560 starts at 520, which passes.
        EXPECT_LT(OnScreen(sign).x + sign.Size().x / 2, OnScreen(hand).x - hand.Size().x / 2) << "the hand lies on it";
        Tap("TeamTab");
        WaitFor("TeamTabView/Solo");
        WaitUntil([] { return BandMediator::ShownTutorial(); });
    });
}

// The first session asks for lives, gets one into the box, spends two of his own and is killed two
// frames later. The second must still show the waiting time and find the life in the box.
TEST_F(TeamTab, TheCoolDownOutlivesTheGameAndALifeIsTakenOutOfTheBox)
{
    PrepareCleared(30);
    PlayAndKill([]
    {
        Open();
        Band::SetMyUserName("Ann");
        const auto found = Await(TeamDBController::Instance().SearchTeamAsync("Honey Spoons", std::nullopt, 10));
        Await(TeamDBController::Instance().JoinTeamAsync(found.data.at(0).UId, ""));
        Tap("TeamTabView/Group/Ask");
        WaitFor("TeamTabView/Group/Waiting");
        Command::Run({"give-lives", "1"});
        WaitUntil([] { return HeartBox::Lives().size() == 1; });
        HeartSystemHelper::UseHeart(2);
        Step(2);
    });
    Play([]
    {
        Open();
        EXPECT_TRUE(IsShown("TeamTabView/Group/Waiting"));
        // Counted anew in this session, so the check is about the one life that is taken and not
        // about how many were left before the kill.
        const int lives = HeartSystemHelper::GetCurrentHeartCount();
        Tap("HeartBar");
        EXPECT_THAT(TextOf("HeartPurchasePopup/FromMates"), HasSubstr("1"));
        Tap("HeartPurchasePopup/FromMates");
        Tap("ReceivedHeartDrawer/Take");
        WaitFor("FreeLivePopup/Empty");
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), lives + 1);
        Tap("FreeLivePopup/Ask");
        WaitUntilGone("HeartPurchasePopup");
    });
}

TEST_F(TeamTab, ALifeIsInTheBoxOrAmongHisOwnInWhicheverFrameTheGameDies)
{
    PrepareCleared(30);
    Prepare([] { HeartBox::AddHeartForce("Nougat", 3); });
    // The sum that must not change: a life lost in a kill would lower it, one counted twice would
    // raise it.
    const auto all = [] { return int(HeartBox::Lives().size()) + HeartSystemHelper::GetCurrentHeartCount(); };
    PlayAndKill([]
    {
        WaitForLobby();
        Tap("HeartBar"); // which shows their number, though he needs none
        EXPECT_THAT(TextOf("HeartBar/MessageBubble"), HasSubstr("until you need them"));
        Wait(0.5);
        Shoot("teams/lives_that_keep");
        // Three lives in the box and a sum of 4 from here on mean that one of his own is left.
        HeartSystemHelper::UseHeart(4);
        Step();
    });
    // Each round checks the sum left by the kill before it, takes one life and dies 0, 1 or 3
    // frames after the box has shrunk. The box goes from 3 to 0 and his own lives from 1 to 4. The
    // session after the loop checks the last kill.
    for (const int frames : {0, 1, 3})
        PlayAndKill([&]
        {
            WaitForLobby();
            EXPECT_EQ(all(), 4);
            const size_t before = HeartBox::Lives().size();
            Tap("HeartBar");
            Tap("HeartPurchasePopup/FromMates");
            Tap("ReceivedHeartDrawer/Take");
            WaitUntil([&] { return HeartBox::Lives().size() < before; });
            Step(frames);
        });
    Play([&]
    {
        WaitForLobby();
        EXPECT_EQ(all(), 4);
    });
}

TEST_F(TeamTab, TheRowsOfTheBoxMoveUpAndStayApart)
{
    PrepareCleared(30);
    Prepare([]
    {
        HeartBox::AddHeartForce("Biscuit");
        HeartBox::AddHeartForce("Nougat", 5);
        // Without a name the oldest life goes out, with a name one from that sender, and a sender
        // who has none gives nothing. Of 1 + 5 lives 4 remain, and the tap in the session below
        // leaves 3.
        EXPECT_EQ(HeartBox::TakeOutHeart().value().sender, "Biscuit") << "the oldest";
        EXPECT_TRUE(HeartBox::TakeOutHeart("Nougat"));
        EXPECT_FALSE(HeartBox::TakeOutHeart("Pip"));
    });
    Play([]
    {
        WaitForLobby();
        HeartSystemHelper::UseHeart(3);
        Tap("HeartBar");
        Tap("HeartPurchasePopup/FromMates");
        Tap("ReceivedHeartDrawer/Take");
        WaitUntil([] { return HeartBox::Lives().size() == 3 && CanTap("ReceivedHeartDrawer/Take"); });
        Wait(0.5);
        // Rows that share a height fall together in the set, so three lives need three different
        // heights. Rows that are not active are skipped, as they show no life.
        std::set<int> heights;
        for (const Ref<Node>& row : WaitFor("FreeLivePopup/Lives/Table/Content").Children())
            if (row->IsActive()) heights.insert(int(row->Position().y));
        EXPECT_EQ(heights.size(), 3u);
        Shoot("teams/free_lives");
    });
}

TEST_F(TeamTab, ALostLevelGoesOnWithAMatesLife)
{
    PrepareCleared(30);
    Prepare([] { HeartBox::AddHeartForce("Nougat"); });
    Play([]
    {
        WantToTryAgainWithoutALife();
        Tap("ReceivedHeartDrawer/Take");
        // The single life is used up, so the popup now offers the way to a team. The popups
        // beneath it have stayed open, and after closing two of them the level can be started from
        // ReadyPopup.
        WaitFor("FreeLivePopup/Join");
        Tap("FreeLivePopup/Close");
        WaitUntilGone("FreeLivePopup");
        Tap("HeartPurchasePopup/Close");
        Tap("ReadyPopup/Play");
        WaitForTurn();
    });
}

// Below the unlock level the button for mates' lives is hidden while the box is empty. A life that
// the game itself has given must still be reachable, so the button then appears although teams are
// locked.
TEST_F(TeamTab, NobodyIsSentToTeamsThatAreLocked)
{
    PrepareCleared(CustomBand::UnlockLevel - 1);
    Play([]
    {
        WaitForLobby();
        HeartSystemHelper::UseHeart(1);
        Tap("HeartBar");
        WaitFor("HeartPurchasePopup/Refill");
        EXPECT_FALSE(IsShown("HeartPurchasePopup/FromMates"));
        Tap("HeartPurchasePopup/Close");
        WaitUntilGone("HeartPurchasePopup");
        HeartBox::AddHeartForce(HeartBox::FromTheGame);
        Tap("HeartBar");
        WaitFor("HeartPurchasePopup/FromMates");
    });
}

// The box is empty here, so Join is what the popup offers. The tap has to leave the level for the
// lobby as well as open the tab.
TEST_F(TeamTab, FromALostLevelTheWayLeadsToTheTeams)
{
    PrepareCleared(30);
    Play([]
    {
        WantToTryAgainWithoutALife();
        Tap("FreeLivePopup/Join");
        WaitFor("TeamTabView/Solo");
        EXPECT_TRUE(SwitchSceneManager::IsInLobby());
    });
}

TEST_F(TeamTab, ALeaderSaysWhoHelpsToLeadAndWhoGoes)
{
    PrepareCleared(30);
    Play([]
    {
        Open();
        Band::SetMyUserName("Ann");
        Await(TeamDBController::Instance().CreateMyTeamAsync("Night Owls", "", 7, 0, false));
        Command::Run({"apply"});
        Tap("Band_ChatJoinRequest/Accept");
        WaitUntil([] { return TeamDBController::Instance().TeamData().Members.size() == 2; });

        Tap("TeamTabView/Group/Top");
        // Finds the mate by the "Card" picture behind the row, which sets it apart from the
        // leader's own. If no row matches, nothing is tapped and the next step on the bubble
        // fails. It searches again at each call, as the list may have been drawn anew after a
        // change of rank.
        const auto tapsMate = []
        {
            WaitUntil([] { return CanTap("TeamInfoPopup/Band_TeamMemberListItem"); });
            for (const Ref<Node>& row : WaitFor("TeamInfoPopup/Table/Content").Children())
                if (row->IsActive() && row->Find("Ground")->Get<Image>()->GetSprite().Get() == Sprite::Named("Card").Get())
                    return TapAt(OnScreen(*row));
        };
        tapsMate();
        EXPECT_FALSE(IsShown("Bubble/DemoteCoLeader"));
        Tap("Bubble/MakeCoLeader");
        Tap("CommonTwoButtonPopup/Green");
        WaitUntilGone("CommonTwoButtonPopup");
        tapsMate();
        EXPECT_FALSE(IsShown("Bubble/MakeCoLeader"));
        WaitFor("Bubble/DemoteCoLeader");
        Tap("Bubble/Kick");
        Tap("CommonTwoButtonPopup/Red");
        // The count falls back to 1 in the popup and also in the bar above the chat, which lies
        // beneath it and must hear of the change as well.
        WaitUntil([] { return TextOf("TeamInfoPopup/Info/Members") == "1/30"; });
        EXPECT_EQ(TextOf("TeamTabView/Group/Top/Members"), "1/30") << "above the chat";

        Tap("TeamInfoPopup/Edit");
        Tap("TeamEditPopup/Badge");
        Tap("SelectBadgePopup/Band_BadgeSelectButton");
        WaitUntilGone("SelectBadgePopup");
        Write("TeamEditPopup/Description", "hoo hoo");
        Tap("TeamEditPopup/Save");
        WaitUntil([] { return TextOf("TeamInfoPopup/Info/Description") == "hoo hoo"; });
        // This asks only that the old badge is gone, whichever one the first select button stands
        // for.
        EXPECT_NE(WaitFor("TeamTabView/Group/Top/Badge").Get<Image>()->GetSprite()->Name(), "img_teamBadge_08") << "above the chat";
        Tap("TeamInfoPopup/Leave");
        Tap("CommonTwoButtonPopup/Red");
        WaitFor("TeamTabView/Solo");
    });
}

TEST_F(TeamTab, ATapShowsWhatTheTeamHasDecidedMeanwhile)
{
    PrepareCleared(30);
    Play([]
    {
        Open();
        Band::SetMyUserName("Ann");
        TeamDBController& teams = TeamDBController::Instance();
        const auto found = Await(teams.SearchTeamAsync("", std::nullopt, 50)).data;
        // The team must be closed, so that joining leaves him waiting, and open to his level, so
        // that he is not turned away. The iterator points into the list above, which has to live
        // as long as it is used.
        const auto closed = std::ranges::find_if(found, [](const auto& team) { return team.IsClosed && team.MinLevel <= 30; });
        ASSERT_NE(closed, found.end());
        Await(teams.JoinTeamAsync(closed->UId, ""));
        Write("TeamTabView/Search/Name", closed->Name.c_str());
        Tap("TeamTabView/Search/Search");
        WaitFor("Band_TeamListItem/Pending");
        // Removes the request directly in the database, so the phone gets no word of it and goes
        // on showing it as pending. Only the next tap, on the row or on the tab, can bring out the
        // truth.
        const auto isRefused = [] { Sandbox::Database::Run("DELETE FROM band_waiting"); };
        isRefused();
        Tap("Band_TeamListItem");
        WaitUntil([] { return CanTap("TeamInfoPopup/Join"); });
        Tap("TeamInfoPopup/Join");
        WaitFor("Band_TeamListItem/Pending");
        isRefused();
        Tap("TeamTabView/Tabs/Search");
        WaitUntilGone("Band_TeamListItem/Pending");

        const std::string honeySpoons = Await(teams.SearchTeamAsync("Honey Spoons", std::nullopt, 1)).data.at(0).UId;
        // Joining works, but the read of the members after it fails, so the call reports an error
        // although he is in. Tapping the Join tab must then lead into the team and not offer
        // others.
        Sandbox::Servers::Spoil("/band/teams/members/read", Sandbox::Trouble::Fail);
        EXPECT_TRUE(Await(teams.JoinTeamAsync(honeySpoons, "")).HasError()) << "he is in, but could not hear of it";
        Tap("TeamTabView/Tabs/Join");
        WaitFor("TeamTabView/Group/Top");
        // The rank changes behind the phone's back too. Opening the team must fetch it, or Edit
        // would not be there to tap.
        Sandbox::Database::Run("UPDATE band_members SET rank = ? WHERE user = ?",
                               {int(Q7NPlatform::Band::MemberRank::CoLeader), Band::MyUserId()});
        Tap("TeamTabView/Group/Top");
        Tap("TeamInfoPopup/Edit");
        Write("TeamEditPopup/Description", "hoo hoo");
        Tap("TeamEditPopup/Save");
        WaitUntil([] { return TextOf("TeamInfoPopup/Info/Description") == "hoo hoo"; });
        EXPECT_TRUE(IsShown("TeamInfoPopup/Edit"));
    });
}

TEST_F(TeamTab, TheMembersStayWhereTheLeaderHasScrolledTo)
{
    PrepareCleared(30);
    Play([]
    {
        Open();
        Band::SetMyUserName("Ann");
        Await(TeamDBController::Instance().CreateMyTeamAsync("Night Owls", "", 7, 0, false));
        // Nine mates and the leader make ten members, enough for the list to scroll. The last has
        // index 9.
        for (int mate = 1; mate < 10; ++mate) Command::Run({"mate", "", "joins"});
        WaitUntil([] { return TeamDBController::Instance().TeamData().Members.size() == 10; });
        Tap("TeamTabView/Group/Top");
        WaitUntil([] { return CanTap("TeamInfoPopup/Edit"); });
        auto* const table = WaitFor("TeamInfoPopup/Table").Get<Q7NModule::UI::Extensions::TableView>();
        table->FocusItem(9, 1, 0);
        // Must be well away from the top, or a list that jumped back there on saving would pass
        // unnoticed. The same table is read again after the save, so the popup has to keep it.
        const float place = table->Content().AnchoredPosition().y;
        EXPECT_GT(place, 100);
        Tap("TeamInfoPopup/Edit");
        Write("TeamEditPopup/Description", "hoo");
        Tap("TeamEditPopup/Save");
        WaitUntil([] { return TextOf("TeamInfoPopup/Info/Description") == "hoo"; });
        EXPECT_NEAR(table->Content().AnchoredPosition().y, place, 1);
    });
}

// Goes through the buttons one after the other with the servers failing, and mends them wherever
// the next screen needs a real answer to open.
TEST_F(TeamTab, WithoutAnAnswerEachButtonSaysSo)
{
    PrepareCleared(30);
    Play([]
    {
        Open();
        Band::SetMyUserName("Ann");
        const auto expectsANotice = [](std::string_view button)
        {
            // The notice of the button before must be gone first, or it would be taken for the
            // answer to this one.
            WaitUntilGone("MessageBoxAnim");
            Tap(button);
            WaitFor("MessageBoxAnim");
        };
        // The list has to be loaded before the servers fail, else there would be no View button to
        // tap.
        WaitFor("Band_TeamListItem");
        Command::Run({"fail", "band"});
        expectsANotice("Band_TeamListItem/View");
        Write("TeamTabView/Search/Name", "night");
        expectsANotice("TeamTabView/Search/Search");
        Tap("TeamTabView/Tabs/Create");
        Write("Create/Card/Form/Name", "Night Owls");
        expectsANotice("Create/Card/Create");
        Command::Run({"mend"});
        // The name is not written again: the form must have kept it through the failed try.
        Tap("Create/Card/Create");
        WaitFor("TeamTabView/Group/Line");

        Command::Run({"apply"});
        WaitFor("Band_ChatJoinRequest");
        Command::Run({"fail", "band"});
        // Both buttons belong to one request, so a failed Accept has to leave it in place for
        // Decline to be tried.
        for (const char* answer : {"Band_ChatJoinRequest/Accept", "Band_ChatJoinRequest/Decline"}) expectsANotice(answer);
        Command::Run({"mend"});
        Tap("TeamTabView/Group/Top");
        Command::Run({"fail", "band"});
        Tap("TeamInfoPopup/Leave");
        expectsANotice("CommonTwoButtonPopup/Red");
        Tap("TeamInfoPopup/Edit");
        Write("TeamEditPopup/Description", "hoo");
        expectsANotice("TeamEditPopup/Save");
        Tap("TeamEditPopup/Close");
        Tap("TeamInfoPopup/Close");
        expectsANotice("TeamTabView/Group/Top");
        Command::Run({"mend"});
        Command::Run({"fail", "chat"});
        // The phone notices the lost connection only after a while, and what is sent before that
        // would not test the notice.
        WaitUntil([] { return !TeamDBController::Instance().IsSocketConnected(); });
        Write("Line/Words", "hoo");
        for (const char* request : {"Line/Send", "TeamTabView/Group/Ask"}) expectsANotice(request);
        EXPECT_EQ(TextOf("Line/Words"), "hoo") << "it is still to be said";
        Command::Run({"mend"});
        WaitUntil([] { return TeamDBController::Instance().IsSocketConnected(); });

        Command::Run({"offline"});
        WaitFor("TeamTabView/NoConnection");
        Command::Run({"online"});
        WaitFor("TeamTabView/Group/Line");
    });
}

TEST_F(TeamTab, WhoUpdatesFromTheVersionThatLostLivesIsPaidOnce)
{
    Sandbox::Settings::Set("app-version", "23.0801.00");
    AllowEvents({"zaffle3-race"});
    PrepareCleared(30);
    const int coins = Play([]
    {
        WaitForLobby();
        // Set at the end of the first session for the second: the stalled answer holds its entry
        // tasks at a known place, and the newer version makes it the first start after an update.
        Command::Run({"stall", "ranking"}); // the next entry waits for it
        Sandbox::Settings::Set("app-version", "24.0404.00");
        return Wallet::GetItemCount("coin");
    });
    const auto expectsHisGift = [coins]
    {
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 100);
        EXPECT_EQ(HeartBox::Lives().size(), 10u);
    };
    PlayAndKill([&]
    {
        // Between tasks there is none to ask for its name, so the pointer is tested first.
        WaitUntil([] { return LevelPageEnterTask::CurrentRunningTask && LevelPageEnterTask::CurrentRunningTask->Name == "BalloonRace"; });
        DataSyncMediator::OnDataSyncCompleted(); // the lobby is drawn anew when he has seen all
        Tap("MagicGloveGuidePopup/Claim"); // the update's other news
        WaitFor("HeartApologizePopup/Claim");
        Wait(1);
        Shoot("teams/apology");
        Tap("HeartApologizePopup/Claim");
        WaitUntilGone("HeartApologizePopup");
        // The gift is 100 coins and ten lives. It is checked right before the kill and again in
        // the next session, which must neither lose it nor pay it a second time.
        expectsHisGift();
    });
    Play([&]
    {
        WaitForLobby();
        expectsHisGift();
    });
}

TEST_F(TeamTab, ASearchEndsWithItsView)
{
    PrepareCleared(30);
    Play([]
    {
        Open();
        const auto rows = [] { return WaitFor("TeamTabView/Search/List/Table").Get<Q7NModule::UI::Extensions::TableView>()->ShownCount(); };
        const auto search = [](const char* name)
        {
            Write("TeamTabView/Search/Name", name);
            Tap("TeamTabView/Search/Search");
        };
        search("no such team");
        EXPECT_THAT(TextOf("MessageBoxAnim"), HasSubstr("No Results!"));
        WaitUntilGone("MessageBoxAnim");
        search("Honey Spoons");
        WaitUntil([&] { return rows() == 1; });
        Tap("TeamTabView/Tabs/Join");
        Tap("TeamTabView/Tabs/Search");
        // The search had narrowed the list to one row. More than one after leaving the view and
        // coming back means that the full list is there again.
        WaitUntil([&] { return rows() > 1; });
    });
}

TEST_F(TeamTab, ALongChatHasOnlyTheRowsThatAreSeen)
{
    PrepareCleared(30);
    Play([]
    {
        Open();
        Band::SetMyUserName("Ann");
        auto& teams = TeamDBController::Instance();
        Await(teams.CreateMyTeamAsync("Night Owls", "", 0, 0, false));
        for (int i = 0; i < 500; ++i) Await(teams.SendNormalChatMessageAsync(fmt::format("line {}", i)));
        Wait(1);
        WaitFor("TeamTabView/Group/Line");
        const auto* table = WaitFor("TeamTabView/Group/Chat/Table").Get<Q7NModule::UI::Extensions::TableView>();
        // 500 messages are in the chat, but the table may hold fewer than 12 rows, so rows must be
        // used again as it scrolls.
        EXPECT_LT(table->ShownCount(), 12);
        EXPECT_THAT(TextOf("Band_ChatNormal_Me"), HasSubstr("line 49"));
    });
}

}
