// What a test driver outside the program can ask for: operations with the mark "Driver", of a tester's game, from the same machine
// (`sandbox call CLASS.OPERATION`). They put a feature into a known state. The driver hears their answer, or why they failed.
#include "engine/core/Random.h"
#include "game/app/SwitchSceneManager.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/rewards/RewardManager.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/makers/FeatureTest.h"

using namespace Custom;
using Q7NModule::TimeUtility::ClientTime;

namespace
{

struct DailyRewardTestHelper : FeatureTest<DailyRewardTestHelper>
{
    DESCRIBE(DailyRewardTestHelper, void, IsTestSuccess, TestProgress)

public:
    static void TestProgress() // seven days of rewards
    {
        Run("Pending :: 끝없는 보물 언락 및 진행 테스트 시작", []
        {
            constexpr int days = 7, secondsADay = 86400;
            // Without these two keys the reward system has no memory of an earlier run, so the
            // seven days begin afresh.
            for (const char* key : {"DailyRewardSystemLastReceivedDate", "DailyRewardSystemLastReceivedRewardDay"})
                Store::Main().DeleteKey(key);
            // An earlier run leaves the clock seven days ahead, so it is set back before the first
            // reward.
            ClientTime::SetJumpSec(0);
            // The progress first goes just below the unlock level and then onto it, so that each
            // run crosses the threshold, even for a player who was long past it.
            PlayerInfo::SetHighestClear(DailyRewardMediator::UnlockLevel - 1, true);
            PlayerInfo::SetHighestClear(DailyRewardMediator::UnlockLevel, true);
            for (int day = 0; day < days; ++day)
            {
                DailyRewardMediator::GiveTodayRewards();
                // The jump grows by 86400 seconds after each reward: the first is given at 0, the
                // seventh at 518400, and the clock is left at 604800.
                ClientTime::SetJumpSec(ClientTime::JumpSec() + secondsADay);
            }
        });
    }
};

struct HeartTestHelper
{
    DESCRIBE(HeartTestHelper, void, IsHeartConsumed)

public:
    // True whenever the hearts are not full, for whatever reason, so a test has to start from a
    // full stock for the answer to mean that one was used.
    static bool IsHeartConsumed() { return !Q7NModule::HeartSystem::HeartSystemHelper::IsFullHeart(); }
};

struct PiggyBankTestHelper : FeatureTest<PiggyBankTestHelper>
{
    DESCRIBE(PiggyBankTestHelper, void, IsTestSuccess, TestUnlock, TestBuy)

public:
    static void TestUnlock() // coins before and after it unlocks
    {
        Run("Pending :: 피기뱅크 언락 테스트 시작", []
        {
            PiggyBankHelper::Reset();
            // Level 5 has to stay below PiggyBankData::UnlockLevel, or the first 100 coins would
            // no longer test the locked bank.
            PlayerInfo::SetHighestClear(5, true);
            GainCoinImmediately(100);
            PlayerInfo::SetHighestClear(PiggyBankData::UnlockLevel);
            GainCoinImmediately(150);
        });
    }
    static void TestBuy()
    {
        Run("Pending: 피기뱅크 구매 테스트 시작", []
        {
            PiggyBankHelper::Reset();
            PlayerInfo::SetHighestClear(PiggyBankData::UnlockLevel);
            // One coin short of the amount that can be bought, then the coin that reaches it
            // exactly, which tries the threshold from both sides.
            GainCoinImmediately(PiggyBankHelper::CanBuyCoinCount - 1);
            GainCoinImmediately(1);
            PiggyBankHelper::Reset();
            // After the reset a purchase is tried with a random amount, and its reward is given
            // directly, without going through the store.
            GainCoinImmediately(Random::Range(PiggyBankHelper::CanBuyCoinCount, PiggyBankHelper::MaxCoinCount() + 1));
            (void)RewardManager::GiveIapReward(PiggyBankHelper::GetShopItem(), "test");
            PiggyBankHelper::Reset();
        });
    }

private:
    // Coins enter the bank in two steps, first cached and then gained. The scenarios are plain
    // functions and cannot await, so the task is only started.
    static void GainCoinImmediately(int count)
    {
        PiggyBankHelper::CacheCoin(count);
        PiggyBankHelper::GainCachedCoin(true).Start();
    }
};

/// A level anywhere on the road, and back. The player's progress is kept in between, also over a restart.
struct ReadyPopupTestHelper : FeatureTest<ReadyPopupTestHelper>
{
    DESCRIBE(ReadyPopupTestHelper, void, IsTestSuccess, TestStartAsync, TestEndAsync)

public:
    static void TestStartAsync()
    {
        // Stays false after the start; only the last line of TestEndAsync sets it, so a failure on
        // the way leaves it false.
        testSuccess = false;
        // A second start without an end must not overwrite the real progress with a random one.
        // With 40 stored by the first start, the second leaves the 40 alone.
        if (!Store::Main().HasKey(prevLevel)) Store::Main().SetInt(prevLevel, PlayerInfo::HighestClearedLevelIndex());
        PlayerInfo::SetHighestClear(Random::Range(1, LevelEpisodeData::MaxLevel()), true); // another one follows
        LevelPage::GoToLevel(PlayerInfo::HighestClearedLevelIndex() + 1);
    }
    static void TestEndAsync()
    {
        testSuccess = false;
        SwitchSceneManager::SwitchPage<LevelPage>();
        // An end without a start finds no key and leaves the progress as it is. The key is then
        // deleted, so that the next start stores the current progress.
        if (Store::Main().HasKey(prevLevel)) PlayerInfo::SetHighestClear(Store::Main().GetInt(prevLevel), true);
        Store::Main().DeleteKey(prevLevel);
        testSuccess = true;
    }

private:
    static constexpr std::string_view prevLevel = "READY_POPUP_TEST_LEVEL_BEFORE";
};

}

REGISTER(DailyRewardTestHelper, {"Driver", "IsTestSuccess"}, {"Driver", "TestProgress"})
REGISTER(HeartTestHelper, {"Driver", "IsHeartConsumed"})
REGISTER(PiggyBankTestHelper, {"Driver", "IsTestSuccess"}, {"Driver", "TestUnlock"}, {"Driver", "TestBuy"})
REGISTER(ReadyPopupTestHelper, {"Driver", "IsTestSuccess"}, {"Driver", "TestStartAsync"}, {"Driver", "TestEndAsync"})
