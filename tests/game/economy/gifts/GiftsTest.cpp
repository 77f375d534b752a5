/*
 * Sends gifts, messages and pushes through the sandbox server and checks that each reaches the
 * player's wallet once, even when the game is killed or an answer is lost. A gift goes from the
 * server into a stored reward cache, then through PushGiftPopup into the wallet. Each Play is one
 * start of the game, and the phone and server keep their state between the starts of a test, so
 * the order of the Play blocks is part of every scenario. The later tests take the other ways in:
 * the default receive sheet, and ControlCenter with its messages, pushes and deep links.
 */
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"
#include "platform/core/Profile.h"
#include "platform/gifts/ControlCenter.h"
#include "platform/gifts/KasbrinHelper.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/phone/Sheet.h"
#include "tests/game/economy/Owning.h"
#include "tests/game/economy/shop/Buying.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace
{

using Q7NPlatform::Kasbrin::DefaultReceiveItemsResult, Q7NPlatform::Kasbrin::KasbrinHelper;
using Sandbox::Command, Sandbox::Servers, Sandbox::Sheet, Vorteq::ControlCenter;

// The helpers are static so that lambdas without a capture can call them, and so that
// ClaimInThePopup can be handed over as a plain function.
struct Gifts : GameTest
{
    static int Coins() { return Wallet::GetItemCount("coin"); }
    // The page alone is too early to look at gifts; the extra wait leaves their requests time to
    // be answered.
    static void WaitForGifts() { WaitForPage(), Wait(1); }

    /// To a player with an account and no coins.
    static void Send(const std::vector<Sandbox::Words>& commands)
    {
        Play([&]
        {
            WaitForGifts();
            GoToLobby(); // or the next start would go on with the level
            // Emptied before the commands run, so a later balance shows the gifts and nothing
            // else.
            Own("coin", 0);
            for (const Sandbox::Words& words : commands) Command::Run(words);
        });
    }
    // Adds the wallet to the stored cache, because a coin gift may be in either. For a gift of 100
    // the sum is 0 + 100 before the claim and 100 + 0 after it; 0 would mean it was lost and 200
    // that it was given twice. Find gives null when no coins are cached.
    static int CoinsOwnedOrToCome()
    {
        const KasbrinRewardCache cache = KasbrinRewardCache::Load();
        const int* cached = cache.rewardInfoDictionary.Find("coin");
        return Coins() + (cached ? *cached : 0);
    }
    static void ClaimInThePopup()
    {
        // Waits for the page itself, so it can be the first call in a start.
        WaitForGifts();
        Tap("PushGiftPopup/Claim");
        WaitUntilGone("PushGiftPopup");
    }
};

TEST_F(Gifts, OfAHundredAndFiftyArriveAsOneAndLeaveTheServer)
{
    Send({{"gift", "coin", "100"}, {"gift", "coin", "50"}});
    Play([]
    {
        WaitForGifts();
        // The two gifts are merged into one reward of 150, while the description keeps a line for
        // each.
        EXPECT_EQ(KasbrinRewardHelper::CachedRewardList(), RewardInfos{RewardInfo::Coin(150)});
        EXPECT_EQ(KasbrinRewardHelper::Description(), "- [inventory] coin : 100\n- [inventory] coin : 50\n");
        // The gifts leave the server before the claim. Until Claim is tapped the coins exist in
        // the cache alone, which is why the wallet still reads 0.
        EXPECT_EQ(Command::Run({"gifts"}), "no gift waits");
        EXPECT_EQ(Coins(), 0);
        EXPECT_EQ(TextOf("PushGiftPopup/Message"), "A gift has come for you!");
        ClaimInThePopup();
        EXPECT_EQ(Coins(), 150);
        EXPECT_TRUE(KasbrinRewardHelper::CachedRewardList().empty());
        WaitFor("GainItemAnimatePopup");
        WaitForLobby();
    });
    // With the cache emptied, the next start has to reach the lobby with no popup to answer.
    Play([] { WaitForLobby(); });
}

TEST_F(Gifts, OneThatComesLateIsShownAtTheNextEntry)
{
    Send({{"gift", "coin", "100"}});
    Play([]
    {
        // Holds the answer back until Release, so the lobby is entered without knowing of the
        // gift.
        Servers::Spoil("/gifts/Load", Sandbox::Trouble::Stall);
        WaitForLobby();
        Servers::Release();
        Wait(1);
        // The answer is in by now, but the lobby must stay free of the popup until the next start.
        WaitForLobby();
    });
    EXPECT_EQ(Play([] { return ClaimInThePopup(), Coins(); }), 100);
}

TEST_F(Gifts, OneThatComesDuringTheFirstEntryLeavesTheDaysEggItsPlace)
{
    Send({{"gift", "coin", "100"}});
    OweDailyRewards();
    PrepareCleared(8);
    Play([]
    {
        Servers::Spoil("/gifts/Load", Sandbox::Trouble::Stall);
        // Releasing the answer while the entry task runs puts the gift in the middle of the entry.
        // The daily popup must still follow it.
        WaitUntil([] { return bool(LevelPageEnterTask::CurrentRunningTask); });
        Servers::Release();
        ClaimInThePopup();
        WaitFor("NewDailyRewardPopup");
    });
}

TEST_F(Gifts, KilledAtAnyFrameOneIsGivenOnce)
{
    Send({{"gift", "coin", "100"}});
    // The check after a kill accepts the coins in either place, as the kill may fall before or
    // after the claim.
    const int states = KillAtAnyFrame(ClaimInThePopup, []
    {
        WaitForGifts();
        EXPECT_EQ(CoinsOwnedOrToCome(), 100);
        EXPECT_EQ(Command::Run({"gifts"}), "no gift waits");
    });
    // A floor on the returned count, or the test could pass with hardly a moment tried.
    EXPECT_GE(states, 4);
}

TEST_F(Gifts, NeitherARefusalNorALostAnswerLosesOne)
{
    Send({{"gift", "coin", "100"}});
    for (const Sandbox::Trouble trouble : {Sandbox::Trouble::Fail, Sandbox::Trouble::LoseReply})
        Play([&]
        {
            Servers::Spoil("/gifts/Receive", trouble);
            WaitForGifts();
            // A gift whose receipt was not confirmed must not be cached, even if it was the answer
            // that got lost.
            EXPECT_EQ(CoinsOwnedOrToCome(), 0);
        });
    Play([]
    {
        WaitForGifts();
        // Exactly 100 after two troubled starts: neither lost nor added up.
        EXPECT_EQ(CoinsOwnedOrToCome(), 100);
    });
}

TEST_F(Gifts, ShopItemsAreUnpackedCommandsCarriedOutAndTheUnknownKept)
{
    Send({{"gift", "heartbundle1_pkg", "2"}, {"gift", "level", "7"}, {"gift", "hammer", "0"}});
    // Written straight into the table. The row takes its user from a gift already waiting, so Send
    // has to come first.
    Prepare([] { Sandbox::Database::Run("INSERT INTO gifts SELECT NULL, user, 'future_command', 3, '' FROM gifts LIMIT 1"); });
    Play([]
    {
        WaitForGifts();
        // Two packages of 900 coins and 60 minutes make 1800 and 120. The hammer gift of 0 leaves
        // no entry.
        EXPECT_EQ(KasbrinRewardHelper::CachedRewardList(), (RewardInfos{RewardInfo::Coin(1800), RewardInfo::HeartInfinite(120)}));
        EXPECT_TRUE(StoreData::IsRich());
        // Being put at level 7 means that six levels are cleared.
        EXPECT_EQ(Custom::PlayerInfo::HighestClearedLevelIndex(), 6);
        // The unknown command has left the server too; from here on the game itself keeps it.
        EXPECT_EQ(Command::Run({"gifts"}), "no gift waits");
        EXPECT_THROW(Command::Run({"gift", "booster_hammer", "2"}), std::invalid_argument);
    });

    int given = 0;
    const Engine::ListEntry knowsIt(KasbrinRewardHelper::Commands, "future_command", [&](int amount) { given += amount; });
    // Once a handler is registered, the first start carries out the kept command with its amount
    // of 3 and the second finds nothing. The 0 also shows that what a Play adds to this variable
    // does not come back to the test; just the returned value does.
    for (const int expected : {3, 0}) EXPECT_EQ(Play([&] { return WaitForGifts(), given; }), expected);
}

TEST_F(Gifts, AnEndlessPackageStaysEndlessWhetherGivenOrBought)
{
    Play([]
    {
        WaitForTheStore();
        GoToLobby();
        WaitForGifts();
        ShopItem& item = *StoreData::ShopItems("hammerbundle");
        // The reference reaches the live shop item, so the gift and the purchase below both see
        // the changed rewards. An amount of -1 stands for endless.
        item.rewards = {{"hammer", -1}, {"coin", 10}};
        Command::Run({"gift", "hammerbundle", "2"});
        KasbrinRewardHelper::CheckKasbrinReward().Start();
        Wait(1);
        // Two packages give 2 x 10 coins, but -1 must not be multiplied into -2. The endless
        // hammer skips the list and is in the wallet at once.
        EXPECT_EQ(KasbrinRewardHelper::CachedRewardList(), RewardInfos{RewardInfo::Coin(20)});
        EXPECT_TRUE(Wallet::Get("hammer")->IsInfinite());

        item.rewards = {{"bomb", -1}};
        EXPECT_TRUE(StoreSystem::GiveItem(item, "test"));
        EXPECT_TRUE(Wallet::Get("bomb")->IsInfinite());
    });
}

TEST_F(Gifts, TheDefaultFlowAsksFirstAndGivesTimesAsTimes)
{
    Play([]
    {
        WaitForGifts();
        // Runs the flow to its end and reads its result through the awaiter, since a test is no
        // coroutine. The screen lock must be gone whatever the outcome.
        const auto outcomeOf = [](const std::function<void()>& answer)
        {
            const auto flow = KasbrinHelper::ShowDefaultReceiveItemsPopup();
            answer();
            WaitUntil([&] { return flow.IsDone(); });
            EXPECT_FALSE(Q7NModule::Core::ScreenLock::IsLock());
            return flow.operator co_await().await_resume();
        };
        const auto confirm = [] { Tap("SheetPositive"); };
        EXPECT_EQ(outcomeOf([] {}), DefaultReceiveItemsResult::Empty);
        Command::Run({"gift", "heart_infinity", "30"});
        // A spoiled answer covers one request, so the same gift gets one step further with each
        // run: load fails, receive fails, success.
        Servers::Spoil("/gifts/Load", Sandbox::Reply::Failure("busy"));
        EXPECT_EQ(outcomeOf([] {}), DefaultReceiveItemsResult::LoadItemFail);
        Servers::Spoil("/gifts/Receive", Sandbox::Reply::Failure("busy"));
        EXPECT_EQ(outcomeOf(confirm), DefaultReceiveItemsResult::ReceiveItemFail);
        EXPECT_FALSE(HeartSystemHelper::IsInfinityTime());
        EXPECT_EQ(outcomeOf(confirm), DefaultReceiveItemsResult::Success);
        // The tolerance of 0.1 minutes allows for the time that has run since the gift was
        // received.
        EXPECT_NEAR(HeartSystemHelper::GetInfinityTimeSpan().TotalMinutes(), 30, 0.1);
    });
}

TEST_F(Gifts, AMessageIsShownOnceAndGivesItsPackagesOnce)
{
    Send({{"message", "Sorry & thanks", "heartbundle1", "2", "shop"}});
    Play([]
    {
        WaitForGifts();
        EXPECT_EQ(Sheet::Front()->message, "Sorry & thanks\nHeart Bundle x 2");
        ControlCenter::OnFIRMessageReceived({{"idx", "message1"}, {"title", "Sorry"}, {"desc", "It is announced too"}}, "", "");
        // Asks again once while the sheet is open and once after it was answered. Neither that nor
        // the push may bring a second sheet, so the coins stay at 2 x 900.
        for (int time = 0; time < 2; ++time)
        {
            ControlCenter::GetControlCenterInfo().Start();
            Wait(1);
            if (time == 0) Tap("SheetPositive");
        }
        EXPECT_FALSE(Sheet::Front());
        EXPECT_EQ(Coins(), 1800);
        EXPECT_TRUE(HeartSystemHelper::IsInfinityTime());
    });
}

TEST_F(Gifts, AMessageCanSwitchTheOfferOfAVideo)
{
    Play([]
    {
        WaitForGifts();
        const ControlCenter::Msg msg{.idx = "offer", .item = "reward_video", .amount = "2"};
        // Used twice under one idx, the message leaves a count of 2, not 4.
        for (int time = 0; time < 2; ++time) ControlCenter::UseMessage(msg);
        EXPECT_EQ(Wallet::GetItemCount("reward_video"), 2);
    });
}

TEST_F(Gifts, APushGivesOnceForEachIdxAndCannotTouchThePlayersKeys)
{
    Play([]
    {
        WaitForGifts();
        Own("coin", 0);
        Engine::Store::Main().SetInt("seen_by_an_old_version", 1);
        ControlCenter::OnMessageArrived.Add(ControlCenter::UseMessage);
        // Each push has an amount with its own decimal place, so the final sum tells which of them
        // counted and how often.
        const auto push = [](const char* idx, const char* amount)
        {
            ControlCenter::Values values{{"title", "t"}, {"desc", "d"}, {"item", "gamemoney"}, {"amount", amount}};
            if (idx) values["idx"] = idx;
            ControlCenter::OnFIRMessageReceived(values, "", "");
        };
        for (int time = 0; time < 2; ++time)
        {
            push("wallet_inventory", "1");
            push("ACCOUNT_DELETED", "10");
            push(nullptr, "100");
            push("seen_by_an_old_version", "1000");
            push("negative", "-5");
        }
        // The push counted, yet its idx must not turn up as a key of that name in the player's
        // store.
        EXPECT_FALSE(Engine::Store::Main().HasKey("ACCOUNT_DELETED"));
    });
    // 211 is 1 + 10 + 2 x 100: a push with an idx counts once, and one without cannot be
    // recognized and counts both times. The 1000 is refused because its idx was already stored as
    // a key, and the -5 gives nothing.
    EXPECT_EQ(Play([] { return WaitForPage(), Coins(); }), 211);
}

TEST_F(Gifts, TheUserLevelComesFromTheServerAndFromALinkOnlyToATester)
{
    Play([]
    {
        using Vorteq::Profile;
        WaitForGifts();
        ControlCenter::OnDeepLink("", {{"UserLv", "2048"}});
        EXPECT_EQ(Profile::UserLv(), 1024);
        Command::Run({"user-level", std::to_string(Profile::ENABLE_CHEAT)});
        // The new level is taken over when the info is asked for again, so the second link has to
        // wait for it.
        ControlCenter::GetControlCenterInfo().Start();
        WaitUntil(Profile::IsEnableCheat);
        ControlCenter::OnDeepLink("", {{"UserLv", "2048"}});
        EXPECT_EQ(Profile::UserLv(), 2048);

        Command::Run({"country", "DE"});
    });
    Play([]
    {
        WaitForGifts();
        // Neither the tester's level nor the one from the link outlasts the restart. With the
        // country set to DE, /profile is not asked either.
        EXPECT_EQ(Vorteq::Profile::UserLv(), 1024);
        EXPECT_TRUE(Servers::Requests("/profile").empty());
    });
}

}
