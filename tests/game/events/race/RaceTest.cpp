#include "game/events/race/Race.h"
#include "game/data/Items.h"
#include "platform/band/Band.h"
#include "platform/store/Wallet.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

using namespace Engine;
using Custom::Race;
using Sandbox::Command, Sandbox::Servers, Sandbox::Trouble;

namespace
{

struct Races : GameTest
{
    Races() { AllowEvents({"zaffle3-race"}); }
    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Coin); }
    static void JoinAtTheIcon()
    {
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        Tap("MerrikRaceIcon");
        Tap("MerrikRaceEnterPopup/Join");
        Tap("EventStartRewardPopup/Claim");
        Tap("MerrikRaceProgressPopup/Play");
        WaitForLobby();
    }
    static void WinAndReturn(int level)
    {
        EnterLevel(level);
        WinLevel();
        Tap("ClearPopup/Next");
    }
};

TEST_F(Races, TheSecondLobbyOffersTheRaceAndEachWinRaisesTheBalloon)
{
    PrepareCleared(25);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("MerrikRaceEnterPopup"));
        WinAndReturn(26);
        Tap("MerrikRaceEnterPopup/Close");
        WaitForLobby();
        WinAndReturn(27);
        WaitForLobby();
        JoinAtTheIcon();
        WinAndReturn(28);
        WaitForLobby();
        EXPECT_EQ(Race::Instance()->MyRow()->Score, 1);
        EXPECT_EQ(TextOf("MerrikRaceIcon/Badge"), "1");
    });
}

TEST_F(Races, TheFirstPrizeIsPaidOnceWhateverIsLostOnTheWay)
{
    PrepareCleared(30);
    const int before = Play([]
    {
        WaitForLobby();
        JoinAtTheIcon();
        for (int level = 0; level < 15; ++level) Await(Race::Instance()->CountLevel());
        Command::Run({"season", "race", "next"});
        return Coins();
    });
    PlayAndKill([] // the service has given the prize, and the game does not hear of it
    {
        Servers::Spoil("/ranking/ReceiveReward", Trouble::LoseReply);
        WaitForLobby();
        EXPECT_EQ(Race::Instance()->GetState(), Race::State::Finished);
    });
    PlayAndKill([&] // booked, but never seen
    {
        Servers::Spoil("/ranking/Confirm", Trouble::Fail, Servers::Always);
        WaitFor("MerrikRaceProgressPopup/Claim");
        EXPECT_EQ(Coins(), before + 500);
    });
    Play([&]
    {
        Tap("MerrikRaceEnterPopup/Again");
        Tap("MerrikRaceProgressPopup/Play");
        WaitForLobby();
        EXPECT_EQ(Coins(), before + 500);
        EXPECT_EQ(Race::Instance()->MyRow()->Score, 0) << "the next race";
    });
}

TEST_F(Races, WithoutAPrizeTheStandingsCloseAndTheNextRaceIsOffered)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        JoinAtTheIcon();
        Command::Run({"rivals", "15"});
    });
    Pass(TimeSpan::FromMinutes(10));
    Play([]
    {
        WaitFor("MerrikRaceProgressPopup");
        WaitUntilGone("MerrikRaceProgressPopup");
        WaitFor("MerrikRaceEnterPopup/Join");
    });
}

}
