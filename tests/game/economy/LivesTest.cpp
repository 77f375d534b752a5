/*
 * Checks the rules of the lives directly on their controller, without pages or popups. Have stores
 * a count and the date of the next life, Tick lets the program run, and Watch notes the events as
 * text in heard, where the order counts too. The last two tests set up the module's own
 * HeartController in place of the CustomHeartController that Own brings.
 */
#include "engine/core/Program.h"
#include "engine/scene/Template.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/rewards/RewardManager.h"
#include "platform/lives/HeartController.h"
#include "platform/lives/HeartViews.h"
#include "tests/game/economy/Owning.h"
#include "tests/GameTest.h"

namespace
{

using namespace Engine;
using testing::ElementsAre;

struct LivesTest : testing::Test
{
    // Hooks onto the controller that is current now, so Have or Initialize must come first.
    void Watch()
    {
        auto& lives = *HeartSystemHelper::Controller;
        lives.OnGainHeart.Add(*listener, [this](int count, GainFrom from) { heard.push_back(fmt::format("{} {}", count, NameOf(from))); });
        lives.OnEndInfinityHeart.Add(*listener, [this] { heard.push_back("end"); });
    }
    // A negative nextInSeconds puts the date in the past: lives are then due already.
    void Have(int lives, double nextInSeconds)
    {
        Own("heart", lives);
        PlayerPrefsHelper::SetDateTime(CustomHeartController::ShortestGainDateKey, DateTime::Now().AddSeconds(nextInSeconds));
    }
    static void Tick() { Program::Steps(61); }
    static double Remaining() { return HeartSystemHelper::GetRemainGainHeartTimeSpan().TotalSeconds(); }

    Ref<Object> listener = New<Object>();
    std::vector<std::string> heard;
};

TEST_F(LivesTest, ComeBackInPhaseAndNeverMoreThanFive)
{
    Have(3, -100);
    Watch();
    Tick();
    // The next life is counted from the missed date and not from now: 1800 - 100 = 1700.
    EXPECT_NEAR(Remaining(), 1700, 2);
    EXPECT_EQ(HeartSystemHelper::GetGainFullHeartTime(), HeartSystemHelper::GetNextGainHeartTime());
    Have(0, -10 * 3600);
    Tick();
    // 36000 seconds would hold twenty more lives, yet they arrive as one event, cut to the five
    // that were missing.
    EXPECT_THAT(heard, ElementsAre("1 Earn_Time", "5 Earn_Time"));
    EXPECT_EQ(Wallet::GetItemCount("heart"), 5);
    EXPECT_EQ(HeartSystemHelper::GetGainFullHeartTime(), DateTime::MinValue());
}

TEST_F(LivesTest, ThoseThatAreDueAreNotLostToAQuickStart)
{
    Have(1, -10 * 3600);
    HeartSystemHelper::UseHeart(1);
    // Due lives are credited before the spending: 1 fills up to 5, and 5 - 1 = 4. The other way
    // round would leave five.
    EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 4);
    EXPECT_NEAR(Remaining(), 1800, 1);
}

TEST_F(LivesTest, ADateTooFarAheadIsPulledIn)
{
    // A date too far ahead loses whole spans of 1800 seconds: 2100 becomes 300 and 1'800'000'100
    // becomes 100, while 1830 is still let through.
    for (const auto& [ahead, corrected] : {std::pair(35 * 60, 300), {1830, 1830}, {1'800'000'100, 100}})
    {
        Have(2, ahead);
        EXPECT_NEAR(Remaining(), corrected, 1);
    }
}

TEST_F(LivesTest, WindowsStackCostNothingAndEndOnce)
{
    Have(0, 1500);
    Watch();
    HeartSystemHelper::AddInfinityTime(600, GainFrom::Unknown);
    HeartSystemHelper::AddInfinityTime(600, GainFrom::Unknown);
    EXPECT_NEAR(HeartSystemHelper::GetInfinityTimeSpan().TotalSeconds(), 1200, 1);
    HeartSystemHelper::UseHeart(1);
    EXPECT_TRUE(HeartSystemHelper::IsAnyHeart());
    Tick();
    // The negative amount moves the window past its end, and the two ticks show that the end is
    // told once.
    HeartSystemHelper::AddInfinityTime(-3600, GainFrom::Unknown);
    Tick();
    Tick();
    EXPECT_THAT(heard, ElementsAre("end"));
    EXPECT_FALSE(HeartSystemHelper::IsAnyHeart() || PlayerPrefsHelper::HasKey("HEART_SYSTEM_INFINITY_TIME"));
}

TEST_F(LivesTest, TheCountdownStandsWhileTheLastLifeFlies)
{
    Have(4, 700);
    Remaining();
    RewardManager::Claim({{RewardInfo::HeartCount(1)}, "test"});
    // The claimed fifth life is still cached for its flight, so the countdown runs on as if four
    // were there.
    EXPECT_NEAR(Remaining(), 700, 1);
    GainAnimateHelper::ClearAllCachedRewardInfos();
    EXPECT_LT(Remaining(), 0);
}

TEST_F(LivesTest, TheModulesOwnControllerWorksWithoutAWallet)
{
    const auto lives = Q7NModule::HeartSystem::HeartController::Create({5, 1800});
    HeartSystemHelper::Initialize(lives);
    Watch();
    lives->UseHeart(2);
    // 5800 seconds hold three spans of 1800, and the event says 3 although only two lives were
    // missing.
    Calendar::Pass(TimeSpan::FromSeconds(1800 + 4000));
    Tick();
    EXPECT_TRUE(lives->IsFullHeart());
    lives->StopHeartTimer();
    lives->UseHeart(5);
    // The timer is stopped, so the hour adds no event after "-5 Use".
    Calendar::Pass(TimeSpan::FromHours(1));
    Tick();
    EXPECT_THAT(heard, ElementsAre("-2 Use", "3 Earn_Time", "-5 Use"));
    lives->AddInfinityTime(60, GainFrom::Unknown);
    EXPECT_EQ(lives->GetCurrentHeartCount(), 5);
}

TEST_F(LivesTest, TheModulesBarWaitsForItsController)
{
    const Ref<Node> bar =
        Template::Read(R"(<node><HeartStatusBar timer="Timer" infinityHeart="Endless" maxText="Max" heartCountText="Count"/>
        <node name="Timer"><Text/><HeartTimer/></node><node name="Count"><Text/></node><node name="Endless"/><node name="Max"/></node>)",
                       "bar")
            ->Make();
    // The bar has to live through frames without a controller and find the one that is set later.
    Program::Steps(3);
    HeartSystemHelper::Initialize(Q7NModule::HeartSystem::HeartController::Create({5, 1800}));
    Program::Steps(2);
    EXPECT_TRUE(bar->Find("Max")->IsActive() && !bar->Find("Timer")->IsActive());

    const auto shown = [&] { return bar->Find("Timer")->Get<Text>()->GetText(); };
    HeartSystemHelper::UseHeart(1);
    EXPECT_EQ(shown(), "29:59");
    // The windows add up. 5401 + 99189 = 104590 seconds, which is 1 day and 05:03:10, shown one
    // second lower as time has begun to run. Another 86400 makes two days, and the hours are
    // dropped.
    for (const auto& [seconds, text] : {std::pair(5401, "01:30:00"), {99189, "1D 05:03:09"}, {86400, "2 Days"}})
    {
        HeartSystemHelper::AddInfinityTime(seconds, GainFrom::Unknown);
        EXPECT_EQ(shown(), text);
    }
}

}
