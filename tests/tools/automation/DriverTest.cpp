/*
 * Steers a running game as a separate program would, by a sandbox command that names an operation,
 * and reads the answers from the Journal's Driver channel. Call joins the two halves: it sends one
 * command and waits until the journal has grown. The tests compare the answers as JSON text, then
 * look at the game itself for what the operation has done. BecomeTester comes before the
 * operations that should work, since a plain player's call is answered with a failure.
 */
#include "game/levels/PlayerInfo.h"
#include "platform/account/TalvorHelper.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "sandbox/Journal.h"
#include "tests/game/economy/ads/Watching.h"
#include "tools/solver/SolverConfig.h"

using namespace Engine;
using Custom::PlayerInfo, Sandbox::Journal;
using Q7NPlatform::Store::Wallet, Q7NPlatform::Talvor::TalvorHelper;

namespace
{

/// A test driver outside the program has a tester's game do something.
class DriverTest : public GameTest
{
protected:
    DriverTest() { PrepareCleared(20); }

    static std::string Call(const std::string& operation)
    {
        // The count is taken before the command is sent, so that an answer left by an earlier call
        // cannot end the wait. The last entry is then taken as the answer, which holds only while
        // one call at a time is under way.
        const size_t before = Journal::Read(Journal::Driver).size();
        Sandbox::Command::Run({"call", operation});
        WaitUntil([&] { return Journal::Read(Journal::Driver).size() > before; });
        return WriteJson(Journal::Read(Journal::Driver).back().values);
    }
    static constexpr const char *yes = R"({"answer":true})", *no = R"({"answer":false})", *done = R"({"answer":null})";
};

TEST_F(DriverTest, ReachesMarkedOperationsOfTesters)
{
    Play([]
    {
        WaitForLobby();
        EXPECT_NE(Call("HeartTestHelper.IsHeartConsumed").find("failure"), std::string::npos) << "of a player";
        BecomeTester();
        EXPECT_EQ(Call("HeartTestHelper.IsHeartConsumed"), no);
        EXPECT_EQ(Call("ChallengeLevelTest.BasicTest"), done);
        EXPECT_NE(Call("GameSpeed.Pause").find("failure"), std::string::npos) << "no driver may call it";

        EnterLevel(1);
        WaitForTurn();
        Custom::SolverConfigHelper::WithView.set(false); // what others leave behind
        EXPECT_EQ(Call("CommonTestHelper.StartSolver"), R"({"answer":{"result":0,"comment":"Level 1 Cleared!"}})");
        EXPECT_TRUE(IsShown("ClearPopup")) << "where the driver goes on";
    });
}

TEST_F(DriverTest, HearsEachOfSeveralCallsInARow)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        const std::vector<std::string> asked{"PurchaseTestHelper.SetStartFlag", "PurchaseTestHelper.IsPurchaseComplete",
                                             "HeartTestHelper.IsHeartConsumed"};
        // The join makes sure that three commands have been handed over before this thread goes
        // on. Were one to replace another, the journal would never reach three entries and the
        // wait would fail.
        std::thread([&] // as another program does, between two looks
        {
            for (const std::string& operation : asked) Sandbox::Command::Run({"call", operation});
        }).join();
        WaitUntil([&] { return Journal::Read(Journal::Driver).size() >= asked.size(); });
        std::vector<std::string> answered;
        for (const Journal::Entry& entry : Journal::Read(Journal::Driver)) answered.push_back(entry.what);
        EXPECT_EQ(answered, asked);
    });
}

TEST_F(DriverTest, PutsEachFeatureThroughItsPaces)
{
    AllowEvents({"EndlessTreasure", "SeasonPass"});
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        for (const std::string test :
             {"DailyRewardTestHelper.TestProgress", "PiggyBankTestHelper.TestUnlock", "PiggyBankTestHelper.TestBuy",
              "EndlessTreasureTestHelper.TestProgress", "SeasonPassTestHelper.TestUnlock", "SeasonPassTestHelper.TestBuy",
              "SeasonPassTestHelper.TestSeasonOver", "ReadyPopupTestHelper.TestStartAsync", "ReadyPopupTestHelper.TestEndAsync"})
        {
            EXPECT_EQ(Call(test), done) << test;
            Wait(2);
            // Cutting at the dot turns "PiggyBankTestHelper.TestBuy" into "PiggyBankTestHelper",
            // whose IsTestSuccess is asked. TestStartAsync is only the first half of a test and so
            // answers no; TestEndAsync has to follow it in the list to make that a yes.
            EXPECT_EQ(Call(test.substr(0, test.find('.')) + ".IsTestSuccess"), test.ends_with("StartAsync") ? no : yes) << test;
        }
    });
}

TEST_F(DriverTest, GivesTheProgressBackAlsoAfterACrash)
{
    PlayAndKill([]
    {
        WaitForLobby();
        BecomeTester();
        Call("ReadyPopupTestHelper.TestStartAsync");
        // The session is killed with the test begun and not ended, so that the next one finds
        // borrowed progress.
        Step(2);
    });
    Play([]
    {
        WaitForPage();
        BecomeTester();
        for (int i = 0; i < 2; ++i) // the second time there is nothing to give back
        {
            EXPECT_EQ(Call("ReadyPopupTestHelper.TestEndAsync"), done);
            EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 20);
        }
    });
}

TEST_F(DriverTest, WhatItBuysComesOnce)
{
    // Play hands on what its function returns, here the coins after the purchase, for the second
    // session to compare.
    const int coins = Play([]
    {
        WaitForLobby();
        BecomeTester();
        const int before = Wallet::GetItemCount("coin");
        Call("PurchaseTestHelper.SetStartFlag");
        EXPECT_EQ(Call("PurchaseTestHelper.TestPurchase(coin1000)"), yes);
        Tap("SheetPositive");
        WaitUntil([=] { return Wallet::GetItemCount("coin") == before + 1000; });
        EXPECT_EQ(Call("PurchaseTestHelper.IsPurchaseComplete"), yes);
        return Wallet::GetItemCount("coin");
    });
    Play([=]
    {
        WaitForLobby();
        // This gives a purchase that is delivered a second time the chance to arrive before the
        // coins are counted.
        Wait(2);
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins);
    });
}

TEST_F(DriverTest, ShowsAVideo)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        WaitForAVideo();
        EXPECT_EQ(Call("RewardTestHelper.ShowVideoAd"), yes);
        SkipVideo();
        WaitUntil([] { return AdManager::Instance()->ImpressionCount() == 1; });
    });
}

TEST_F(DriverTest, ItsAccountEndsTheLoginThatIsOpen)
{
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        EXPECT_NE(Call("DatasyncTestHelper.SendToken").find("no login is open"), std::string::npos);
        // This opens the login that SendToken needs. The call above had none and was refused, and
        // the sheet must be up before the token is sent.
        Call("DatasyncTestHelper.SocialLoginFacebook");
        WaitFor("SheetChoice0");
        EXPECT_EQ(Call("DatasyncTestHelper.SendToken"), done);
        WaitUntil([] { return TalvorHelper::IsSocialLoggedIn(); });
    });
}

}
