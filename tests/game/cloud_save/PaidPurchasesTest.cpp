// What a player has paid for, on two phones.
#include "engine/core/Calendar.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/Purchases.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/events/win_streak/WinStreakHelper.h"
#include "game/lobby/teams/HeartBox.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rewards/RewardManager.h"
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

/// Coins, bundles of boosters and times, the season's pass and a shield.
const std::vector<std::string> purchases{"coin1000", "superhardlevelbundle", "heartbundle1", "newgoldenpass2", "protectstreak"};

struct PaidFor : CloudSave
{
    static inline bool isFull = false; // the keeper of hammers, in the games that start from now on

    PaidFor()
    {
        AllowEvents({"SeasonPass"});
        Calendar::FollowFrames(DateTime(2024, 11, 5, 12));
    }

    static void Buy(const std::string& item)
    {
        WaitForTheStore();
        const StoreSystem::Sale quietly{.where = "test", .showGainAnimation = false, .showSuccessPopup = false};
        const Task<bool> sale = item == PiggyBankHelper::ShopItemId ? StoreSystem::BuyItem(PiggyBankHelper::GetShopItem(), quietly)
                                                                    : StoreSystem::BuyItem(item, quietly);
        Tap(PaySheet::Buy);
        EXPECT_EQ(Await(sale), !isFull);
        Step(5);
    }

    /// His level, coins and hammers, the pass, shields, and minutes of unlimited lives and rainbows.
    static std::string Owned()
    {
        const auto minutes = [](TimeSpan time) { return std::lround(time.TotalMinutes() / 10) * 10; };
        return fmt::format("{}: {} coins, {} hammers, {} pass, {} shields, {} and {} minutes", PlayerInfo::HighestClearedLevelIndex(),
                           Wallet::GetItemCount("coin"), Wallet::GetItemCount("hammer"), int(PassEvent::Instance().HasPass()),
                           WinStreakHelper::WinStreakProtectCount(), minutes(HeartSystemHelper::GetInfinityTimeSpan()),
                           minutes(BoosterHelper::GetInfiniteBoosterRemainTime(BoosterType::RAINBOW)));
    }

    /// One save on two phones: on B he wins a level, on A, which is still open, he buys. Leaves the test with A closed.
    static void PartWays(const std::vector<std::string>& items, int levelOnB = 61, int coinsOnB = 520, int bankOnA = 0)
    {
        PreparePhone("A", 60, 500);
        GameProcess a = PlayMeanwhile([&]
        {
            EXPECT_EQ(SignIn(), Outcome::Success);
            Wait(1);
            WaitForLobby();
            Upload();
            Yield();
            PiggyBankData::CoinCount = bankOnA;
            for (const std::string& item : items) Buy(item);
        });
        PreparePhone("B", 3, 100);
        PlayAndKill([&]
        {
            EXPECT_EQ(SignIn("UseServer"), Outcome::Success);
            Wait(1);
            WaitForLobby();
            PlayerInfo::SetHighestClear(levelOnB);
            Wallet::Gain("coin", coinsOnB - 500, "test");
            Upload();
        });
        UsePhone("A");
        while (!a.HasEnded()) a.GoOn();
    }

    static std::string SignInAs(const char* person, const char* side)
    {
        WaitForLobby();
        if (TalvorHelper::IsSocialLoggedIn()) Await(TalvorHelper::SocialLogout());
        const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
        const auto isAsked = [&] { return signingIn.IsDone() || IsShown("SyncInProgressPopup"); };
        WaitUntil([&] { return isAsked() || CanTap(person); });
        if (CanTap(person)) Tap(person);
        WaitUntil([&] { return isAsked() || CanTap("SyncConfirmPopup/Confirm"); });
        if (CanTap("SyncConfirmPopup/Confirm")) Tap("SyncConfirmPopup/Confirm"); // it is his, too
        WaitUntil(isAsked);
        if (!signingIn.IsDone()) side == std::string("Close") ? Tap("SyncInProgressPopup/Close") : Choose(side);
        EXPECT_EQ(Await(signingIn), Outcome::Success);
        Wait(1);
        WaitForLobby();
        return Owned();
    }

    /// Plays on until nothing is asked any more, and tells what he has, here and in the cloud.
    static std::string Settle(const char* side)
    {
        const auto hearsOfALateOne = [] { return CanTap("BuySuccessPopup/Ok") && (Tap("BuySuccessPopup/Ok"), true); };
        WaitUntil([&] { return !hearsOfALateOne() && (LustraneHelper::IsSyncInitialized() || IsShown("SyncInProgressPopup")); });
        if (IsShown("SyncInProgressPopup")) Choose(side);
        WaitUntil(LustraneHelper::IsSyncInitialized);
        Wait(2);
        hearsOfALateOne();
        WaitForLobby();
        Upload();
        EXPECT_EQ(Cloud(), Device());
        return Owned();
    }
};

TEST_F(PaidFor, ComesAlongWithTheOtherPhonesSave)
{
    PartWays(purchases);
    const std::string kept = PlayAndKill([]
    {
        EXPECT_THAT(TextOf("SyncInProgressPopup/Server"), HasSubstr("|Lv.62|7820|"));
        EXPECT_THAT(TextOf("SyncInProgressPopup/Client"), HasSubstr("|Lv.61|7800|"));
        Wait(0.5);
        Shoot("cloud_two_saves");
        return Settle("UseServer");
    });
    EXPECT_EQ(kept, "61: 7820 coins, 3 hammers, 1 pass, 1 shields, 60 and 30 minutes");
    UsePhone("B");
    EXPECT_EQ(PlayAndKill([] { return Settle("UseServer"); }), kept);
    UsePhone("A");
    EXPECT_EQ(PlayAndKill([] { return Settle("UseClient"); }), kept);
}

TEST_F(PaidFor, ComesAlongWithThisPhonesSave)
{
    PartWays(purchases);
    PlayAndKill([] { EXPECT_EQ(Settle("UseClient"), "60: 7800 coins, 3 hammers, 1 pass, 1 shields, 60 and 30 minutes"); });
    UsePhone("B"); // that has them only from the cloud
    PlayAndKill([] { EXPECT_EQ(Settle("UseClient"), "61: 7820 coins, 3 hammers, 1 pass, 1 shields, 60 and 30 minutes"); });
}

TEST_F(PaidFor, NobodyIsAskedWhereTheSavesDifferOnlyByIt)
{
    PartWays({"coin1000"}, 60, 500);
    for (const char* phone : {"A", "B", "A"})
    {
        UsePhone(phone);
        EXPECT_EQ(PlayAndKill([] { return Settle("nothing"); }), "60: 1500 coins, 0 hammers, 0 pass, 0 shields, 0 and 0 minutes") << phone;
    }
}

struct PaidForAtAKill : PaidFor, testing::WithParamInterface<const char*>
{};

TEST_P(PaidForAtAKill, IsThereOnceWheneverTheGameDiesAfterTheChoice)
{
    PartWays({"coin1000", "protectstreak"});
    const int states = KillAtAnyFrame([] { Settle(GetParam()); }, []
    {
        const bool isServer = GetParam() == std::string("UseServer");
        EXPECT_EQ(Settle(GetParam()),
                  fmt::format("{} coins, 1 hammers, 0 pass, 1 shields, 0 and 0 minutes", isServer ? "61: 2420" : "60: 2400"));
    });
    EXPECT_GT(states, 4);
}

INSTANTIATE_TEST_SUITE_P(BothWays, PaidForAtAKill, testing::Values("UseServer", "UseClient"));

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
                ++other->levelIndex;
                PutIntoCloud(other->ToJsonStr()); // from now on another phone has the save
                Buy("coin1000");
                coins += 1000;
                Servers::Spoil(fmt::format("/cloud/{}", path), Trouble::LoseReply);
                for (int tries = 0; SyncAgain(side) != SyncResult::Success; ++tries) ASSERT_LT(tries, 3);
                Wait(1);
                Upload();
                Upload();
                EXPECT_EQ(Device(), fmt::format("60/{}", coins));
                EXPECT_EQ(Cloud(), Device());
            }
    });
}

/// Until it has seen it confirmed.
TEST_F(PaidFor, IsOnePurchaseOnEveryPhoneThatTheStoreBringsItTo)
{
    Command::Run({"app-store", "deaf"});
    PartWays({"coin1000"});
    const auto settle = []
    {
        WaitForTheStore();
        EXPECT_EQ(Settle("UseServer"), "61: 1520 coins, 0 hammers, 0 pass, 0 shields, 0 and 0 minutes");
    };
    UsePhone("B");
    EXPECT_GT(KillAtAnyFrame(settle, settle), 3);
    UsePhone("A"); // that has bought it, and has to choose
    PlayAndKill(settle);
}

/// B's is empty.
TEST_F(PaidFor, IsThePiggyBankOfThePhoneOnWhichItWasBought)
{
    Command::Run({"app-store", "deaf"});
    PartWays({"piggybank"}, 61, 520, 4000);
    for (const char* phone : {"B", "A", "B"})
    {
        UsePhone(phone);
        PlayAndKill([&]
        {
            WaitForTheStore();
            EXPECT_EQ(Settle("UseServer"), "61: 4520 coins, 0 hammers, 0 pass, 0 shields, 0 and 0 minutes") << phone;
        });
    }
}

/// It comes to B, which has not heard of the order.
TEST_P(PaidForAtAKill, IsAllOfThePiggyBankThatHeHasOrderedOnTheOtherPhone)
{
    PreparePhone("B", 60, 500);
    PlayAndKill([] { SignIn(), Upload(); });
    PreparePhone("A", 3, 100);
    PlayAndKill([]
    {
        SignIn("UseServer");
        Wait(1);
        WaitForTheStore();
        WaitForLobby();
        PlayerInfo::SetHighestClear(61);
        PiggyBankData::CoinCount = 3900;
        Tap("PiggyBankIcon");
        Tap("PiggyBankTutorialPopup/Curtain");
        Tap("PiggyBankPopup/Buy");
        Tap(PaySheet::Defer);
        WaitFor("MessageBoxAnim");
        Step(5);
    });
    Command::Run({"approve"});
    const auto settle = []
    {
        WaitUntil([] { return Command::Run({"orders"}).ends_with("confirmed"); });
        Settle(GetParam());
        EXPECT_EQ(Wallet::GetItemCount("coin"), 4400);
        EXPECT_EQ(PiggyBankHelper::GetCoinCount(), 0);
    };
    for (const char* phone : {"B", "A"})
    {
        UsePhone(phone);
        PlayAndKill(settle);
    }
}

/// A cannot give the hammers, not even when the two saves meet, and B gives all of the same order.
TEST_P(PaidForAtAKill, IsThereOnceThoughOnePhoneCouldGiveOnlyPartOfIt)
{
    const ExpectedFailure expected("no room for hammers");
    const ListEntry keeps(RewardManager::CountHandlers, "hammer", [](int count, std::string_view place)
    { isFull ? throw std::runtime_error("no room for hammers") : Wallet::Gain("hammer", count, place); });
    const auto settlesWith = [](int hammers)
    {
        WaitForTheStore();
        EXPECT_THAT(Settle(GetParam()), HasSubstr(fmt::format("{} hammers, 0 pass, 0 shields, 0 and 30 minutes", hammers)));
    };
    Command::Run({"app-store", "deaf"});
    isFull = true;
    PartWays({"superhardlevelbundle"});
    isFull = false;
    UsePhone("B");
    PlayAndKill([&] { settlesWith(2); });
    isFull = true;
    UsePhone("A");
    PlayAndKill([&] { settlesWith(GetParam() == std::string("UseServer") ? 2 : 0); });
    isFull = false;
    EXPECT_GT(KillAtAnyFrame([&] { settlesWith(2); }, [&] { settlesWith(2); }), 1);
    for (const char* phone : {"B", "A"})
    {
        UsePhone(phone);
        PlayAndKill([&] { settlesWith(2); });
    }
}

TEST_F(PaidFor, ATimeThatOnlyOneSaveOwesHasBegunInTheOther)
{
    const PaidPurchase partly{.id = "1", .goods = {{"hammer", 2}}, .owed = {{"hammer", 2}, {"rainbow_infinity", 30}}};
    const PaidPurchase wholly{.id = "1", .goods = {{"hammer", 2}}};
    const auto owed = [](const PaidPurchase& kept, const PaidPurchase& other)
    { return WriteJson(ToJson(Purchases::Joined(PaidPurchases{kept}, {other}).at(0).owed)); };
    EXPECT_EQ(owed(partly, wholly), R"([{"itemId":"hammer","count":2}])");
    EXPECT_EQ(owed(wholly, partly), "[]");
    EXPECT_EQ(owed(partly, partly), WriteJson(ToJson(partly.owed)));

    const PaidPurchases rest =
        Purchases::Joined(PaidPurchases(), {{.id = "2", .goods = {{"rainbow_infinity", 30}}}}); // as earlier versions owed it
    EXPECT_EQ(Purchases::Joined(PaidPurchases(), rest).at(0).owed.size(), 1u);
}

TEST_F(PaidFor, IsNeitherGivenNorReportedAgainWhereTheSaveHasItAlready)
{
    PrepareBothPhones();
    UsePhone("A");
    PlayAndKill([]
    {
        Command::Run({"app-store", "deaf"});
        WaitForLobby();
        Buy("coin1000");
        Upload();
        Command::Run({"app-store", "closed"});
    });
    UsePhone("B");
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
        PlayAndKill([] { SignInAs(Friend, ""), Buy("coin1000"), Upload(); });
        PreparePhone("A", 60, 500);
        PlayAndKill([] { SignInAs(Owner, ""), Upload(); });
    }

    /// Leaves it waiting for approval.
    static void Order(const std::string& item)
    {
        WaitForTheStore();
        const Task<bool> order = StoreSystem::BuyItem(item, {.where = "test"});
        Tap(PaySheet::Defer);
        Await(order);
    }

    static void InstallAnew(const char* phone)
    {
        Prepare([] { Store::Main().DeleteAll(); });
        PreparePhone(phone, 3, 100);
    }

    /// He comes back to his save, and reads that what he had ordered has come. Tells what he has then.
    static std::string ThankTheOwner()
    {
        Await(TalvorHelper::SocialLogout());
        const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
        Tap(Owner);
        Choose("UseServer");
        Tap("BuySuccessPopup/Ok");
        return Device();
    }
};

TEST_F(OnAFriendsPhone, WhatEachHasBoughtIsHis)
{
    PlayAndKill([]
    {
        WaitForLobby();
        Await(TalvorHelper::SocialLogout());
        Buy("superhardlevelbundle"); // of which the cloud does not hear
    });
    KillAtAnyFrame([] { SignInAs(Friend, "UseServer"); }, []
    {
        WaitForLobby();
        if (!TalvorHelper::IsSocialLoggedIn()) SignInAs(Friend, "UseServer");
        EXPECT_EQ(Settle("UseServer"), "30: 1100 coins, 0 hammers, 0 pass, 0 shields, 0 and 0 minutes");
        EXPECT_EQ(SignInAs(Owner, "UseServer"), "60: 4100 coins, 2 hammers, 0 pass, 0 shields, 0 and 30 minutes");
    });
}

/// The game takes him for a friend until he says that this phone's save is his, too.
TEST_F(OnAFriendsPhone, WhoHasTwoAccountsHasOneSaveInBothAndAllThatHeHasBought)
{
    const std::string all = "60: 5100 coins, 2 hammers, 0 pass, 0 shields, 0 and 30 minutes";
    PlayAndKill([]
    {
        WaitForLobby();
        Buy("superhardlevelbundle");
        Upload();
        Await(TalvorHelper::SocialLogout());
        Step();
    });
    KillAtAnyFrame([] { SignInAs(Friend, "UseClient"); }, [&]
    {
        WaitForLobby();
        if (!TalvorHelper::IsSocialLoggedIn()) SignInAs(Friend, "UseClient");
        EXPECT_EQ(Settle("UseClient"), all);
        EXPECT_EQ(SignInAs(Owner, "nothing"), all);
    });
    UsePhone("C");
    PlayAndKill([&] { EXPECT_EQ(Settle("UseServer"), all); });
}

TEST_F(OnAFriendsPhone, WhoHasNoSaveOfHisOwnIsAskedToo)
{
    Play([]
    {
        WaitForLobby();
        Await(TalvorHelper::SocialLogout());
        Database::Run("DELETE FROM cloud_saves"); // the friend has an account, but nothing in it
        for (const auto& [person, isHis] : {std::pair(Friend, false), {"SheetChoice2", false}, {"SheetChoice2", true}})
        {
            const Task<Outcome> signingIn = DataSyncMediator::SocialLoginAsync(facebook);
            Tap(person);
            Tap(isHis ? "SyncConfirmPopup/Confirm" : "SyncConfirmPopup/Refuse");
            EXPECT_EQ(Await(signingIn), isHis ? Outcome::Success : Outcome::IsNotHis);
            EXPECT_EQ(TalvorHelper::IsSocialLoggedIn(), isHis);
            EXPECT_EQ(Device(), "60/500");
        }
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

TEST_F(OnAFriendsPhone, NothingIsSoldBeforeTheFriendHasChosenASave)
{
    const auto isSold = [] { return Await(StoreSystem::BuyItem("coin1000", {.where = "test"})); };
    PlayAndKill([&]
    {
        Order("coin5000");
        SignInAs(Friend, "Close");
        Command::Run({"approve"});
        Wait(5); // until its message has gone
        EXPECT_FALSE(isSold());
        Tap("SyncInProgressPopup/Close");
        WaitForLobby();
        EnterLevel(61);
        MakeMove();
        WaitForTurn();
        Step();
    });
    PlayAndKill([&] // in that level, where nobody can ask him
    {
        WaitForTheStore();
        WaitForTurn();
        Wait(20);
        EXPECT_FALSE(isSold());
        EXPECT_THAT(TextOf("MessageBoxAnim"), HasSubstr("Before you buy"));
        EXPECT_EQ(Device(), "60/500") << "the late order";
        GoToLobby();
        Choose("UseServer");
        WaitUntil([] { return Device() == "30/1100"; });
        Wait(1);
        Buy("coin1000");
        EXPECT_EQ(Device(), "30/2100") << "that is the owner's";
    });
    PlayAndKill([]
    {
        WaitForTheStore();
        WaitForLobby();
        EXPECT_EQ(ThankTheOwner(), "60/5500");
    });
}

/// With one he has ordered, with the other he has played last, and with the first he comes back.
TEST_F(OnAFriendsPhone, WhatWaitsForTheOwnerIsHisWithEitherOfHisTwoIdentities)
{
    Play([]
    {
        Order("coin5000");
        SignInAs("SheetChoice2", "");
        Await(TalvorHelper::SocialLogout());
        Buy("coin1000"); // of which the cloud does not hear
        SignInAs(Friend, "UseServer");
        Command::Run({"approve"});
        Wait(5);
        EXPECT_EQ(Device(), "30/1100");
        EXPECT_EQ(ThankTheOwner(), "60/6500");
    });
}

TEST_F(OnAFriendsPhone, WhatTheFriendPaysForIsHisThoughTheOwnersOrderOfTheSameWasDeclined)
{
    PlayAndKill([]
    {
        Order("coin1000");
        Database::Run("DELETE FROM orders WHERE state = 'deferred'");
        SignInAs(Friend, "UseServer");
        const Task<bool> sale = StoreSystem::BuyItem("coin1000", {.where = "test"});
        Tap(PaySheet::Buy);
        WaitUntil([] { return Command::Run({"orders"}).ends_with("paid"); });
    });
    Play([]
    {
        WaitForTheStore();
        Wait(2);
        EXPECT_EQ(Device(), "30/2100");
    });
}

/// The store refuses him, since the owner's order of the same still waits for approval.
TEST_F(OnAFriendsPhone, TheFriendGetsNothingOfAnOrderThatHeHasTriedToMakeToo)
{
    PlayAndKill([]
    {
        Order("coin5000");
        SignInAs(Friend, "UseServer");
        const Task<bool> vain = StoreSystem::BuyItem("coin5000", {.where = "test"});
        Step(2);
    });
    Command::Run({"approve"});
    Play([]
    {
        WaitForTheStore();
        Wait(2);
        EXPECT_EQ(Device(), "30/1100");
        EXPECT_EQ(ThankTheOwner(), "60/5500");
    });
}

TEST_F(OnAFriendsPhone, WhatAGuestHasOrderedFollowsHimIntoHisAccount)
{
    PreparePhone("B", 3, 100);
    Play([]
    {
        Order("coin5000");
        SignInAs(Owner, "UseServer");
        SignInAs(Friend, "UseServer");
        Command::Run({"approve"});
        Wait(5);
        EXPECT_EQ(Device(), "30/1100");
        EXPECT_EQ(ThankTheOwner(), "60/5500");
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
        PiggyBankData::PendingCoinCount = 300;
        HeartBox::AddHeartForce("a mate", 2);
        const auto onThisPhone = [] { return std::pair(PiggyBankData::PendingCoinCount(), int(HeartBox::Lives().size())); };
        EXPECT_EQ(SignInAs("SheetChoice2", "UseServer"), "0: 100 coins, 0 hammers, 0 pass, 0 shields, 0 and 0 minutes");
        EXPECT_EQ(onThisPhone(), std::pair(0, 0));
        SignInAs(Owner, "UseServer");
        EXPECT_EQ(onThisPhone(), std::pair(300, 2)) << "no other phone has them";
    });
}

/// Phone B is a guest's.
TEST_F(OnAFriendsPhone, WhatTheOwnerHasOrderedComesToNobodyElsesPhone)
{
    PlayAndKill([] { Order("coin5000"); });
    Command::Run({"approve"});
    PreparePhone("B", 3, 100);
    for (const auto& [phone, state] : {std::pair("B", "3/100"), {"C", "30/1100"}, {"A", "60/5500"}})
    {
        UsePhone(phone);
        PlayAndKill([&]
        {
            WaitForTheStore();
            Wait(2);
            EXPECT_EQ(Device(), state);
            EXPECT_FALSE(IsShown("SaveYourProgressPopup"));
        });
    }
}

/// It is the phone that tells who he is: he has installed the game anew, and signed in, before it was approved.
TEST_F(OnAFriendsPhone, WhatAGuestHasOrderedComesToNobodyElsesPhone)
{
    PreparePhone("B", 3, 100);
    PlayAndKill([] { Order("coin5000"); });
    InstallAnew("B");
    PlayAndKill([] { SignInAs(Owner, "UseServer"); });
    Command::Run({"approve"});
    for (const auto& [phone, state] : {std::pair("C", "30/1100"), {"B", "60/5500"}})
    {
        UsePhone(phone);
        PlayAndKill([&]
        {
            WaitForTheStore();
            Wait(2);
            EXPECT_EQ(Device(), state);
        });
    }
}

/// As what he would have bought at once.
TEST_F(OnAFriendsPhone, WhatWasOrderedForAGuestsSaveComesThereThoughHeHasSignedOutAgain)
{
    PreparePhone("B", 3, 100);
    Play([]
    {
        SignInAs(Owner, "Close");
        Order("coin5000");
        Await(TalvorHelper::SocialLogout());
        Command::Run({"approve"});
        WaitUntil([] { return Device() == "3/5100"; });
    });
}

/// Nothing on the phone tells any more whose it was.
TEST_F(OnAFriendsPhone, WhatTheOwnerHasOrderedWaitsForHimThoughTheGameIsInstalledAnew)
{
    PlayAndKill([] { Order("coin5000"); });
    InstallAnew("A");
    Command::Run({"approve"});
    Play([]
    {
        WaitForTheStore();
        EXPECT_THAT(TextOf("SaveYourProgressPopup"), HasSubstr("Your order is here!"));
        Tap("SaveYourProgressPopup/Close");
        WaitForLobby();
        EXPECT_FALSE(Await(StoreSystem::BuyItem("coin5000", {.where = "test"})));
        EXPECT_THAT(TextOf("MessageBoxAnim"), HasSubstr("sign in again under Settings"));
        EXPECT_EQ(Device(), "3/100");
        SignInAs(Friend, "UseServer");
        EXPECT_EQ(Device(), "30/1100");
        EXPECT_EQ(ThankTheOwner(), "60/5500");
    });
}

/// Between the two, the save of the owner, who has signed out, meets that of his other phone. It is as good, and nobody is asked.
TEST_F(OnAFriendsPhone, AFriendWhoChoosesOnlyTheNextTimeGetsNothing)
{
    PlayAndKill([]
    {
        WaitForLobby();
        Buy("coin1000");
        Upload();
        SignInAs(Friend, "Close");
        Await(TalvorHelper::SocialLogout());
        Step();
    });
    Database::Run("UPDATE cloud_saves SET stamp = stamp || '+'");
    Play([]
    {
        WaitUntil(LustraneHelper::IsSyncInitialized);
        SignInAs(Friend, "UseServer");
        EXPECT_EQ(Device(), "30/1100");
    });
}

TEST_F(OnAFriendsPhone, TheFriendCannotDeleteTheOwnersAccount)
{
    Play([]
    {
        WaitForLobby();
        SignInAs(Friend, "Close");
        for (const char* button : {"Settings", "SettingPopup/Delete", "SyncInProgressPopup/Close"}) Tap(button);
        Wait(2);
        EXPECT_FALSE(IsShown("AccountDeletionConsent"));
        Tap("SettingPopup/Delete");
        Choose("UseServer");
        WaitFor("AccountDeletionConsent");
        EXPECT_EQ(Device(), "30/1100");
    });
}

TEST_F(OnAFriendsPhone, TheFriendWhoDeletesHisAccountLeavesTheOwnerWhatHeHasPaidFor)
{
    PlayAndKill([]
    {
        Order("coin5000");
        Await(TalvorHelper::SocialLogout());
        Buy("superhardlevelbundle"); // of which the cloud does not hear
        SignInAs(Friend, "UseServer");
        EXPECT_TRUE(Await(DataSyncMediator::DeleteAccount()).isOk);
    });
    PlayAndKill([] { Step(); }); // like a first install
    PreparePhone("A", 3, 100);
    Play([]
    {
        WaitForTheStore();
        Command::Run({"approve"});
        Tap("SaveYourProgressPopup/Facebook"); // it has opened for the order
        EXPECT_EQ(Device(), "3/100");
        Tap(Owner);
        Choose("UseServer");
        Tap("LoginSuccessPopup/Ok");
        Tap("BuySuccessPopup/Ok");
        EXPECT_EQ(Owned(), "60: 9100 coins, 2 hammers, 0 pass, 0 shields, 0 and 30 minutes");
    });
}

TEST_F(PaidFor, IsNotGivenWhereTheIdentityDoesNotComeToThisPhone)
{
    PrepareBothPhones();
    UsePhone("A");
    PlayAndKill([] { WaitForLobby(), Buy("coin1000"), Upload(); });
    UsePhone("B");
    PlayAndKill([]
    {
        Servers::Spoil("/account/social/LinkSocialId", Trouble::Fail);
        EXPECT_EQ(SignIn("UseClient"), Outcome::Fail);
        EXPECT_EQ(Device(), "3/100");
    });
    KillAtAnyFrame([] { SignIn("UseClient"), Wait(1); }, []
    {
        if (!TalvorHelper::IsSocialLoggedIn())
        {
            EXPECT_EQ(Device(), "3/100");
            EXPECT_EQ(SignIn("UseClient"), Outcome::Success);
        }
        WaitUntil([] { return Device() == "3/1100" && LustraneHelper::IsSyncInitialized(); });
        Step(5);
        EXPECT_EQ(Cloud(), Device());
    });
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
        EXPECT_THAT(SignInAs("SheetChoice1", "UseServer"), HasSubstr("61: 1520 coins"));
    });
}

TEST_F(PaidFor, WhatAGuestHasBoughtGoesIntoHisAccount)
{
    PrepareBothPhones();
    PlayAndKill([]
    {
        WaitForLobby();
        Buy("hammerbundle");
        EXPECT_EQ(SignIn("UseServer"), Outcome::Success);
        Wait(1);
        EXPECT_EQ(Owned(), "30: 2300 coins, 5 hammers, 0 pass, 0 shields, 0 and 0 minutes");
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
        EXPECT_THAT(SignInAs("SheetChoice0", "UseServer"), HasSubstr("30: 1500 coins"));
    });
}

TEST_F(PaidFor, LeavesInThePiggyBankWhatWasSavedSince)
{
    PreparePhone("A", 60, 500);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        PiggyBankData::CoinCount = 2900;
        Upload();
        const Ref<SyncDataContainer> other = CloudRecord();
        ++other->levelIndex;
        PutIntoCloud(other->ToJsonStr());
        PiggyBankData::CoinCount = 2500;
        Buy("piggybank");
        EXPECT_EQ(PiggyBankData::CoinCount(), 0);
        EXPECT_EQ(SyncAgain("UseServer"), SyncResult::Success);
        EXPECT_EQ(Device(), "60/3000");
        EXPECT_EQ(PiggyBankData::CoinCount(), 400);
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
        EXPECT_EQ(Device(), "60/1100");
        PlayerInfo::SetHighestClear(0);
        Upload();
        EXPECT_EQ(Purchases::In(*CloudRecord()).value().size(), 1u) << "from now on it has something to lose";
    });
}

TEST_F(PaidFor, IsNotTakenForSentWhenARecordWasOnItsWay)
{
    PreparePhone("A", 60, 500);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        Purchases::Put({.id = "early"});
        DataSyncMediator::UpdateData(true);
        Step();
        Purchases::Put({.id = "late"});
        Step(5);
        EXPECT_THAT(Purchases::Unsent(), testing::ElementsAre("late"));
    });
}

/// Which keeps no list: of what it has, nothing may come twice.
TEST_F(PaidFor, OutlivesASaveOfAnOlderVersion)
{
    PreparePhone("A", 60, 500);
    Play([]
    {
        ASSERT_EQ(SignIn(), Outcome::Success);
        Wait(1);
        Buy("coin1000");
        PutIntoCloud(Record(61, 1520));
        Buy("coin5000");
        EXPECT_EQ(SyncAgain("UseServer"), SyncResult::Success);
        EXPECT_EQ(Device(), "61/6520");
        Step(5);
        EXPECT_EQ(Cloud(), "61/6520") << "his other phone would lack it";
        PutIntoCloud(Record(62, 6540));
        EXPECT_EQ(SyncAgain("UseServer"), SyncResult::Success);
        EXPECT_EQ(Device(), "62/6540");
    });
}

}
