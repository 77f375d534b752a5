/*
 * Checks how progress, marks and dates are stored and what the game derives from them, along with
 * helpers that arrange rewards, look up sprites, move nodes and limit waits. The fixture installs
 * the sandbox before a test and removes it afterwards, and tests move time on through Calendar and
 * Program instead of waiting. Several cases write through one helper and read through another, so
 * they also pin the keys and texts that the helpers share.
 */
#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "foundation/caches/CacheHelpers.h"
#include "game/data/Extensions.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/data/Items.h"
#include "game/data/OnlyOnce.h"
#include "game/data/PlayerPrefsCacheRecorder.h"
#include "game/data/TimeHelper.h"
#include "game/data/UserLevelData.h"
#include "game/levels/RateHandler.h"
#include "sandbox/Sandbox.h"
#include "tests/foundation/FoundationTest.h"

namespace Custom
{

struct PlayerDataTest : FoundationTest
{
    using Prefs = PlayerPrefsHelper;
    PlayerDataTest() { Sandbox::Install(); }
    ~PlayerDataTest() override { Sandbox::Remove(); }
    /// Lets time pass until the local clock reads so.
    static void PassUntil(DateTime local) { Calendar::Pass(local - DateTime::Now()); }
    // An hour before both the day and the week end, so two hours on it is Monday 01:00 and both
    // boundaries are passed.
    const DateTime sunday{2030, 3, 3, 23, 0, 0};
};

TEST_F(PlayerDataTest, ADefaultIsNeverTakenForAStoredValue)
{
    EXPECT_EQ(Prefs::GetInt("k", 3), 3);
    EXPECT_FALSE(Prefs::HasKey("k"));
    Prefs::SetInt("k", 2);
    EXPECT_FALSE(Prefs::GetBool("k", true));

    const UserLevelData otherwise{9, 9};
    Prefs::Set("o", std::optional(UserLevelData{1, 4}));
    EXPECT_EQ(Prefs::Get("o", otherwise).failCount, 4);
    Prefs::Set("o", std::optional<UserLevelData>());
    EXPECT_FALSE(Prefs::HasKey("o"));
    EXPECT_EQ(Prefs::GetString("o"), "");
    // The two faults end differently: "12" parses but is no object and gives the caller's default
    // with 9, while broken JSON gives an empty value with 0.
    for (const auto& [text, failCount] : {std::pair{"12", 9}, {"{no json", 0}})
    {
        Prefs::SetString("o", text);
        EXPECT_EQ(Prefs::Get("o", otherwise).failCount, failCount) << text;
    }

    New<PlayerPrefsCacheRecorder>()->Set("d", sunday);
    EXPECT_EQ(Prefs::GetString("d"), "2030-03-03 23:00:00");
    // The recorder has written the date with dashes, not with the slashes of the other helpers,
    // and reading it gives the earliest date.
    EXPECT_EQ(Prefs::GetDateTime("d"), DateTime());
    Prefs::SetDidToday("d", false);
    EXPECT_EQ(Prefs::GetString("d"), "0001/01/01 00:00:00");
}

TEST_F(PlayerDataTest, MarksAndCountsEndWithTheirDayAndWeek)
{
    PassUntil(sunday);
    Prefs::SetDidNow("mark");
    for (int i = 0; i < 3; ++i) Prefs::AddCountToday("count");
    EXPECT_EQ(Prefs::GetCountToday("count"), 3);
    EXPECT_EQ(Prefs::GetString("count_LAST_DATE_CHECK_KEY"), "2030/03/03 00:00:00");
    EXPECT_TRUE(Prefs::GetDidToday("mark") && Prefs::GetDidThisWeek("mark"));
    // Weeks begin on Monday here, so on Sunday 3 March the current one is that of 25 February.
    EXPECT_EQ(TimeHelper::GetCurrentWeekDateTime(true, DayOfWeek::Monday, 10), DateTime(2030, 2, 25, 10));
    EXPECT_EQ(TimeHelper::GetNextDateTo(DayOfWeek::Sunday, true), DateTime(2030, 3, 10));
    EXPECT_EQ(TimeHelper::GetNextDateTo(DayOfWeek::Monday, false), DateTime(2030, 3, 4));
    EXPECT_TRUE(TimeHelper::IsWeekend());
    EXPECT_NEAR(TimeHelper::GetSpanUntilTomorrow().TotalMinutes(), 60, 1);
    for (const auto& [span, text] : {std::pair(TimeSpan(5, 7, 9), "05:07:09"), std::pair(TimeSpan(3, 4, 0, 0), "3 days")})
        EXPECT_EQ(span.ToString(TimeHelper::GetEventTimerFormat(span)), text);

    PassUntil(sunday.AddHours(2));
    // The mark is two hours old by now: just outside 1:59 and just inside 2:01.
    EXPECT_FALSE(Prefs::GetDidToday("mark") || Prefs::GetDidThisWeek("mark") || Prefs::GetDidWithinTime("mark", TimeSpan(1, 59, 0)));
    EXPECT_TRUE(Prefs::GetDidWithinTime("mark", TimeSpan(2, 1, 0)));
    // On a new day the default replaces the old count and is stored, which is why the last check
    // finds 7 without passing a default.
    EXPECT_EQ(Prefs::GetCountToday("count", 7), 7);
    EXPECT_FALSE(TimeHelper::IsWeekend());

    Prefs::SetDateTime("count_LAST_DATE_CHECK_KEY", sunday.AddDays(5));
    EXPECT_EQ(Prefs::GetCountToday("count"), 7) << "a clock that was put back gives no new day";
}

TEST_F(PlayerDataTest, PuttingTheDevicesClockOnBringsNoNewDay)
{
    Prefs::SetDidToday("gift");
    Calendar::SetShift(TimeSpan::FromDays(1));
    // Marks go by Prefs::Now(), which the shift leaves alone, while GetCurrentTime(true) moves
    // with the device by 24 hours.
    EXPECT_TRUE(Prefs::GetDidToday("gift"));
    EXPECT_NEAR((TimeHelper::GetCurrentTime(true) - Prefs::Now()).TotalHours(), 24, 0.01) << "no server has told the time yet";
    PlayerInfo::UpdateLastOnlineLoginDate();
    EXPECT_FALSE(Prefs::HasKey("LAST_ONLINE_LOGIN_DATE"));
}

TEST_F(PlayerDataTest, OnlyOnceSpendsItsKeyFirst)
{
    int runs = 0;
    // runs becomes 1 only if IsOnlyOnce is already false inside the action, that is, if the key is
    // spent before the action runs. Otherwise it would become 2.
    EXPECT_TRUE(OnlyOnce::DoOnlyOnce("a", [&] { runs += 1 + OnlyOnce::IsOnlyOnce("a"); }));
    EXPECT_FALSE(OnlyOnce::DoOnlyOnce("a", [&] { ++runs; }));
    EXPECT_EQ(runs, 1);
    EXPECT_TRUE(OnlyOnce::DoOnlyOnceThisSession("b"));
    EXPECT_FALSE(OnlyOnce::DoOnlyOnceThisSession("b"));
    EXPECT_FALSE(Prefs::HasKey("b"));
}

TEST_F(PlayerDataTest, ProgressOnlyRisesAndMayLieOutsideTheLevels)
{
    PlayerInfo::UpdateFirstTryObject(4, true);
    PlayerInfo::UpdateFirstTryObject(5, false);
    // The first result for level 5 stands, so this later success does not make it a first-try
    // clear.
    PlayerInfo::UpdateFirstTryObject(5, true);
    PlayerInfo::UpdateFirstTryObject(2, true);
    EXPECT_EQ(Prefs::GetInt("FIRST_TRY_CLEARED_LEVEL_4"), 1);
    EXPECT_FALSE(PlayerInfo::IsLevelFirstTryCleared(5));
    EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 5);
    EXPECT_EQ(PlayerInfo::LastOpenedLevelIndexOnReadyPopup(), 5);

    PlayerInfo::SetHighestClear(9999);
    EXPECT_TRUE(Said("Set highest level is over max level: 9999"));
    EXPECT_TRUE(PlayerInfo::IsClearedMaxLevel());
    PlayerInfo::SetHighestClear(-5, true);
    EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 0);

    // The streak is lost only if the flag tells that the last session was quit while playing. The
    // flag is cleared along with it, so one quit does not cost a later streak too.
    PlayerInfo::WinStreakWithoutContinue = 4;
    PlayerInfo::CheckQuitApplicationOnPlaying();
    EXPECT_EQ(PlayerInfo::WinStreakWithoutContinue(), 4);
    PlayerInfo::LastSessionQuitOnNormalLevelPlaying = true;
    PlayerInfo::CheckQuitApplicationOnPlaying();
    EXPECT_EQ(PlayerInfo::WinStreakWithoutContinue(), 0);
    EXPECT_FALSE(PlayerInfo::LastSessionQuitOnNormalLevelPlaying());
}

TEST_F(PlayerDataTest, TheGameAsksToBeRatedEveryTwentyLevels)
{
    // The game asks at 21 and 41, but not at 1. The list ends with 41 because that level stays set
    // for the checks below, where the time since the last popup decides: 71 hours are too few, 72
    // are enough.
    for (const auto& [level, asks] : {std::pair{1, false}, {22, false}, {40, false}, {21, true}, {41, true}})
    {
        PlayerInfo::HighestClearedLevelIndex = level;
        EXPECT_EQ(RateHandler::CanShowRatePopup(), asks) << level;
    }
    RateHandler::SetShowRate();
    Calendar::Pass(TimeSpan(71, 0, 0));
    EXPECT_FALSE(RateHandler::CanShowRatePopup());
    Calendar::Pass(TimeSpan(1, 0, 0));
    EXPECT_TRUE(RateHandler::CanShowRatePopup());
    RateHandler::SetDidRate(true);
    EXPECT_FALSE(RateHandler::CanShowRatePopup());
}

TEST_F(PlayerDataTest, EveryItemAndBoosterHasItsArt)
{
    Q7NModule::ResourceCacheSystem::ResourcesCacheHelper::InitializeAsync().Start();
    for (const ItemKind& item : ItemKind::All()) EXPECT_TRUE(item.sprite.empty() || GlobalDrawSpriteData::Get(item.id)) << item.id;
    for (const auto& [id, name] : GlobalDrawSpriteData::CommonSpriteNames) EXPECT_TRUE(GlobalDrawSpriteData::Get(id)) << id;
    for (const BoosterType type : AllOf<BoosterType>()) EXPECT_EQ(bool(GlobalDrawSpriteData::Get(type)), type != BoosterType::NONE);
    EXPECT_EQ(GlobalDrawSpriteData::Get("liner")->Name(), "icon_booster_lineblock");
    EXPECT_EQ(GlobalDrawSpriteData::Get("heart_broken")->Name(), "heart_broken");
}

TEST(GameExtensions, PutCoinsInTheirPlace)
{
    struct Reward
    {
        char id;
        bool IsCoin() const { return std::isdigit(id); }
    };
    const auto order = [](std::string_view ids, auto arrange)
    {
        std::vector<Reward> rewards;
        for (const char id : ids) rewards.push_back({id});
        std::string text;
        for (const Reward reward : arrange(rewards)) text += reward.id;
        return text;
    };
    // Digits are coins. Without upper the coin of ABCD1 goes to the middle, with it to the second
    // place. Several coins change their order, the later one in front: 1A2B becomes A21B.
    for (const auto& [given, upper, shown] : {std::tuple{"1ABC", false, "A1BC"},
                                              {"ABCD1", false, "AB1CD"},
                                              {"ABCD1", true, "A1BCD"},
                                              {"1A2B", true, "A21B"},
                                              {"12345", true, "54321"},
                                              {"AB", true, "AB"}})
        EXPECT_EQ(order(given, [&](const auto& list) { return Extensions::SetCoinRewardOnCenter(list, upper); }), shown);
    EXPECT_EQ(order("A1B2", Extensions::SetCoinRewardOnFirst<Reward>), "21AB");
}

TEST(GameExtensions, FindTheNearestNodeAboveOfAName)
{
    const Ref<Node> far = Node::Create("Row"), near = Node::Create("Row", far), button = Node::Create("Row", near);
    // The search starts above the node itself, so the topmost one finds nothing although it bears
    // the name.
    EXPECT_EQ(Extensions::FindParentRecursive(*button, "Row"), near.Get());
    EXPECT_EQ(Extensions::FindParentRecursive(*far, "Row"), nullptr);
    far->DestroyNow();
}

TEST(GameExtensions, MoveOneEdge)
{
    const Ref<Node> parent = Node::Create("Parent"), child = Node::Create("Child", parent);
    parent->SetSize({200, 100});
    child->SetPivot({0.25f, 1});
    child->Stretch();
    Extensions::SetLeft(*child, 10);
    Extensions::SetRight(*child, 30);
    Extensions::SetTop(*child, 5);
    // 200 - 10 - 30 = 160 and 100 - 5 = 95. With the parent centred on the origin, the left edge
    // lies at -100 + 10 = -90 and the bottom stays at -50.
    EXPECT_EQ(child->Size(), Vector2(160, 95));
    EXPECT_EQ(child->ToWorld({child->LocalRect().x, child->LocalRect().y}), Vector3(-90, -50));
    parent->DestroyNow();
}

TEST_F(PlayerDataTest, AWaitWithALimitEndsEitherWay)
{
    const auto answerAfter = [](double seconds) -> Task<int>
    {
        co_await Frame.Delay(seconds);
        co_return 7;
    };
    const Task<int> slow = answerAfter(1), inTime = Extensions::SetMaxTime(answerAfter(0.1), 500, -1),
                    late = Extensions::SetMaxTime(slow, 500, -1);
    // 29 steps end just short of the 500 ms, and three more go past them. The limit gives up
    // waiting but does not stop the slow task, which still succeeds later.
    Program::Steps(29);
    EXPECT_EQ(Extensions::GetResultOrDefault(inTime), 7);
    EXPECT_FALSE(late.IsDone());
    Program::Steps(3);
    EXPECT_EQ(Extensions::GetResultOrDefault(late), -1);
    EXPECT_TRUE(Said("Over 500ms by int Task"));
    Program::Steps(30);
    EXPECT_TRUE(Extensions::IsSuccess(slow));
}

}
