/*
 * Plays a ranked race in seasons against a sandbox service: a player joins a group, gains a point
 * for a level, and is paid by his rank when the season is over. HeroRush::Instance() holds his
 * standing within a session, and the service keeps it between sessions. Commands end a season or
 * begin the next, and Servers spoils single answers to show what a player sees when the service is
 * slow, refuses or is gone. After the end the order is fixed: claim the prize, then leave the old
 * rush, and then the next can be joined.
 */
#include "game/events/hero_rush/HeroRush.h"
#include "engine/scene/Template.h"
#include "game/data/Items.h"
#include "game/events/hero_rush/HeroRushPopups.h"
#include "game/events/hero_rush/RushButton.h"
#include "game/events/hero_rush/RushPopupCores.h"
#include "game/lobby/LevelPage.h"
#include "platform/band/TeamDBController.h"
#include "platform/store/Wallet.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

using namespace Engine;
using Custom::HeroRush, Sandbox::Command;

namespace
{

struct HeroRushes : GameTest
{
    // The rush is let in under this name, not under that of its class.
    HeroRushes() { AllowEvents({"MerrikRush"}); }
    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Coin); }
    // The level must be the next one open to the player. It does not wait for the lobby, because
    // an invitation may come up before the lobby is free.
    static void WinAndReturn(int level)
    {
        EnterLevel(level);
        WinLevel();
        Tap("ClearPopup/Next");
    }
};

TEST_F(HeroRushes, TheFirstOneLeadsFromTheNameOverTheIconToTheRules)
{
    // With 41 levels cleared there is no icon yet; the win of level 42 brings the invitation.
    PrepareCleared(41);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("HeroRushIcon"));
        WinAndReturn(42);
        Tap("HeroRushJoinPopup/Join");
        // Closing the popup without a name does not stop the joining.
        Tap("InputNamePopup/Close");
        WaitFor("UITutorialPopup");
        Tap("HeroRushIcon");
        WaitFor("HeroRushMainPopup");
        WaitFor("UITutorialPopup");
        Tap("HeroRushMainPopup/Info");
        Tap("HeroRushTutorialPopup/Curtain");
        Tap("HeroRushMainPopup/Play");
        WaitForLobby();
        WinAndReturn(43);
        WaitForLobby();
        // Level 42 was won before he joined and does not count, so level 43 gives the first point.
        EXPECT_EQ(HeroRush::Instance()->MyRow()->Score, 1);
        // The icon is redrawn some time after the standings change, hence a wait and not a single
        // look.
        WaitUntil([] { return TextOf("HeroRushIcon/Place") == fmt::format("#{}", HeroRush::Instance()->MyRow()->Rank); });
    });
    Pass(TimeSpan::FromMinutes(5));
    Play([]
    {
        WaitForLobby();
        Tap("HeroRushIcon");
        WaitUntil([] { return CanTap("HeroRushMainPopup/Play"); });
        // Rows are tapped in turn until one opens a bubble. After that no more are tapped, so the
        // bubble stays for the picture.
        for (const Ref<Node>& row : WaitFor("HeroRushMainPopup/Table/Content").Children()) // some of his rivals have a team
            if (!IsShown("HeroRushMainPopup/Bubble")) TapAt(OnScreen(*row));
        Wait(0.3);
        Shoot("hero_rush/team");
        Tap("HeroRushMainPopup/Bubble");
        Tap("TeamInfoPopup/Close");
        Tap("HeroRushMainPopup/Play"); // no lesson lies over it
    });
}

TEST_F(HeroRushes, WhoDeclinesItHasOneEntryForOtherOffers)
{
    PrepareCleared(41);
    Play([]
    {
        WaitForLobby();
        WinAndReturn(42);
        Tap("HeroRushJoinPopup/Close");
        // The refusal keeps the invitation away after level 43, so the lobby comes free there.
        // After level 44 it is back.
        WaitForLobby();
        WinAndReturn(43);
        WaitForLobby();
        WinAndReturn(44);
        WaitFor("HeroRushJoinPopup");
    });
}

TEST_F(HeroRushes, ItsIconComesWhenTheServiceHasToldTheSeason)
{
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        WaitFor("HeroRushIcon");
    });
    // He is still in the rush, but at this start nobody tells the game about the season, so the
    // icon stays away.
    Prepare([] { Command::Run({"offline"}); });
    Play([]
    {
        WaitForLobby();
        // Gives a wrong icon the time to appear, since a look at the very start would prove
        // nothing.
        Wait(1);
        EXPECT_FALSE(IsShown("HeroRushIcon"));
    });
}

TEST_F(HeroRushes, ALinkToItsStandingsSaysWhenThereAreNone)
{
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        // Keeps the lesson that comes with the first look at the standings from lying over the
        // popup.
        HeroRush::KnowsTheRules = true;
        // Opens the popup by name, as a link would, without asking first whether he has joined. It
        // is started and not awaited, so that the test can go on while it is open.
        PopupUtility::ShowByNameAsync("HeroRushMainPopup").Start();
        WaitFor("HeroRushMainPopup/List/Offline");
        Wait(0.5);
        Shoot("hero_rush/no_standings");
        // Joins behind the open popup, which must replace its note with the rows without being
        // opened again.
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        WaitFor("HeroRushMainPopup/Table/Content/HeroRushRow");
        EXPECT_FALSE(IsShown("HeroRushMainPopup/List/Offline"));
    });
}

TEST_F(HeroRushes, ATapThatComesTooLateToJoinSaysThatThereAreNoStandings)
{
    PrepareCleared(60);
    // The session hands back the seconds left to join, which pass between the sessions, so the
    // next start comes just after the deadline.
    const double left = Play([]
    {
        WaitForLobby();
        WaitUntil([] { return HeroRush::Instance()->CanJoin(); });
        return HeroRush::Instance()->TimeUntil(&HeroRush::Season::lastTimeToJoin).TotalSeconds();
    });
    Pass(TimeSpan::FromSeconds(left));
    Play([]
    {
        WaitForLobby();
        HeroRush::KnowsTheRules = true;
        // While joining is possible Open shows the invitation, as the next test relies on. Past
        // the deadline it leads to the standings, which have only a note to show.
        HeroRush::Instance()->Open().Start();
        WaitFor("HeroRushMainPopup/List/Offline");
    });
}

TEST_F(HeroRushes, WhoIsNotLetInIsNotToldThatHisPhoneIsOffline)
{
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        WaitUntil([] { return HeroRush::Instance()->CanJoin(); });
        HeroRush::Instance()->Open().Start();
        WaitFor("HeroRushJoinPopup/Join");
        // The time runs out while the invitation is on the screen, so his tap is turned down by
        // the rules and not by a lost connection.
        Pass(HeroRush::Instance()->TimeUntil(&HeroRush::Season::lastTimeToJoin));
        Tap("HeroRushJoinPopup/Join");
        Tap("InputNamePopup/Close");
        EXPECT_THAT(TextOf("MessageBoxAnim"), testing::HasSubstr("can't join"));
        EXPECT_FALSE(IsShown("NoConnectionPopup"));
    });
}

TEST_F(HeroRushes, AButtonOnAnyScreenFollowsTheRush)
{
    using Custom::RushButton;
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        // The button is made from its template right under the lobby page, to show that it needs
        // no popup around it.
        const Ref<Node> node = Template::Named("RushButton")->Make(LevelPage::Instance->GetNode());
        RushButton& button = *node->Get<RushButton>();
        std::string opened;
        // The button chooses by its state which of the two functions to call. Their words are
        // strung together, so \"join rush\" proves both the order and that each was called once.
        button.ShowRushJoinPopup = [&] { opened += "join "; };
        button.ShowRushPopup = [&] { opened += "rush"; };
        WaitUntil([&] { return button.ButtonState() == RushButton::State::Joinable; });
        button.OnClickButton();
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        EXPECT_EQ(button.ButtonState(), RushButton::State::InProgress);
        Await(Q7NPlatform::Band::TeamDBController::Instance().ChangeNameAsync("Biscuit"));
        WaitUntil([] { return HeroRush::Instance()->MyRow()->Name == "Biscuit"; }); // the group hears it without another win
        button.OnClickButton();
        EXPECT_EQ(opened, "join rush");
        Command::Run({"season", "rush", "end"});
        // The command changes the season on the service; the button learns of it through this
        // refresh.
        Await(HeroRush::Instance()->Refresh());
        EXPECT_EQ(button.ButtonState(), RushButton::State::Claim);
    });
}

TEST_F(HeroRushes, WhoLeavesHisTeamWhileHeLooksAtTheGroupStandsThereWithoutIt)
{
    PrepareCleared(60);
    Play([]
    {
        auto& teams = Q7NPlatform::Band::TeamDBController::Instance();
        const auto hasTeam = []
        {
            const auto& team = HeroRush::Instance()->MyRow()->TeamInfo;
            // A row can be without team data, so that is tested before the team is asked.
            return team && team->HasTeam();
        };
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        // The service must have told his own data before a team is made for him.
        WaitUntil([&] { return teams.IsMyDataKnown(); });
        Await(teams.CreateMyTeamAsync("Waffles", "", 1, 0, false));
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        EXPECT_TRUE(hasTeam());
        HeroRush::KnowsTheRules = true;
        PopupUtility::ShowByNameAsync("HeroRushMainPopup").Start();
        WaitFor("HeroRushMainPopup/Play");
        // Nothing here calls Refresh, so the row has to lose its team by itself while the list is
        // open, which may take a while.
        Await(teams.LeaveTeamAsync());
        WaitUntil([&] { return !hasTeam(); });
    });
}

TEST_F(HeroRushes, HisOwnRowStopsAtTheFootOfTheListAndLeavesOverItsHead)
{
    PrepareCleared(60);
    Play([]
    {
        constexpr int rank = 7;
        // Row 7 reaches from 6 to 7 row heights below the head of the list.
        constexpr float height = Custom::RankedRow::Size.y, place = rank * height; // its lower end
        WaitForLobby();
        HeroRush::KnowsTheRules = true;
        const Custom::ContestResult group = Custom::ContestResult::Sample({{"Biscuit", 9}, {"Nougat", 9}}, 1);
        auto& rows = group.standings->itemDatas;
        // Fills the list up to 14 places with further references to the last row. The swap then
        // puts his row at index 6, where rank 7 belongs.
        rows.resize(14, Ref(rows.back()));
        std::swap(rows.front(), rows[rank - 1]);
        rows[rank - 1]->Rank = rank;
        PopupUtility::Show<Custom::HeroRushMainPopup>(group);
        WaitFor("HeroRushMainPopup/Table/Content/HeroRushRow");
        const auto& table = WaitFor("HeroRushMainPopup/List").Get<Custom::RankedList>()->Table();
        const float view = table.GetNode().Size().y;
        // The window shows the heights from scrolled to scrolled + view. Say it is 5 rows high: at
        // 1.5 it ends at 6.5 and cuts his row in half, so a copy stands at the foot; at 2 it ends
        // at 7 and the row itself is whole. Once the row slides out over the head, no copy comes
        // back.
        const std::pair<float, bool> cases[]{
            {0, true}, {place - view - height / 2, true}, {place - view, false}, {place - height / 2, false}, {place + height / 2, false}};
        for (const auto& [scrolled, isAtFoot] : cases)
        {
            table.Content().SetAnchoredPosition({0, scrolled});
            // The list needs a few frames to follow its new position.
            Step(2);
            EXPECT_EQ(IsShown("HeroRushMainPopup/Foot/Mine"), isAtFoot) << scrolled;
        }
    });
}

/// Ann plays on, and Bob sees it.
TEST_F(HeroRushes, TwoPhonesSeeEachOthersPointsAndBothOpenTheirChests)
{
    // The name is set before joining, so that the row in the group bears it from the beginning.
    const auto start = [](const char* name)
    {
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName(name);
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
    };
    // Gives the points directly instead of playing the levels; zero levels give none.
    const auto win = [](int levels)
    {
        while (levels-- > 0) Await(HeroRush::Instance()->CountLevel());
    };
    // Gives -1 for a name that is not in the group, which cannot be mistaken for a score of 0.
    const auto pointsOf = [](const char* name)
    {
        const auto& rows = HeroRush::Instance()->CurrentGroup()->itemDatas;
        const auto row = std::ranges::find(rows, name, [](const auto& each) { return each->Name; });
        return row == rows.end() ? -1 : (*row)->Score;
    };
    UsePhone("A");
    PrepareCleared(60);
    // Ann's game runs on its own up to Yield and stands still there while Bob plays. GoOn lets it
    // continue on the same screen, without a new start.
    GameProcess ann = PlayMeanwhile([&]
    {
        start("Ann");
        win(12);
        Yield();

        WaitForLobby();
        Tap("HeroRushIcon");
        WaitFor("HeroRushMainPopup/1");
        // Bob has 13 points from win and one from the level he really played, 14 in sum against
        // Ann's 12.
        EXPECT_EQ(pointsOf("Bob"), 14);
        EXPECT_EQ(HeroRush::Instance()->MyRow()->Rank, 2);
    });
    UsePhone("B");
    PrepareCleared(60);
    Play([&]
    {
        start("Bob");
        WaitUntil([] { return TextOf("HeroRushIcon/Place") == fmt::format("#{}", HeroRush::Instance()->MyRow()->Rank); });
        EXPECT_NE(TextOf("HeroRushIcon/Place"), "#1");
        EXPECT_EQ(pointsOf("Ann"), 12);
        // Passes Ann's 12 points. The real level after it brings him back into the lobby, where
        // the icon shows the new place.
        win(13);
        WinAndReturn(61);
        Tap("HavingFunPopup/Close");
        WaitForLobby();
        WaitUntil([] { return TextOf("HeroRushIcon/Place") == "#1"; });
    });
    ann.GoOn();
    Prepare([]
    {
        Command::Run({"season", "rush", "next"});
        // Without an answer from the service the next start cannot tell who won, so the result
        // must wait.
        Command::Run({"stall", "ranking"});
    });
    // Ann came second and gets 100 coins, Bob came first and gets 200.
    for (const auto& [phone, coins] : {std::pair("A", 100), std::pair("B", 200)})
    {
        UsePhone(phone);
        Play([coins]
        {
            WaitForLobby();
            const int before = Coins();
            EXPECT_FALSE(IsShown("HeroRushResultPopup")) << "the service does not answer";
            Command::Run({"mend"});
            // The answer comes when he is already in the lobby, so the prize is announced on the
            // icon and no popup breaks in.
            WaitUntil([] { return IsShown("HeroRushIcon/Prize"); });
            Tap("HeroRushIcon");
            Tap("HeroRushResultPopup/Claim");
            Tap("HeroRushGainItemPopup/Claim");
            WaitUntilGone("HeroRushGainItemPopup");
            EXPECT_EQ(Coins(), before + coins);
            // Both phones talk to the same service, so it has to be stalled again before the other
            // one starts.
            Command::Run({"stall", "ranking"});
        });
    }
}

TEST_F(HeroRushes, WhoHasNoPointsWinsNoChestThoughNobodyHasMore)
{
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        Command::Run({"season", "rush", "end"});
        // With no points in the group he still ranks first, so the rank alone must not decide
        // about a chest.
        EXPECT_EQ(HeroRush::Instance()->MyRow()->Rank, 1);
    });
    Play([]
    {
        WaitFor("HeroRushResultPopup");
        Wait(1);
        Shoot("hero_rush/no_points");
        EXPECT_FALSE(IsShown("HeroRushResultPopup/Claim"));
        // Holds back the answer to his leaving, to see whether the game locks the screen
        // meanwhile.
        Sandbox::Servers::Spoil("/ranking/Confirm", Sandbox::Trouble::Stall);
        Tap("HeroRushResultPopup/Continue");
        Wait(1);
        EXPECT_FALSE(WasLogged("Activated ScreenLock")) << "the lobby waits for the answer, too";
        Sandbox::Servers::Release();
        // He has left when there is no rush of his own any more, which happens after the held
        // answer is released.
        WaitUntil([] { return !HeroRush::Instance()->Mine(); }); // he may join the next
        EXPECT_FALSE(WasLogged("cannot get reward"));
    });
}

/// What another popup about the rush would be made of.
TEST_F(HeroRushes, ItsCoresClaimAndTakeLeaveForAnyPopup)
{
    using Custom::RushGainRewardPopupCore, Custom::RushJoinPopupCore, Custom::RushPopupCore;
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        const auto make = [](const char* name) { return Template::Named(name)->Make(LevelPage::Instance->GetNode()); };
        const Ref<Node> invitation = make("RushJoinPopupCore");
        bool hasJoined = false;
        // The core does not show the outcome itself but reports it to whoever owns the popup.
        invitation->Get<RushJoinPopupCore>()->OnReceiveJoinResult = [&](bool joined) { hasJoined = joined; };
        Await(invitation->Get<RushJoinPopupCore>()->OnClickContinue());
        EXPECT_TRUE(hasJoined);
        invitation->Destroy();

        // Twelve points put him in first place, which the row and the 200 coins below rely on.
        for (int level = 0; level < 12; ++level) Await(HeroRush::Instance()->CountLevel());
        Await(HeroRush::Instance()->Refresh());
        const Ref<Node> node = make("RushPopupCore");
        RushPopupCore& core = *node->Get<RushPopupCore>();
        Await(core.Init());
        EXPECT_FALSE(core.IsNeedClaim());
        EXPECT_TRUE(IsShown("RushPopupCore/Continue"));
        const Ref<Node> row = make("RushItem");
        row->Get<Custom::RushItem>()->SetData(*HeroRush::Instance()->MyRow());
        EXPECT_THAT(TextOf("RushItem"), testing::StartsWith("1|"));
        WaitFor("RushItem/Reward/Chest");
        row->Destroy();
        Command::Run({"season", "rush", "end"});
        Await(HeroRush::Instance()->Refresh());
        // The core is set up anew after the refresh, and now finds a finished season with a prize
        // to claim.
        Await(core.Init());
        EXPECT_TRUE(core.IsNeedClaim());

        const int before = Coins();
        std::optional<RewardInfos> claimed, left;
        int answers = 0;
        // Counts the calls as well, because a refusal gives an empty prize and silence gives no
        // call at all.
        core.OnClickClaimButton = [&](std::optional<RewardInfos> prize)
        {
            claimed = std::move(prize);
            ++answers;
        };
        const char* const path = "/ranking/ReceiveReward";
        Sandbox::Servers::Spoil(path, Sandbox::Reply{.body = R"({"result": "failure", "reason": "Ranking is still ongoing"})"});
        Await(core.OnClickClaim());
        EXPECT_TRUE(answers == 1 && !claimed) << "refused";
        // A dropped answer leaves open whether he was paid, so the core reports nothing and a new
        // tap is allowed.
        Sandbox::Servers::Spoil(path, Sandbox::Trouble::Drop);
        Await(core.OnClickClaim());
        EXPECT_EQ(answers, 1) << "nobody answered, so he can try again";
        // Started but not awaited, so the claim below meets one that is under way. Both must give
        // the same prize, and the coins must rise by 200, not by 400.
        const auto tapBefore = HeroRush::Instance()->Claim(); // the service still thinks about it
        Await(core.OnClickClaim());
        ASSERT_TRUE(claimed);
        EXPECT_EQ(Await(tapBefore), claimed);
        EXPECT_EQ(Coins(), before + 200);
        const Ref<Node> prize = make("RushGainRewardPopupCore");
        prize->Get<RushGainRewardPopupCore>()->OnClickTap = [&](std::optional<RewardInfos> rewards) { left = rewards; };
        prize->Get<RushGainRewardPopupCore>()->Setup(*claimed);
        // The tap on the prize hands the rewards on and leaves the rush, after which Mine() is
        // empty.
        Await(prize->Get<RushGainRewardPopupCore>()->OnClick());
        EXPECT_EQ(left, claimed);
        EXPECT_FALSE(HeroRush::Instance()->Mine());
    });
}

TEST_F(HeroRushes, WhoWasPaidButCouldNotLeaveIsPromisedNoOtherPrize)
{
    using Sandbox::Servers;
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        for (int level = 0; level < 12; ++level) Await(HeroRush::Instance()->CountLevel());
        Command::Run({"season", "rush", "next"});
    });
    Play([]
    {
        // Paying still works and only the leaving fails, for as long as Mend is not called.
        Servers::Spoil("/ranking/Confirm", Sandbox::Trouble::Fail, Servers::Always);
        Tap("HeroRushResultPopup/Claim");
        Tap("HeroRushGainItemPopup/Claim");
        WaitForLobby();
        // The prize is already paid, so the icon must not promise it again although the old rush
        // is still his.
        EXPECT_FALSE(IsShown("HeroRushIcon/Prize"));
        // Tapping the icon tries to leave once more and tells that it failed. After Mend the same
        // tap gets through to the next invitation.
        Tap("HeroRushIcon");
        WaitFor("MessageBoxAnim");
        Servers::Mend();
        Tap("HeroRushIcon");
        WaitFor("HeroRushJoinPopup"); // the next one
    });
}

TEST_F(HeroRushes, TheFirstPlaceOpensItsChestOnce)
{
    PrepareCleared(60);
    // The coins are handed out of the session, as the later ones compare with them.
    const int before = Play([]
    {
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        EXPECT_TRUE(Await(HeroRush::Instance()->Join()));
        for (int level = 0; level < 12; ++level) Await(HeroRush::Instance()->CountLevel());
        Command::Run({"season", "rush", "next"});
        return Coins();
    });
    Play([&]
    {
        // Without Servers::Always the false answer does not last into the next session, where the
        // same prize is paid.
        Sandbox::Servers::Spoil("/ranking/ReceiveReward", Sandbox::Reply{.body = R"({"result": "failure", "reason": "invalid input"})"});
        Tap("HeroRushResultPopup/Claim");
        WaitFor("AlarmPopup");
        EXPECT_TRUE(WasLogged("reason : FailInvalidInput"));
        EXPECT_EQ(Coins(), before);
    });
    Play([&]
    {
        Tap("HeroRushResultPopup/Claim");
        WaitFor("HeroRushGainItemPopup");
        EXPECT_EQ(Coins(), before + 200) << "booked before he sees it";
        Tap("HeroRushGainItemPopup/Claim");
        WaitForLobby();
        WaitUntilGone("HeroRushIcon");
        // Claiming has also taken him out of the old rush, so the new season is open to him.
        EXPECT_TRUE(HeroRush::Instance()->CanJoin());
    });
    Play([&]
    {
        WaitForLobby();
        // A further start must not pay a second time.
        EXPECT_EQ(Coins(), before + 200);
    });
}

}
