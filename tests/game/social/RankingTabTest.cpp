#include "engine/core/Vector.h"
#include "sandbox/Command.h"
#include "tests/GameTest.h"

using namespace Engine;
using Sandbox::Command;

namespace
{

struct RankingTabs : GameTest
{
    static void Open()
    {
        WaitForLobby();
        Tap("LeaderBoardTab");
        WaitFor("RankingTab/List/Table/Content/RankingRow");
    }
};

TEST_F(RankingTabs, HisOwnRowStaysInSightAndLeadsToHisPlace)
{
    PrepareCleared(150);
    Play([]
    {
        Open();
        EXPECT_THAT(TextOf("RankingTab/List/Mine"), testing::EndsWith("|150")) << "the start has told the service";
        const Vector3 below = Find("RankingTab/List/Mine")->Position();
        Tap("RankingTab/List/Mine");
        WaitUntilGone("RankingTab/List/Mine");
        Tap("RankingTab/List/Down");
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
        const std::string row = TextOf("RankingTab/List/Table/Content/RankingRow");
        Tap("RankingTab/List/Table/Content/RankingRow");
        Tap("RankingTab/Bubble");
        const std::string profile = TextOf("UserProfileViewPopup/Name");
        EXPECT_THAT(row, testing::HasSubstr(profile));
    });
}

TEST_F(RankingTabs, WithoutAnAnswerItSaysSoAndTheNextLookFindsItAgain)
{
    PrepareCleared(30);
    Prepare([] { Command::Run({"fail", "leaderboard"}); });
    Play([]
    {
        WaitForLobby();
        Tap("LeaderBoardTab");
        WaitFor("RankingTab/List/Offline");
        EXPECT_FALSE(IsShown("RankingTab/List/Mine"));
        Command::Run({"mend"});
        Tap("RankingTab/Groups/Teams");
        WaitFor("RankingTab/List/Table/Content/RankingRow");
        EXPECT_FALSE(IsShown("RankingTab/List/Offline"));
    });
}

}
