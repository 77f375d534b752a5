// What a player has paid for, when two saves meet and he keeps one.
#include "engine/core/Calendar.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/Purchases.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/events/win_streak/WinStreakHelper.h"
#include "game/rewards/CustomHeartController.h"
#include "platform/store/Wallet.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/game/cloud_save/CloudSaves.h"
#include "tests/game/economy/shop/Buying.h"

using namespace Engine;
using Q7NPlatform::Lustrane::LustraneHelper, Q7NPlatform::Lustrane::SyncResult, Q7NPlatform::Store::Wallet;
using Sandbox::Command, Sandbox::Servers, Sandbox::Trouble, testing::HasSubstr;

namespace
{

// Phones and purchases are scripted here, and Owned() folds the result into one line of text, so a
// purchase lost or doubled shows as a different string.
struct PaidFor : CloudSave
{
    PaidFor()
    {
        AllowEvents({"SeasonPass"});
        Calendar::FollowFrames(DateTime(2024, 11, 5, 12));
    }

    // The sale is started first and stays pending, and the tap on the pay sheet answers it.
    // Awaiting it before the tap would wait for an answer that nobody gives.
    static void Buy(const std::string& item)
    {
        WaitForTheStore();
        const StoreSystem::Sale quietly{.where = "test", .showGainAnimation = false, .showSuccessPopup = false};
        const Task<bool> sale = item == PiggyBankHelper::ShopItemId ? StoreSystem::BuyItem(PiggyBankHelper::GetShopItem(), quietly)
                                                                    : StoreSystem::BuyItem(item, quietly);
        Tap(PaySheet::Buy);
        EXPECT_TRUE(Await(sale));
        Step(5);
    }

    /// His level, coins and hammers, the passes that have opened a season and that wait, shields, and minutes of unlimited lives and
    /// rainbows.
    static std::string Owned()
    {
        // Rounds to the nearest ten minutes, so that the time a test takes does not change the
        // text: 57 minutes give lround(5.7) * 10 = 60.
        const auto minutes = [](TimeSpan time) { return std::lround(time.TotalMinutes() / 10) * 10; };
        const int waiting = ValueAt<int>("SeasonPassKeptForNextSeason")();
        // The pass count is the number of '1' characters in the season record: "0,1" gives 1 pass.
        // Passes kept for later are counted apart and named if there are some.
        return fmt::format("{}: {} coins, {} hammers, {} pass{}, {} shields, {} and {} minutes", PlayerInfo::HighestClearedLevelIndex(),
                           Wallet::GetItemCount("coin"), Wallet::GetItemCount("hammer"), std::ranges::count(Passes()(), '1'),
                           waiting > 0 ? fmt::format(" and {} for later", waiting) : "", WinStreakHelper::WinStreakProtectCount(),
                           minutes(HeartSystemHelper::GetInfinityTimeSpan()),
                           minutes(BoosterHelper::GetInfiniteBoosterRemainTime(BoosterType::RAINBOW)));
    }

    static ValueAt<std::string> Passes() { return ValueAt<std::string>("PremiumPassSeasonRecord"); } // "0,1": that of the second season

    /// One save on two phones: on B he wins a level and 20 coins, on A, which is still open, he goes on as well. Leaves the test with A
    /// closed.
    static void PartWays(const Script& onA, const Script& onB = [] {})
    {
        PreparePhone("A", 60, 500);
        GameProcess a = PlayMeanwhile([&]
        {
            EXPECT_EQ(SignIn(), Outcome::Success);
            Wait(1);
            WaitForLobby();
            Upload();
            // Hands control back with A's save uploaded and its game still running. The rest runs
            // after B is done, in the loop at the end, so onA plays on a save that the cloud has
            // moved past.
            Yield();
            onA();
            Step();
        });
        PreparePhone("B", 3, 100);
        PlayAndKill([&]
        {
            EXPECT_EQ(SignIn("UseServer"), Outcome::Success);
            Wait(1);
            WaitForLobby();
            // B has taken over A's 60 and 500 by now, so without onB the cloud ends at level 61
            // with 520 coins.
            PlayerInfo::SetHighestClear(61);
            Wallet::Gain("coin", 20, "test");
            onB();
            Upload();
        });
        UsePhone("A");
        while (!a.HasEnded()) a.GoOn();
    }

    // Signs out whoever is signed in, then signs in with the identity tapped on the sheet. The
    // side matters only if the popup asks which save to keep, so tests that expect no question
    // pass an empty or unused name.
    static std::string SignInAs(const char* person, const char* side)
    {
        WaitForLobby();
        if (TalvorHelper::IsSocialLoggedIn()) Await(TalvorHelper::SocialLogout());
        const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
        Tap(person);
        WaitUntil([&] { return signingIn.IsDone() || IsShown("SyncInProgressPopup"); });
        if (!signingIn.IsDone()) Choose(side);
        EXPECT_EQ(Await(signingIn), Outcome::Success);
        Wait(1);
        WaitForLobby();
        return Owned();
    }

    /// Plays on until nothing is asked any more, and tells what he has, here and in the cloud.
    static std::string Settle(const char* side)
    {
        WaitForPage();
        // Has to work from whatever a killed game left behind: signed out, he signs in and answers
        // there; signed in, the sync at the start either finishes or asks again.
        if (!TalvorHelper::IsSocialLoggedIn()) EXPECT_EQ(SignIn(side), Outcome::Success);
        WaitUntil([] { return LustraneHelper::IsSyncInitialized() || IsShown("SyncInProgressPopup"); });
        if (IsShown("SyncInProgressPopup")) Choose(side);
        WaitUntil(LustraneHelper::IsSyncInitialized);
        Wait(2);
        WaitForLobby();
        Upload();
        EXPECT_EQ(Cloud(), Device());
        return Owned();
    }

    // ---- two saves, of which the phone has one and the cloud the other

    static void ANewPhone()
    {
        Calendar::FollowFrames(DateTime(2024, 11, 26, 12)); // between two seasons of the pass
        PreparePhone("A", 30, 0);
        PlayAndKill([]
        {
            EXPECT_EQ(SignIn(), Outcome::Success);
            Wait(1);
            // With no season running, the pass is put by instead of opened, hence "0 pass and 1
            // for later".
            for (const char* item : {"coin1000", "newgoldenpass2"}) Buy(item);
            // The purchases bring 1000 and 900 coins, of which 35 are left. B keeps its own save
            // with 100 coins and gets those 35 on top: 135.
            Wallet::Use("coin", 1865, "test");
            Upload();
        });
        PreparePhone("B", 3, 100);
    }

    // He buys before he has signed in, so the account knows nothing of it. Of the 1000 coins 10
    // remain, and they are added to the account's 500.
    static void AGuest()
    {
        PrepareBothPhones();
        PreparePhone("B", 3, 0);
        PlayAndKill([]
        {
            WaitForLobby();
            Buy("coin1000");
            Wallet::Use("coin", 990, "test");
            Step();
        });
    }

    static void BothHaveBought()
    {
        PartWays(
            []
        {
            for (const char* item : {"hammerbundle", "newgoldenpass2"}) Buy(item);
            // A is left with 500 + 1800 + 900 - 2900 = 300, B has 520 + 1000 + 900 = 2420. A has
            // spent more than it bought since, so no more than its 300 can come along: 2720 if B's
            // save is kept. If A's is kept, the 1900 coins bought on B join it: 2200.
            Wallet::Use("coin", 2900, "test");
        }, []
        {
            for (const char* item : {"coin1000", "newgoldenpass2"}) Buy(item);
        });
    }

    static void AllElseThatIsSold()
    {
        PartWays([]
        {
            for (const char* item : {"newgoldenpass2", "protectstreak", "protectstreak", "superhardlevelbundle", "heartbundle1"}) Buy(item);
            // Marks the first season as paid on A. The expected text still has a single pass, so a
            // pass for a season that is over does not come along.
            Passes() = "1" + Passes()().substr(1); // one of long ago
            // Two shields were bought and one is used up, so one is left to come along.
            WinStreakHelper::WinStreakProtectCount += -1; // he has lost a level
            // A buys the contents of his bank, and those coins come along. The bank of the save
            // that is kept is another one and must still hold its own 4000.
            PiggyBankData::CoinCount = 4000;
            Buy("piggybank");
        }, [] { PiggyBankData::CoinCount = 4000; });
    }
};

struct Meeting
{
    const char* name;
    void (*prepare)();
    const char* side;
    std::string owned;
    int inTheBank = 0;

    // GoogleTest finds this by its name and prints the case by it instead of by its bytes.
    friend void PrintTo(const Meeting& meeting, std::ostream* out) { *out << meeting.name; }
};

struct WhatIsLeftOfIt : PaidFor, testing::WithParamInterface<Meeting>
{};

TEST_P(WhatIsLeftOfIt, ComesAlongOnceWheneverTheGameDiesAfterTheChoice)
{
    GetParam().prepare();
    // The first script is cut off and the second must reach the same end from there. Coins given
    // again or lost on the way would change the text.
    const int states = KillAtAnyFrame([] { Settle(GetParam().side); }, []
    {
        EXPECT_EQ(Settle(GetParam().side), GetParam().owned);
        EXPECT_EQ(PiggyBankHelper::GetCoinCount(), GetParam().inTheBank);
    });
    EXPECT_GT(states, 4);
}

// In the last case the cloud has 520 coins and A's purchases bring 11200. The hammers are one from
// each of the two streak protections and two from the superhardlevelbundle.
INSTANTIATE_TEST_SUITE_P(TwoSaves, WhatIsLeftOfIt,
                         testing::Values(Meeting{"ANewPhoneKeepsItsOwn", PaidFor::ANewPhone, "UseClient",
                                                 "3: 135 coins, 0 hammers, 0 pass and 1 for later, 0 shields, 0 and 0 minutes"},
                                         Meeting{"AGuestTakesHisAccounts", PaidFor::AGuest, "UseServer",
                                                 "30: 510 coins, 0 hammers, 0 pass, 0 shields, 0 and 0 minutes"},
                                         Meeting{"BothHaveBoughtAndTheCloudsIsKept", PaidFor::BothHaveBought, "UseServer",
                                                 "61: 2720 coins, 5 hammers, 1 pass and 1 for later, 0 shields, 0 and 0 minutes"},
                                         Meeting{"BothHaveBoughtAndThePhonesIsKept", PaidFor::BothHaveBought, "UseClient",
                                                 "60: 2200 coins, 5 hammers, 1 pass and 1 for later, 0 shields, 0 and 0 minutes"},
                                         Meeting{"AllElseThatIsSold", PaidFor::AllElseThatIsSold, "UseServer",
                                                 "61: 11720 coins, 4 hammers, 1 pass, 1 shields, 60 and 30 minutes", 4000}),
                         [](const auto& meeting) { return std::string(meeting.param.name); });

// Two sides times four requests make eight rounds on one save, from 500 to 8500 coins, so a
// mistake in one round also shifts the sums after it.
TEST_F(PaidFor, IsThereOnceWhicheverAnswerOfTheCloudIsLost)
{
    PreparePhone("A", 60, 500);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        int coins = 500;
        for (const char* side : {"UseServer", "UseClient"})
            for (const char* path : {"LoadDataIfNotEqual", "UpdateDeviceId", "ReplaceDataIfNotEqual", "UpdateData"})
            {
                SCOPED_TRACE(std::string(side) + path);
                WaitForLobby();
                Upload();
                const Ref<SyncDataContainer> other = CloudRecord();
                // Raising levelIndex alone is enough to make the two saves differ. The level in
                // play stays 60 even where the server's side is taken, as the check below expects.
                ++other->levelIndex;
                PutIntoCloud(other->ToJsonStr()); // from now on another phone has the save
                Buy("coin1000");
                coins += 1000;
                Servers::Spoil(fmt::format("/cloud/{}", path), Trouble::LoseReply);
                // A lost reply may make the sync fail, so it is repeated; a fourth failure in a
                // row ends the test.
                for (int tries = 0; SyncAgain(side) != SyncResult::Success; ++tries) ASSERT_LT(tries, 3);
                Wait(1);
                Upload();
                Upload();
                EXPECT_EQ(Device(), fmt::format("60/{}", coins));
                EXPECT_EQ(Cloud(), Device());
            }
    });
}

/// As the app store does until it has heard the confirmation.
TEST_F(PaidFor, IsNeitherGivenNorReportedAgainWhereTheSaveHasItAlready)
{
    PreparePhone("A", 30, 500);
    PlayAndKill([]
    {
        EXPECT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        Command::Run({"app-store", "deaf"});
        Buy("coin1000");
        Upload();
        // Closed until the reinstalled game has taken the account's save, so that the repeated
        // order meets a save that already has it.
        Command::Run({"app-store", "closed"});
    });
    Prepare([] { Store::Main().DeleteAll(); }); // he installs the game anew
    PreparePhone("A", 3, 100);
    PlayAndKill([]
    {
        EXPECT_EQ(SignIn("UseServer"), Outcome::Success);
        Wait(1);
        Command::Run({"app-store", "open"});
    });
    const std::string reported = Command::Run({"purchases"});
    Play([]
    {
        WaitUntil([] { return Command::Run({"orders"}) == "meadow.coin1000 confirmed"; });
        // 500 and one purchase of 1000; a second delivery that counted would make it 2500.
        EXPECT_EQ(Device(), "30/1500");
    });
    EXPECT_EQ(Command::Run({"purchases"}), reported);
}

/// A friend with a save of his own, in which he has bought something. Leaves the test with the phone of another player.
struct OnAFriendsPhone : PaidFor
{
    static constexpr const char *Owner = "SheetChoice0", *Friend = "SheetChoice1";

    OnAFriendsPhone()
    {
        PreparePhone("C", 30, 100);
        // The side is empty because these first sign-ins expect no question. The friend's account
        // ends at level 30 with 1100 coins, the owner's at 60 with 500.
        PlayAndKill([] { SignInAs(Friend, ""), Buy("coin1000"), Upload(); });
        PreparePhone("A", 60, 500);
        PlayAndKill([] { SignInAs(Owner, ""), Upload(); });
    }
};

TEST_F(OnAFriendsPhone, EachHasHisOwn)
{
    PlayAndKill([]
    {
        WaitForLobby();
        Await(TalvorHelper::SocialLogout());
        Buy("superhardlevelbundle"); // the cloud hears of it only when the friend takes his own save
    });
    // The sign-in may be cut off before or after it took effect, so the second script signs the
    // friend in only where that is still needed.
    KillAtAnyFrame([] { SignInAs(Friend, "UseServer"); }, []
    {
        WaitForLobby();
        if (!TalvorHelper::IsSocialLoggedIn()) SignInAs(Friend, "UseServer");
        EXPECT_EQ(Settle("UseServer"), "30: 1100 coins, 0 hammers, 0 pass, 0 shields, 0 and 0 minutes");
        // 500 and 3600 from the bundle. It was bought while signed out, yet belongs to the owner
        // of the save on the phone.
        EXPECT_EQ(SignInAs(Owner, "UseServer"), "60: 4100 coins, 2 hammers, 0 pass, 0 shields, 0 and 30 minutes");
    });
}

/// His save has a wallet, and names nothing else that would take the place of the owner's.
TEST_F(OnAFriendsPhone, AFriendWhoHasOnlyJustBegunGetsNothing)
{
    PreparePhone("B", 0, 100);
    PlayAndKill([] { SignInAs("SheetChoice2", ""); });
    UsePhone("A");
    PlayAndKill([]
    {
        WaitForLobby();
        for (const char* item : {"newgoldenpass2", "protectstreak"}) Buy(item);
        EXPECT_EQ(SignInAs("SheetChoice2", "UseServer"), "0: 100 coins, 0 hammers, 0 pass, 0 shields, 0 and 0 minutes");
        EXPECT_EQ(SignInAs(Owner, "UseServer"), "60: 2300 coins, 1 hammers, 1 pass, 1 shields, 0 and 0 minutes");
    });
}

TEST_F(OnAFriendsPhone, WhatTheOwnersOtherPhoneHasSavedSinceIsNotOverwrittenUnseen)
{
    PlayAndKill([]
    {
        WaitForLobby();
        Await(TalvorHelper::SocialLogout());
        PutIntoCloud(Record(61, 520));
        const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
        Tap(Friend);
        Choose("UseClient");
        // Waits for the first question to go, or the second answer could be given to the same
        // popup.
        WaitUntil([] { return !IsShown("SyncInProgressPopup"); });
        Choose("UseServer"); // now it is about that phone
        EXPECT_EQ(Await(signingIn), Outcome::Success);
        EXPECT_EQ(Device(), "61/520");
    });
}

TEST_F(OnAFriendsPhone, TheOwnerDoesNotSignInAsAFriendWhoseSignInHasFailed)
{
    PlayAndKill([]
    {
        WaitForLobby();
        Await(TalvorHelper::SocialLogout());
        Step();
    });
    KillAtAnyFrame([]
    {
        WaitForLobby();
        Servers::Spoil("/account/social/GetSocialId", Trouble::Drop);
        const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
        Tap(Friend);
        EXPECT_EQ(Await(signingIn), Outcome::Fail);
        Step();
    }, [] { EXPECT_THAT(SignInAs(Owner, "nothing"), HasSubstr("60: 500 coins")); });
}

TEST_F(OnAFriendsPhone, TheOwnerIsNotAskedAboutHisOwnSaveBecauseAFriendsSignInHasFailed)
{
    PlayAndKill([]
    {
        WaitForLobby();
        Await(TalvorHelper::SocialLogout());
        Servers::Spoil("/cloud/UpdateDeviceId", Trouble::Drop);
        const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
        Tap(Friend);
        Choose("UseServer");
        EXPECT_EQ(Await(signingIn), Outcome::Fail);
        // The phone is now at 61 and the owner's upload was at 60, so the next start finds two
        // saves that differ.
        PlayerInfo::SetHighestClear(61);
        Step();
    });
    // Nobody answers a popup here, so the wait ends only if the sync finishes without a question.
    Play([] { WaitUntil(LustraneHelper::IsSyncInitialized); });
}

TEST_F(PaidFor, ComesAlongThoughHeSignsInWithAnotherIdentityOfHis)
{
    PreparePhone("A", 60, 500);
    Play([]
    {
        SignInAs("SheetChoice0", "");
        Await(TalvorHelper::SocialLogout());
        Buy("coin1000");
        PutIntoCloud(Record(61, 520));
        // 520 from the cloud and the 1000 bought while signed out, though the identity is not the
        // one he left with.
        EXPECT_THAT(SignInAs("SheetChoice1", "UseServer"), HasSubstr("61: 1520 coins"));
    });
}

TEST_F(PaidFor, WhatAGuestHasBoughtIsHisThoughHisFirstSignInFailedWithAnotherIdentity)
{
    PrepareBothPhones();
    PlayAndKill([]
    {
        WaitForLobby();
        Buy("coin1000");
        Servers::Spoil("/cloud/LoadDataIfNotEqual", Trouble::Drop, 9);
        const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
        Tap("SheetChoice1");
        EXPECT_EQ(Await(signingIn), Outcome::Fail);
        Servers::Mend();
        // The failed attempt must not tie the purchase to the identity tapped first: with the
        // other one he still gets the account's 500 and his 1000.
        EXPECT_THAT(SignInAs("SheetChoice0", "UseServer"), HasSubstr("30: 1500 coins"));
    });
}

/// Its record has nothing but a wallet.
TEST_F(PaidFor, ComesAlongToAGameThatHasOnlyJustBegun)
{
    PreparePhone("A", 60, 500);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        Buy("coin1000");
        PutIntoCloud(R"({"levelIndex":0,"coinCount":100,"walletData":"[\"coin\",100]","playerPrefsData":[]})");
        EXPECT_EQ(SyncAgain("UseServer"), SyncResult::Success);
        // The record has no prefs that could replace level 60, but its wallet is taken: 100 and
        // the 1000 bought.
        EXPECT_EQ(Device(), "60/1100");
        PlayerInfo::SetHighestClear(0);
        Upload();
        EXPECT_EQ(Purchases::In(*CloudRecord()).size(), 1u) << "from now on it has something to lose";
    });
}

}
