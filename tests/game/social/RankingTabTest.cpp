/*
 * Plays through the lobby's ranking tab against the sandbox servers, the way a player would: by
 * taps, and by what can be read on the screen. Each test first prepares a player with a number of
 * cleared levels and then hands its steps to Play(). Nodes are found by their path, so renaming
 * one in the layout breaks the tests that name it. Answers come with a delay, so a step that
 * depends on one waits for a node or a condition first. Several tests spoil the servers to see the
 * tab without an answer.
 */
#include "game/social/rankings/RankingTab.h"
#include "engine/core/Vector.h"
#include "engine/scene/Template.h"
#include "game/data/EventStanding.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/lobby/rankings/RankingRow.h"
#include "platform/account/TalvorHelper.h"
#include "platform/band/TeamDBController.h"
#include "sandbox/backend/people/People.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/Await.h"
#include "tests/GameTest.h"
#include "ui_framework/widgets/TableView.h"

using namespace Engine;
using Sandbox::Command;

namespace
{

// Open() is static so that the lambdas given to Play() can call it without capturing anything. It
// returns only when the first row is there, because the list is empty until the service has
// answered.
struct RankingTabs : GameTest
{
    static void Open()
    {
        WaitForLobby();
        Tap("LeaderBoardTab");
        WaitFor("RankingTab/List/Table/Content/RankingRow");
    }
};

// His own row is pinned to the edge of the list on the side where his place lies, and goes away
// while the place itself is in view. The test takes it through all three states: place below, in
// view and above.
TEST_F(RankingTabs, HisOwnRowStaysInSightAndLeadsToHisPlace)
{
    PrepareCleared(150);
    Play([]
    {
        Open();
        EXPECT_THAT(TextOf("RankingTab/List/Mine"), testing::EndsWith("|150")) << "the start has told the service";
        Custom::UserProfile::UserProfileHelper::SetUserProfile(3, 0);
        Tap("RankingTab/Groups/Players");
        WaitFor("RankingTab/List/Mine/Look/Picture");
        EXPECT_EQ(Find("RankingTab/List/Mine/Look/Picture")->Get<Image>()->GetSprite()->Name(), "ProfileFrog");
        // Kept for the comparison at the end: now his place is further down, so the row sits at
        // the lower edge.
        const Vector3 below = Find("RankingTab/List/Mine")->Position();
        Tap("RankingTab/List/Mine");
        WaitUntilGone("RankingTab/List/Mine");

        auto& table = *Find("RankingTab/List/Table")->Get<Q7NModule::UI::Extensions::TableView>();
        // Read only after the pinned row has gone, which is the sign that the list has arrived at
        // his place.
        const Vector2 atHisPlace = table.Content().AnchoredPosition();
        table.FocusItem(0, 0, 0);
        EXPECT_TRUE(IsShown("RankingTab/List/Mine"));
        // Sets the position directly instead of scrolling there, and one frame has to be enough to
        // hide the pinned row.
        table.Content().SetAnchoredPosition(atHisPlace);
        Step();
        EXPECT_FALSE(IsShown("RankingTab/List/Mine")) << "not beside the one in the list, however short the scroll was";

        Tap("RankingTab/Ends/Down");
        WaitFor("RankingTab/List/Mine");
        EXPECT_GT(Find("RankingTab/List/Mine")->Position().y, below.y) << "his place is above now";
    });
}

TEST_F(RankingTabs, ATapOnARowOffersTheProfile)
{
    PrepareCleared(30);
    Play([]
    {
        Open();
        // Read before the popups open, to compare the name on the row with the one in the profile.
        const std::string row = TextOf("RankingTab/List/Table/Content/RankingRow");
        // Set before the tap that sends the request. The failure is used up by that first try, so
        // the same two taps succeed after the message has gone.
        Sandbox::Servers::Spoil("/band/teams/read", Sandbox::Reply::Failure("Invalid input"));
        Tap("RankingTab/List/Table/Content/RankingRow");
        Tap("RankingTab/Bubble");
        EXPECT_EQ(TextOf("MessageBoxAnim"), Localized("Custom_Team_network_is_unstable"));
        WaitUntilGone("MessageBoxAnim");
        Tap("RankingTab/List/Table/Content/RankingRow");
        Tap("RankingTab/Bubble");
        const std::string profile = TextOf("UserProfileViewPopup/Name");
        EXPECT_THAT(row, testing::HasSubstr(profile));
        EXPECT_NE(TextOf("UserProfileViewPopup/Helps"), "0") << "his team knows what he has given";
    });
}

// Ten levels are too few for a place among the first thousand, so the row shows 1000+ instead of a
// number, at the top of the list as well as at its end.
TEST_F(RankingTabs, WhoIsTooFarBackStandsBelowTheThousand)
{
    PrepareCleared(10);
    Play([]
    {
        Open();
        EXPECT_THAT(TextOf("RankingTab/List/Mine"), testing::StartsWith("1000+|"));
        Step(60);
        Shoot("ranking_unranked");
        Tap("RankingTab/Ends/Down");
        Step(30);
        EXPECT_EQ(TextOf("RankingTab/List/Mine").substr(0, 5), "1000+");
        // The list has far more places than nodes: rows exist only for what is in sight, so nobody
        // may look for a row by its place among the children.
        EXPECT_LT(Find("RankingTab/List/Table/Content")->Children().size(), 20u) << "only those in sight exist";
    });
}

TEST_F(RankingTabs, TeamsAndFriendsLeadToATeam)
{
    PrepareCleared(30);
    Play([]
    {
        using Q7NPlatform::Talvor::TalvorHelper;
        WaitForLobby();
        // The login asks for a choice first, so it is started, answered by the tap and only then
        // awaited. Waiting for it before the tap would hold up the very tap it needs.
        const auto login = TalvorHelper::SocialLogin(Q7NPlatform::Talvor::LoginBridge::TYPE::GOOGLE);
        Tap("SheetChoice0");
        Await(login);
        Open();
        for (const char* group : {"RankingTab/Groups/Teams", "RankingTab/Groups/Friends"})
        {
            Tap(group);
            Step(30);
            Tap("RankingTab/List/Table/Content/RankingRow");
            Tap("RankingTab/TeamBubble");
            Tap("TeamInfoPopup/Close");
            // The popup has to be gone before the next round, which taps on what lies under it.
            WaitUntilGone("TeamInfoPopup");
        }
        Shoot("ranking_friends");
    });
}

TEST_F(RankingTabs, ATeamWithoutAPlaceHasItsOwnRowToo)
{
    PrepareCleared(60);
    Play([]
    {
        auto& teams = Q7NPlatform::Band::TeamDBController::Instance();
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        // Joining has to wait until the team data of the player has come, and the row has to wait
        // until he has a team.
        WaitUntil([&] { return teams.IsMyDataKnown(); });
        // Looks for a team that will take him at once: not private, a required level below the 60
        // he has cleared, and fewer than 20 members.
        const auto open = std::ranges::find_if(Sandbox::People::Teams(), [](const auto& team)
        { return !team.isPrivate && team.requiredLevel < 60 && team.members.size() < 20; });
        Await(teams.JoinTeamAsync(open->id, "BySearch"));
        WaitUntil([&] { return teams.HasTeam(); });
        // The row is made straight from its template and not by the tab, so it hangs under the
        // level page and is found as RankingRow without the tab's path.
        const Ref<Node> row = Template::Named("RankingRow")->Make(LevelPage::Instance->GetNode());
        row->Get<Custom::RankingRow>()->SetOwnTeamWithoutRank();
        EXPECT_THAT(TextOf("RankingRow"), testing::StartsWith("1000+|" + open->name));
    });
}

// The service still has the name User552156 for him. Because the entry carries his own user id,
// the row shows the name set on the device instead.
TEST_F(RankingTabs, HisOwnRowHasHisNameBeforeTheServiceKnowsIt)
{
    PrepareCleared(60);
    Play([]
    {
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        Q7NPlatform::Vudazadaz::PlayerItemData told;
        told.userId = Q7NPlatform::Talvor::TalvorHelper::UserId();
        told.name = "User552156";
        const Ref<Node> row = Template::Named("RankingRow")->Make(LevelPage::Instance->GetNode());
        row->Get<Custom::RankingRow>()->SetData(*New<Q7NPlatform::Vudazadaz::VudazadazPlayerItemData>(told, 7));
        EXPECT_THAT(TextOf("RankingRow"), testing::HasSubstr("|Biscuit|"));
    });
}

/// The map's levels, and those of his cups.
TEST_F(RankingTabs, TheServiceHearsBothScores)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        // Set before the level is won, since the win is what sends both scores.
        EventStanding::ClearedInCups = 7;
        EnterLevel(31);
        WinLevel();
        // Reads the latest request anew at each call, so WaitUntil can poll it. It relies on at
        // least one update having been sent, which the start of the game does.
        const auto told = [] { return Sandbox::Servers::Requests("/leaderboard/players/update").back().Json(); };
        // The update follows the win with a delay, and older ones still carry the old score. 30
        // levels cleared before and this one make 31; the cups stay apart as 7.
        WaitUntil([&] { return told().at("score1") == 31; });
        EXPECT_EQ(told().at("score2"), 7);
    });
}

TEST_F(RankingTabs, WithoutAnAnswerItSaysSoAndTheNextLookFindsItAgain)
{
    PrepareCleared(30);
    // The service must already fail when the game starts, so this is done in Prepare() and not in
    // the steps below.
    Prepare([] { Command::Run({"fail", "leaderboard"}); });
    Play([]
    {
        WaitForLobby();
        Tap("LeaderBoardTab");
        WaitFor("RankingTab/List/Offline");
        EXPECT_FALSE(IsShown("RankingTab/List/Mine"));
        // Mending alone changes nothing on the screen; it is the tap on a group that asks again.
        Command::Run({"mend"});
        Tap("RankingTab/Groups/Teams");
        WaitFor("RankingTab/List/Table/Content/RankingRow");
        EXPECT_FALSE(IsShown("RankingTab/List/Offline"));

        Tap("RankingTab/Regions/Country");
        EXPECT_FALSE(IsShown("RankingTab/Regions/World/On"));
        // Teams is already the chosen group. Tapping it once more still sets the region back from
        // the country to the world.
        Tap("RankingTab/Groups/Teams");
        EXPECT_TRUE(IsShown("RankingTab/Regions/World/On")) << "the chosen group begins anew";
        Find("RankingTab")->Get<Custom::RankingTab>()->ShowHallOfFame();
        WaitFor("RankingTab/List/Offline");
    });
}

// Nothing is compared at the end: the test passes if the late answer does no harm once the tab
// that asked for it is gone.
TEST_F(RankingTabs, AnAnswerThatComesAfterTheLobbyIsNotWaitedFor)
{
    PrepareCleared(30);
    Play([]
    {
        using Sandbox::Servers;
        WaitForLobby();
        // Holds back every answer of the service until Release(), so the request is sure to be
        // open when the lobby is left.
        Servers::Spoil("/leaderboard", Sandbox::Trouble::Stall, Servers::Always);
        Tap("LeaderBoardTab");
        WaitFor("RankingTab/List/Loading");
        EnterLevel(31);
        Servers::Mend();
        Servers::Release();
        // Gives the late answer time to arrive while the level is running.
        Wait(1);
    });
}

}
