#include "tools/automation/FeatureTests.h"

#include "engine/core/Random.h"
#include "game/app/SwitchSceneManager.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/rewards/RewardManager.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/time/ServerTime.h"

using namespace Custom;
using Q7NModule::TimeUtility::ClientTime;
using Q7NPlatform::Lustrane::LustraneHelper, Q7NPlatform::Lustrane::IDataConflictResolver, Q7NPlatform::Lustrane::ResolveDataConflictResult;
using Q7NPlatform::Talvor::LoginBridgeType, Q7NPlatform::Talvor::LoginResult, Q7NPlatform::Talvor::TalvorHelper;

REGISTER(DailyRewardTestHelper, {"Driver", "TestProgress"})
REGISTER(HeartTestHelper, {"Driver", "IsHeartConsumed"})
REGISTER(PiggyBankTestHelper, {"Driver", "TestUnlock"}, {"Driver", "TestBuy"})
REGISTER(ReadyPopupTestHelper, {"Driver", "TestStart"}, {"Driver", "TestEnd"})
REGISTER(DatasyncTestHelper, {"Driver", "IsSyncInitialized"}, {"Driver", "IsSocialLoggedIn"}, {"Driver", "SetDummyDataConflictResolver"},
         {"Driver", "ConnectLustraneOnFacebook"}, {"Driver", "ConnectLustraneOnApple"}, {"Driver", "SocialLoginFacebook"},
         {"Driver", "SocialLoginApple"})

// ---- rewards and lives

void DailyRewardTestHelper::TestProgress()
{
    constexpr int days = 7, secondsADay = 86400;
    for (const char* key : {"DailyRewardSystemLastReceivedDate", "DailyRewardSystemLastReceivedRewardDay"}) Store::Main().DeleteKey(key);
    ClientTime::SetJumpSec(0);
    PlayerInfo::SetHighestClear(DailyRewardMediator::UnlockLevel, true);
    for (int day = 0; day < days; ++day)
    {
        DailyRewardMediator::GiveTodayRewards();
        ClientTime::SetJumpSec(ClientTime::JumpSec() + secondsADay);
    }
}

bool HeartTestHelper::IsHeartConsumed() { return !Q7NModule::HeartSystem::HeartSystemHelper::IsFullHeart(); }

// ---- the piggy bank

static void PutIntoPiggyBank(int coins)
{
    PiggyBankHelper::CacheCoin(coins);
    PiggyBankHelper::GainCachedCoin(true).Start();
}

void PiggyBankTestHelper::TestUnlock()
{
    PiggyBankHelper::Reset();
    PlayerInfo::SetHighestClear(5, true);
    PutIntoPiggyBank(100);
    PlayerInfo::SetHighestClear(PiggyBankData::UnlockLevel);
    PutIntoPiggyBank(150);
}

void PiggyBankTestHelper::TestBuy()
{
    PiggyBankHelper::Reset();
    PlayerInfo::SetHighestClear(PiggyBankData::UnlockLevel);
    PutIntoPiggyBank(PiggyBankHelper::CanBuyCoinCount - 1);
    PutIntoPiggyBank(1);
    PiggyBankHelper::Reset();
    PutIntoPiggyBank(Random::Range(PiggyBankHelper::CanBuyCoinCount, PiggyBankHelper::MaxCoinCount() + 1));
    (void)RewardManager::GiveIapReward(PiggyBankHelper::GetShopItem(), "test");
    PiggyBankHelper::Reset();
}

// ---- levels

static constexpr std::string_view levelBeforeKey = "READY_POPUP_TEST_LEVEL_BEFORE";

void ReadyPopupTestHelper::TestStart()
{
    if (!Store::Main().HasKey(levelBeforeKey)) Store::Main().SetInt(levelBeforeKey, PlayerInfo::HighestClearedLevelIndex());
    PlayerInfo::SetHighestClear(Random::Range(1, LevelEpisodeData::MaxLevel()), true);
    LevelPage::GoToLevel(PlayerInfo::HighestClearedLevelIndex() + 1);
}

void ReadyPopupTestHelper::TestEnd()
{
    if (Store::Main().HasKey(levelBeforeKey)) PlayerInfo::SetHighestClear(Store::Main().GetInt(levelBeforeKey), true);
    Store::Main().DeleteKey(levelBeforeKey);
    SwitchSceneManager::SwitchPage<LevelPage>();
}

// ---- the cloud save

namespace
{

class DummyDataConflictResolver final : public IDataConflictResolver
{
public:
    bool IsReadyToResolve() const override { return bool(LevelPage::Instance); }
    Task<ResolveDataConflictResult> Execute(std::string, Q7NPlatform::Lustrane::DataObjects, std::string,
                                            Q7NPlatform::Lustrane::DataObjects) override
    {
        Q7NLogger::Log("-----------[Talvor] select server data immediately");
        return Task<ResolveDataConflictResult>::Done(ResolveDataConflictResult::SelectServer);
    }
};

Task<> Connect(LoginBridgeType type)
{
    static bool hasConnectCalled = false;
    if (!std::exchange(hasConnectCalled, true)) co_await LustraneHelper::SyncWithSocialLoginResult(LoginResult::Success, type);
}

Task<> LogIn(LoginBridgeType type)
{
    static bool hasSocialLoginCalled = false;
    if (!std::exchange(hasSocialLoginCalled, true)) co_await TalvorHelper::SocialLogin(type);
}

}

bool DatasyncTestHelper::IsSyncInitialized() { return LustraneHelper::IsSyncInitialized(); }
bool DatasyncTestHelper::IsSocialLoggedIn() { return TalvorHelper::IsSocialLoggedIn(); }
void DatasyncTestHelper::SetDummyDataConflictResolver() { LustraneHelper::SetDataConflictResolver(New<DummyDataConflictResolver>()); }
Task<> DatasyncTestHelper::ConnectLustraneOnFacebook() { return Connect(LoginBridgeType::FACEBOOK); }
Task<> DatasyncTestHelper::ConnectLustraneOnApple() { return Connect(LoginBridgeType::APPLE); }
Task<> DatasyncTestHelper::SocialLoginFacebook() { return LogIn(LoginBridgeType::FACEBOOK); }
Task<> DatasyncTestHelper::SocialLoginApple() { return LogIn(LoginBridgeType::APPLE); }
