/*
 * Checks how ad settings are read and when ads may be offered. Most tests feed JSON, stored texts
 * or sandbox commands to the platform and then ask the configuration, the ad manager or a guide
 * for its verdict. The store, the device commands and the stored zones must be set first, because
 * the code under test is asked right afterwards. The last test runs inside the game and walks the
 * continue video through its states in one fixed sequence.
 */
#include "platform/ads/AdManager.h"
#include "platform/ads/ContinueVideoGuide.h"
#include "platform/core/PlatformContext.h"
#include "platform/spare/VideoShowFailHandleGuide.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "tests/game/economy/ads/Watching.h"
#include "tests/platform/core/PhoneTest.h"

using namespace Engine;
using namespace Q7NPlatform::Promotion::Guidelines;
using Vorteq::Promotion::Configuration, Vorteq::Promotion::VideoResult;

using AdRules = PhoneTest;

// Puts the members into the single order of an otherwise fixed configuration. The doubled braces
// are fmt's escape for plain ones, and the lone pair takes the members. primaryKey is a bare 7, so
// a test can see it turned into text.
static std::optional<Configuration> WithOrder(std::string_view members)
{
    return Configuration::LoadFromJson(
        fmt::format(R"({{"mediation": "AdMob", "networks": 1, "order": [{{"adNetwork": "admob", "primaryKey": 7, {}}}]}})", members));
}

TEST_F(AdRules, OrdersAreReadByTheTextOfTheirValues)
{
    // Here the list of placements is itself a text holding JSON, and the limit is a quoted number;
    // both must come out as if written plainly.
    const auto config = WithOrder(R"("adType": "VIDEO", "placementID": "[\"a\"]", "dailyVideoViewLimit": "5")");
    ASSERT_TRUE(config);
    EXPECT_EQ(config->order.at(0).primaryKey, "7");
    EXPECT_EQ(config->order.at(0).placementID, std::vector<std::string>{"a"});
    EXPECT_EQ(AdManager::AdconfigRewardDailyLimit, 5);

    // A limit of 7.5 is no whole number: the order stays, but the limit keeps its earlier 5. In
    // the next case the unreadable placement costs the order, and its limit of 9 is not taken
    // either.
    EXPECT_EQ(WithOrder(R"("adType": "VIDEO", "placementID": [], "dailyVideoViewLimit": 7.5)")->order.size(), 1u);
    EXPECT_EQ(WithOrder(R"("adType": "VIDEO", "placementID": "plain", "dailyVideoViewLimit": 9)")->order.size(), 0u);
    EXPECT_EQ(AdManager::AdconfigRewardDailyLimit, 5);
    EXPECT_EQ(Configuration::LoadFromJson("[]")->mediation, "");

    const ExpectedFailure expected("ad configuration");
    // The type is matched by case, and a wrong one refuses the whole configuration, unlike a bad
    // placement, which only drops its order.
    EXPECT_FALSE(WithOrder(R"("adType": "video", "placementID": [])"));
    EXPECT_FALSE(WithOrder(R"("adType": null, "placementID": [])"));
}

TEST_F(AdRules, EachPhoneStoreHasItsAds)
{
    using Q7NPlatform::Core::StoreType;
    for (const StoreType store : {StoreType::GoogleStore, StoreType::AppleStore, StoreType::AmazonStore})
    {
        const_cast<StoreType&>(Vorteq::PlatformContext::ConfigurationTable().storeType) = store;
        const auto config = Configuration::GetConfig();
        ASSERT_TRUE(config) << int(store);
        EXPECT_EQ(config->Validate(), "success");
        EXPECT_TRUE(config->GetOrdersByFilter(Vorteq::Promotion::AdType::VIDEO, "admob")) << int(store);
    }
}

TEST_F(AdRules, ZonesComeFromTheStoredCopyWhileTheVersionStays)
{
    Store::Main().SetString("InterstitialZone", R"([{"name": "PlayEnd", "when": "OUT", "interval": 60}])");
    // The stored zones count because the version stored beside them equals the running one. "OUT"
    // then matches false and not true, and the zone's name is compared by case.
    Store::Main().SetString("CurrentVersion", Vorteq::Profile::CurrentVersion());
    const auto config = Configuration::GetConfig();
    EXPECT_TRUE(config->IsMatchCondition("PlayEnd", false));
    EXPECT_FALSE(config->IsMatchCondition("PlayEnd", true));
    EXPECT_FALSE(config->IsMatchCondition("playend", false));
}

TEST_F(AdRules, ADeviceWithoutAstcShowsNone)
{
    Sandbox::Command::Run({"ads", "no-astc"});
    StartPlatform();
    AdManager::Instance()->Run(AdManagerMode::Video);
    EXPECT_FALSE(AdManager::Instance()->Running());
    EXPECT_FALSE(AdManager::Instance()->VideoInst());
}

TEST_F(AdRules, ALimitedDeviceGetsOneVideoWithTheLightKey)
{
    Sandbox::Command::Run({"memory", "2047"});
    StartPlatform();
    EXPECT_EQ(AdManager::VideoInstanceCount, 1);
    EXPECT_EQ(AdManager::Instance()->VideoInst()->zoneId, "sandbox/android/video-light");
}

TEST_F(AdRules, TwoFailuresInOneZoneOweOneRewardADay)
{
    using Guide = VideoShowFailHandleGuide;
    // Zone a and zone b now have one failure each, and the cancelled video adds none to b. The
    // timeout below is a's second failure: that owes the reward and disables a's button, while b's
    // stays enabled.
    Guide::RecordVideoShowResult(VideoResult::SHOW_FAILED, "a");
    Guide::RecordVideoShowResult(VideoResult::SHOW_FAILED, "b");
    Guide::RecordVideoShowResult(VideoResult::USER_CANCELED, "b");
    EXPECT_FALSE(Guide::IsRewardNeed());
    Guide::RecordVideoShowResult(VideoResult::LOAD_TIMEOUT, "a");
    EXPECT_TRUE(Guide::IsRewardNeed() && !Guide::IsVideoButtonEnabled("a") && Guide::IsVideoButtonEnabled("b"));
    Guide::RecordAfterFailRewardGranted();
    EXPECT_FALSE(Guide::IsRewardNeed());
    // No new failure is recorded here; the passing of a day alone makes the reward due again.
    Calendar::Pass(TimeSpan::FromDays(1));
    EXPECT_TRUE(Guide::IsRewardNeed());
}

TEST_F(GameTest, TheContinueVideoIsOfferedByItsRules)
{
    PrepareCleared(5);
    Play([]
    {
        using Guide = ContinueVideoGuide;
        using enum ContinueVideoStatus;
        // Plays one lost try up to the popup. The level start has to come before the popup, since
        // the verdict depends on both.
        const auto runOut = [](int level)
        {
            Guide::OnLevelStartWithoutContinue(level);
            Guide::OnEnterContinuePopup();
            return Guide::CanShowVideo();
        };
        EXPECT_EQ(runOut(19), NotInitialized);
        WaitForPage();
        WaitForAVideo();
        EXPECT_EQ(runOut(18), BeforeUnlockLevel);
        EXPECT_EQ(runOut(19), CanShow);
        Guide::OnShowVideo();
        Guide::OnContinueWithVideo();
        EXPECT_EQ(Guide::CanShowVideo(), ContinuedWithVideo);
        EXPECT_EQ(runOut(19), LastContinuedIn5Minute);
        // Just over the five minutes during which a video continue blocks the next one. Of the
        // four tries that follow, the third is passed over and the fourth is offered again.
        Pass(TimeSpan::FromMinutes(5.1));
        for (const auto status : {CanShow, CanShow, PassThisTry, CanShow}) EXPECT_EQ(runOut(19), status);
        Guide::OnContinueWithCoin();
        // Each turn checks first and gains a reward video afterwards, so the four states belong to
        // 0, 1, 2 and 3 videos gained since the coin was used; the third gain leads back to the
        // first state.
        for (const auto status : {ContinuedWithCoin, CanShow, BlockVideo, ContinuedWithCoin})
        {
            EXPECT_EQ(Guide::CanShowVideo(), status);
            Q7NPlatform::Store::Wallet::Gain("reward_video", 1, "test");
        }
    });
}
