/*
 * Plays races from joining to the prize, with the ranking helper on the game's side and sandbox
 * servers and rivals on the other. A point is first counted and stored on the phone and then
 * submitted, so the tests compare three numbers: the local score, the last submitted score and the
 * score in the group's list. Many break the link between them by cutting the network, killing the
 * game or changing the account, and then check that they agree again. The tests towards the end
 * need no race: they cover the reading of replies, the stored data and the documents that describe
 * a season.
 */
#include "engine/core/Encoding.h"
#include "engine/store/Store.h"
#include "game/events/race/Race.h"
#include "game/levels/PlayerInfo.h"
#include "platform/account/TalvorHelper.h"
#include "platform/ranking/MerrikHelper.h"
#include "platform/ranking/RaceSeason.h"
#include "platform/spare/LeaderboardPrefs.h"
#include "platform/spare/TalvorBaseExtern.h"
#include "sandbox/backend/people/People.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/phone/Sheet.h"
#include "tests/Await.h"
#include "tests/GameTest.h"
#include "tests/platform/account/ScriptedResolver.h"

using namespace Engine;
using namespace Q7NPlatform::Merrik;
using Q7NPlatform::Talvor::LoginBridge, Q7NPlatform::Talvor::TalvorHelper;
using Sandbox::Command, Sandbox::Reply, Sandbox::Servers, Sandbox::Trouble;

namespace
{

// Shorthands for the race as the ranking helper sees it. They need a running game, apart from
// Order, which runs a sandbox command between two starts. Score fails with an exception if the
// player has joined nothing.
struct Ranking : GameTest
{
    static IMerrikUser& User() { return *Custom::Race::Instance(); }
    static int Score() { return MerrikHelper::GetMyData(User()).value().score; }
    static JoinResultType Join() { return Await(MerrikHelper::Join(User())); }
    static void Submit(int times)
    {
        while (times-- > 0) Await(MerrikHelper::Submit(User()));
    }
    static Ref<LeaderboardData> Group()
    {
        // Marks the cached group as outdated, so that the next line asks the service. Without this
        // a test could compare with a list from before its last step.
        MerrikHelper::ReserveUpdateCache(User());
        return Await(MerrikHelper::GetLeaderboardData(User()));
    }
    static Ref<MerrikItemData> Mine(const LeaderboardData& group)
    {
        const auto row = std::ranges::find_if(group.itemDatas, [](const auto& each) { return each->IsMine(); });
        // Null if the player is not in the list, which callers that dereference the result at once
        // take as impossible.
        return row == group.itemDatas.end() ? nullptr : *row;
    }
    static void Order(Sandbox::Words words)
    {
        Prepare([&] { Command::Run(words); });
    }
};

TEST_F(Ranking, RivalsComeWithinMinutesAndKeepTheirOwnPace)
{
    Play([]
    {
        ASSERT_EQ(Join(), JoinResultType::Success);
        EXPECT_EQ(Join(), JoinResultType::AlreadyJoined);
        Submit(2);
        // The player is still alone in the group, so any score gives the first place.
        EXPECT_EQ(MerrikHelper::GetMyData(User()).value().rank, 1);
    });
    // Enough for the four rivals to arrive, who make a group of five with the player.
    Pass(TimeSpan::FromMinutes(5));
    Play([]
    {
        const auto group = Group();
        ASSERT_EQ(group->itemDatas.size(), 5u);
        EXPECT_EQ(Mine(*group)->Name, User().Name());
        EXPECT_EQ(Mine(*group)->Score, 2);
        Command::Run({"rivals", "3"});
        // All four rivals have overtaken the player's two points.
        EXPECT_EQ(Mine(*Group())->Rank, 5);
    });
    Pass(TimeSpan::FromHours(6.5));
    // The race ends with the third to reach the goal of 15 points, so two are not enough.
    Play([] { EXPECT_FALSE(Group()->isOver) << "two have reached the goal"; });
    PassDays(1);
    Play([]
    {
        const auto group = Group();
        EXPECT_TRUE(group->isOver);
        for (const auto& row : group->itemDatas)
        {
            // The player is not one of the sandbox people, so the lookup below would fail for this
            // row.
            if (row->IsMine()) continue;
            const auto* rival = Sandbox::People::Find(row->UserId);
            ASSERT_TRUE(rival);
            EXPECT_EQ(row->Name, rival->name);
            // Compares two truth values, so it demands both directions: the first three have
            // exactly 15 points, and nobody else has.
            EXPECT_EQ(row->Score == 15, row->Rank <= 3) << "the fourth stands where the race was decided";
            EXPECT_EQ(row->TeamInfo.has_value(), rival->team >= 0);
        }
        EXPECT_EQ(MerrikHelper::GetMyData(User()).value().rank, 5);
        // Fifth place wins nothing, but claiming still succeeds, with a result of its own.
        EXPECT_EQ(Await(MerrikHelper::ReceiveReward(User()))->result, ReceiveRewardResultType::SuccessButNotRanked);
    });
}

TEST_F(Ranking, WhoListensHearsOfEachPointAndPlace)
{
    Play([]
    {
        std::vector<int> scores, places;
        const auto listener = New<Object>();
        User().OnChangeScore.Add(*listener, [&](int score) { scores.push_back(score); });
        User().OnChangeRank.Add(*listener, [&](int place) { places.push_back(place); });
        ASSERT_EQ(Join(), JoinResultType::Success);
        EXPECT_EQ(MerrikHelper::CurrentState(), MerrikState::Ready);
        Submit(2);
        EXPECT_EQ(scores, (std::vector{1, 2}));
        // The second point leaves the player in first place, and an unchanged place is not
        // announced again.
        EXPECT_EQ(places, std::vector{1});
    });
}

TEST(RankingReplies, AreReadWithWhatOnlyTheServiceNeeds)
{
    // A built-in sample reply is enough here, so the test needs neither a game nor a server. The
    // rewards are looked up by text keys, not by numbers.
    const RankingDocument rush = MerrikHelper::FakeCallRestApiForGetRankings().rankings.value().at(0);
    EXPECT_EQ(rush.rankingUniqueId(), "rush-1-1");
    EXPECT_EQ(rush.rewardInfo.Find("1")->begin()->first, "coin");
    EXPECT_EQ(rush.tierClassificationInfo, (std::vector{300, 600, 900}));
    EXPECT_EQ(rush.lastTimeToJoin.ToString("MM-dd HH:mm"), "03-25 22:00");
}

TEST_F(Ranking, PointsOfAStartWithoutNetworkArriveWithoutARestart)
{
    Play([] { ASSERT_EQ(Join(), JoinResultType::Success); });
    Order({"offline"});
    Play([]
    {
        GoToLobby();
        Submit(5);
        // The points count on the phone although none could be sent, while the group, which only
        // the service knows, is not available.
        EXPECT_EQ(Score(), 5);
        EXPECT_FALSE(Group());
        Command::Run({"online"});
        // No further point is submitted after the network returns: the helper has to send the five
        // on its own.
        WaitUntil([] { return MerrikHelper::GetMyData(User()).value().lastSubmittedScore == 5; });
        EXPECT_EQ(Mine(*Group())->Score, 5);
    });
}

TEST_F(Ranking, APointIsKeptFromTheFrameOfItsLevelOn)
{
    Play([] { ASSERT_EQ(Join(), JoinResultType::Success); });
    PlayAndKill([]
    {
        Await(MerrikHelper::WaitReady());
        // From here on no submission gets an answer, so the point can survive only on the phone.
        Servers::Spoil("/ranking/Submit", Trouble::Stall, Servers::Always);
        // Started but not awaited, because it would not finish. The single frame after it is all
        // the time the game has to store the point before it is killed.
        MerrikHelper::Submit(User()).Start();
        Step();
    });
    Play([]
    {
        EXPECT_EQ(Score(), 1);
        // After the restart the stored point has also been sent, without a new submission.
        EXPECT_EQ(Mine(*Group())->Score, 1);
    });
}

/// What a frame changes is written at its end, and the service hears of it in the frames after that.
TEST_F(Ranking, AClearedLevelIsOnePointInWhicheverFrameTheGameDies)
{
    PrepareCleared(30);
    PlayAndKill([]
    {
        GoToLobby();
        ASSERT_EQ(Join(), JoinResultType::Success);
    });
    // Thirty levels were cleared before the race, so the levels beyond them must equal the points,
    // first on the phone and then at the service. A level without its point, or a point without
    // its level, breaks this.
    const auto expectAPointForEachLevel = []
    {
        const int cleared = Custom::PlayerInfo::HighestClearedLevelIndex() - 30;
        EXPECT_EQ(Score(), cleared);
        WaitUntil([&] { return MerrikHelper::GetMyData(User()).value().lastSubmittedScore == cleared; });
        EXPECT_EQ(Mine(*Group())->Score, cleared);
    };
    // The game dies this many frames after the level counts as cleared. The check at the start of
    // each round judges the death of the round before, and the Play after the loop judges the
    // last.
    for (const int frames : {0, 1, 2, 4})
        PlayAndKill([&]
        {
            GoToLobby();
            expectAPointForEachLevel();
            // Read anew in each round, because a clear can be lost with the game: level 31 is
            // played twice, then 32 and 33.
            const int level = Custom::PlayerInfo::HighestClearedLevelIndex() + 1;
            EnterLevel(level);
            WinLevel();
            WaitUntil([&] { return Custom::PlayerInfo::HighestClearedLevelIndex() == level; });
            Step(frames);
        });
    Play([&]
    {
        GoToLobby();
        expectAPointForEachLevel();
        // Four wins but three points. Level and point of the first round were lost together, which
        // keeps the two consistent.
        EXPECT_EQ(Score(), 3) << "the first time, neither was on the disk";
    });
}

/// One stays on, while the other takes leave of a race and joins the next: the same day's, and then the next day's.
TEST_F(Ranking, TwoPhonesOfOneAccountShareARaceAndEachRaceHasItsOwnPoints)
{
    using Q7NPlatform::Talvor::Extern::TalvorBaseExtern;
    Play([]
    {
        ASSERT_EQ(Join(), JoinResultType::Success);
        Submit(3);
        // Links the account to a social login, through which the tablet finds it and takes it over
        // below.
        EXPECT_TRUE(Await(TalvorBaseExtern::LinkSocialInfoToServerAsync("APPLE", "a1", {})));
    });
    UsePhone("tablet");
    Play([]
    {
        Await(TalvorHelper::WaitReady());
        const auto linked = Await(TalvorBaseExtern::GetLinkedSocialInfoAsync("APPLE", "a1", {}));
        EXPECT_TRUE(TalvorBaseExtern::ReplaceCurrentUserInfoWithRequestedInfo(linked.value()));
    });
    // This game stays alive beside the phone's. It runs up to a Yield, and each GoOn lets it
    // continue from there.
    GameProcess tablet = PlayMeanwhile([]
    {
        Await(MerrikHelper::WaitReady());
        Submit(1);
        // Three points from the phone and one from here: the tablet adds to the shared score
        // instead of starting its own.
        EXPECT_EQ(Score(), 4);
        for (int race = 0; race < 2; ++race)
        {
            // Meanwhile the phone leaves the race and joins the next. The tablet has to notice
            // this by itself, and its point must count as 1 in the new race, not as 5 in the old
            // one.
            Yield();
            Submit(1);
            EXPECT_EQ(Score(), 1);
            EXPECT_EQ(Mine(*Group())->Score, 1);
        }
    });
    UsePhone("phone");
    // Two ways to end a race: the rivals reach 15 points and a new race follows on the same day,
    // or the season moves on to the next.
    for (const Sandbox::Words& end : {Sandbox::Words{"rivals", "15"}, {"season", "race", "next"}})
    {
        Pass(TimeSpan::FromMinutes(5)); // until all rivals are there
        Play([&]
        {
            Await(MerrikHelper::WaitReady());
            Command::Run(end);
            // The order matters: the reward is claimed while the race is still known, the
            // confirmation releases the player from it, and only then are the cached data dropped
            // and the next race joined.
            Await(MerrikHelper::ReceiveReward(User()));
            EXPECT_TRUE(Await(MerrikHelper::Confirm(User())));
            MerrikHelper::RemoveCache(User());
            EXPECT_EQ(Join(), JoinResultType::Success);
        });
        tablet.GoOn();
    }
}

TEST_F(Ranking, OneFailedRequestAtTheStartClosesNothing)
{
    Play([]
    {
        // Two failures in a row, so that the first attempt to get ready is sure to meet one.
        Servers::Spoil("/ranking/UpdateDeviceId", Trouble::Fail, 2);
        Await(TalvorHelper::WaitReady());
        EXPECT_EQ(Join(), JoinResultType::FailInitialize);
        EXPECT_NE(MerrikHelper::CurrentState(), MerrikState::Ready);
        // Calls Join again each time the condition is checked, until the helper has recovered
        // without a restart.
        WaitUntil([] { return Join() == JoinResultType::Success; });
    });
}

TEST_F(Ranking, ARaceEndsWithThePrizeOnceAndTheNextBeginsAtNothing)
{
    const std::string prize =
        R"({"coin":500,"heart_infinity":30,"liner":1,"bomb":1,"rainbow":1,"hammer":1,"honey_stick":1,"honey_brush":1,"minibomb":1})";
    Play([&]
    {
        using enum ReceiveRewardResultType;
        ASSERT_EQ(Join(), JoinResultType::Success);
        // Reaching the goal does not end the race for the others, so neither the claim nor the
        // confirmation is accepted yet.
        Submit(15);
        EXPECT_EQ(Await(MerrikHelper::ReceiveReward(User()))->result, FailStillOngoing);
        EXPECT_FALSE(Await(MerrikHelper::Confirm(User())));
        Command::Run({"season", "race", "next"});
        EXPECT_TRUE(Group()->isOver);
        // The second claim is refused as a repetition but still tells what the prize was, so it
        // can be shown again without being granted twice.
        for (const ReceiveRewardResultType result : {Success, FailAlreadyClaimed})
        {
            const auto claimed = Await(MerrikHelper::ReceiveReward(User()));
            EXPECT_EQ(claimed->result, result);
            EXPECT_EQ(WriteJson(ToJson(claimed->rewardInfo)), prize);
        }

        // The answer to the confirmation is lost, and yet the next race can begin.
        Servers::Spoil("/ranking/Confirm", Trouble::LoseReply);
        EXPECT_FALSE(Await(MerrikHelper::Confirm(User())));
        // The service did carry out the first confirmation, so it has no group for the player any
        // more. Repeating the request must therefore succeed instead of being reported as an
        // error.
        EXPECT_FALSE(Group());
        EXPECT_TRUE(Await(MerrikHelper::Confirm(User())));
        ASSERT_EQ(Join(), JoinResultType::Success);
        EXPECT_EQ(Score(), 0);
        EXPECT_EQ(Mine(*Group())->Score, 0);
    });
}

TEST_F(Ranking, WhoSignsInAgainKeepsHisPointsAndAnotherAccountHasItsOwn)
{
    const auto signIn = [](const char* who)
    {
        Await(TalvorHelper::WaitReady());
        // The login is started, then answered on the sheet, and only then awaited. Awaiting it
        // first would block, since it waits for that very tap.
        const auto login = TalvorHelper::SocialLogin(LoginBridge::TYPE::GOOGLE);
        Tap(who);
        Await(login);
    };
    // Gives the second sign-in choice an account of its own on another phone, so that choosing it
    // later meets an account that already exists.
    UsePhone("another's");
    Play([&] { signIn("SheetChoice1"); });
    UsePhone("phone");
    Play([&]
    {
        ASSERT_EQ(Join(), JoinResultType::Success);
        // The point stays unsent during the sign-in that follows, which is the moment at which it
        // could get lost.
        Servers::Spoil("/ranking/Submit", Trouble::Fail);
        Submit(1);
        signIn("SheetChoice0");
        EXPECT_EQ(Score(), 1);
        WaitUntil([] { return MerrikHelper::GetMyData(User()).value().lastSubmittedScore == 1; });

        const std::string own = TalvorHelper::UserId();
        Await(TalvorHelper::SocialLogout());
        // Settles the conflict between the two accounts in favour of the one on the server, so the
        // user id changes.
        TalvorHelper::SetDuplicateLoginResolver(New<ScriptedResolver>(ScriptedResolver::Choice::SelectServer));
        signIn("SheetChoice1");
        EXPECT_NE(TalvorHelper::UserId(), own);
        // The other account has joined nothing and must not see the race of the first. Joining
        // then starts it at 0.
        EXPECT_FALSE(Await(MerrikHelper::GetMyDataAsync(User())));
        EXPECT_EQ(Join(), JoinResultType::Success);
        EXPECT_EQ(Score(), 0);
    });
}

TEST_F(Ranking, RepliesHaveTheirMeaning)
{
    struct Case
    {
        const char* reply;
        JoinResultType join;
    };
    using enum JoinResultType;
    // The reason is compared exactly, including case: "invalid input" is known and "Invalid Input"
    // is not. An empty reason has a meaning of its own, while a missing one and null count as
    // unknown.
    const Case cases[]{{R"({"result": "failure", "reason": "invalid input"})", FailInvalidInput},
                       {R"({"result": "failure", "reason": "No Ranking Available"})", FailNoRankingAvailable},
                       {R"({"result": "failure", "reason": "Cannot register to this ranking"})", FailCannotRegisterToThisRanking},
                       {R"({"result": "failure", "reason": ""})", FailServerException},
                       {R"({"result": "failure", "reason": "Invalid Input"})", FailUnknownReasonCase},
                       {R"({"result": "failure"})", FailUnknownReasonCase},
                       {R"({"result": "failure", "reason": null})", FailUnknownReasonCase},
                       {R"({"result": "maybe"})", FailUnknownResultCase}};
    Play([&]
    {
        Await(TalvorHelper::WaitReady());
        for (const Case& each : cases)
        {
            Servers::Spoil("/ranking/Register", Reply{.body = each.reply});
            EXPECT_EQ(Join(), each.join) << each.reply;
            // No refusal may leave data of a race behind, or the game would believe it had joined.
            EXPECT_FALSE(MerrikHelper::GetMyData(User()));
        }
        Servers::Spoil("/ranking/Register", Trouble::Fail);
        EXPECT_EQ(Join(), FailRegisterIsNull);
    });
    EXPECT_EQ(Neutral<JoinResultType>::Value(), FailUnknownResultCase) << "a join that threw is no success";
}

TEST_F(Ranking, OnlyAnotherGroupTakesThePointsThatTheServiceLacks)
{
    Play([]
    {
        Await(TalvorHelper::WaitReady());
        LeaderboardValue value;
        value.userId = TalvorHelper::UserId();
        // The service knows one point and the phone three, so two are still missing there.
        value.score = 1;
        LeaderboardData group(60, false);
        group.itemDatas = {New<MerrikItemData>("Ann", value, 1)};
        MerrikMyData mine;
        mine.groupId = "first";
        mine.score = 3;
        // The same data pass through all four updates, so the order counts. Without a group id, or
        // with the id already known, the 3 stays and must be submitted; only the group "second"
        // replaces it with the service's 1 and leaves nothing to send.
        for (const auto& [id, score] : {std::pair("", 3), {"first", 3}, {"", 3}, {"second", 1}})
        {
            group.groupId = id;
            mine.UpdateWithLeaderboardData(group);
            EXPECT_EQ(mine.score, score) << id;
            EXPECT_EQ(mine.isNeedSubmit, score == 3) << id;
        }
    });
}

TEST_F(Ranking, AGroupCanBeKept)
{
    Prepare([]
    {
        using Q7NPlatform::Q7KXConfig::Environment;
        LeaderboardValue value;
        value.userId = "u1";
        value.score = 7;
        value.commonInt.emplace() = {{"level", 41}};
        const auto group = New<LeaderboardData>(60, false);
        group->groupId = "g";
        // The bar in the name checks that stored text may contain such a character and comes back
        // unchanged.
        group->itemDatas.push_back(New<MerrikItemData>("A|b", value, 1));

        LeaderboardPrefs prefs(Environment::Production);
        EXPECT_FALSE(prefs.Get("race"));
        EXPECT_TRUE(prefs.Set("race", group));
        // Setting the object that is already held changes nothing and says so.
        EXPECT_FALSE(prefs.Set("race", group)) << "the same one";
        EXPECT_TRUE(Store::Main().HasKey("LeaderboardDataStorage_production_race"));

        // A new instance has no memory of the group, so what it returns must come from the store.
        const auto kept = LeaderboardPrefs(Environment::Production).Get("race");
        ASSERT_TRUE(kept);
        EXPECT_EQ(kept->groupId, "g");
        EXPECT_EQ(kept->itemDatas.at(0)->Name, "A|b");
        EXPECT_EQ(kept->itemDatas.at(0)->Score, 7);
        EXPECT_EQ(kept->itemDatas.at(0)->Common.GetInt("level", 0), 41);
        // The environment is part of the key, so groups from production do not appear in staging.
        EXPECT_FALSE(LeaderboardPrefs(Environment::Staging).Get("race"));
        // Setting null deletes the stored group, and a new instance finds nothing.
        EXPECT_TRUE(prefs.Set("race", nullptr));
        EXPECT_FALSE(LeaderboardPrefs(Environment::Production).Get("race"));
    });
}

TEST_F(Ranking, StoredPointsThatNameNoAccountAreKept)
{
    Prepare([]
    {
        // The stored text names no account. It also has a time with seven decimals and an offset,
        // and a null for an event, which the reader has to accept.
        Store::Main().SetString("MerrikMyDataStorage_production", R"({"rankingUniqueIdTable": {"r-3": "race"}, "myDatas": {"race": {
            "rankingUniqueId": "r-3", "localEndTime": "2026-03-28T09:00:00.1234567+09:00", "score": 5, "lastSubmittedScore": 2, "rank": 1,
            "isAlive": true, "isJoinable": true, "metaDatas": {}, "isNeedSubmit": true, "OnChangeScore": null}}})");
        MerrikMyDataStorage stored(Q7NPlatform::Q7KXConfig::Environment::Production);
        stored.Load();
        // Data without an owner are taken over by the first account that asks, so the five points
        // stay.
        stored.BelongTo("anna");
        ASSERT_TRUE(stored.Find("r-3"));
        EXPECT_EQ(stored.Find("r-3")->score, 5);
        // An empty reply must not be read as "joined nothing", which would delete the points. The
        // call throws before it removes anything.
        EXPECT_ANY_THROW(stored.TrimWithGetRankingDocumentsResponse({})) << "it does not say what he has joined";
        EXPECT_FALSE(stored.IsEmpty());
        // The data belong to the first account by now, so a different one empties the store.
        stored.BelongTo("bo");
        EXPECT_TRUE(stored.IsEmpty());
    });
}

// ---- the documents of race seasons

struct RaceSeasons : testing::Test
{
    // The default parameters lack just the season number; with it they are valid, and each test
    // changes what it needs.
    RaceSeasons() { param.seasonNumber = 12; }
    MerrikRaceDataCreateParam param = MerrikRaceDataCreateParam::CreateZaffle3Default();
};

TEST_F(RaceSeasons, TheUsualOneIsReadBackByTheGame)
{
    param.startTime = DateTime(1970, 1, 1, 0, 0, 1);
    param.lastTableCreateTime = DateTime(1970, 1, 1, 16, 0, 1);
    const auto data = MerrikRaceServerData::CreateData(param);
    ASSERT_TRUE(data);
    const Json json = ToJson(*data);
    // One second after the start of 1970 is written as 1000 milliseconds, as text inside the
    // wrapper that MongoDB uses for dates.
    EXPECT_EQ(WriteJson(json.at("startTime")), R"({"$date":{"$numberLong":"1000"}})");
    EXPECT_EQ(WriteJson(json.at("groupSizeInfo")), R"({"1":5,"2":5,"3":5,"4":5,"5":5})");
    EXPECT_EQ(WriteJson(json.at("scheduler").at(1)), R"({"name":"updateRaceDummies","tick":3600000})");
    // Each of the five groups has 5 places, one of them for the player, which leaves 4 to fill.
    EXPECT_EQ(data->dummyCounts, std::vector<int>(5, 4));

    RankingDocument document;
    // Reads the written document with the type the game uses for replies, so a field that the two
    // sides name differently would show up here.
    FromJson(document, json);
    EXPECT_TRUE(Custom::Race::Instance()->IsTarget(document));
    EXPECT_EQ(document.rankingId, "zaffle3-race-12");
    EXPECT_EQ(document.startTime, DateTime(1970, 1, 1, 0, 0, 1));
    EXPECT_EQ(*document.rewardInfo.Find("2")->Find("coin"), 300);
    EXPECT_EQ(document.metaData.at("minimumLevelToClaimReward").at("5"), 15);
}

TEST_F(RaceSeasons, TheFirstBrokenRuleIsNamed)
{
    EXPECT_EQ(param.GetInvalidReason(), "");
    // Each entry breaks one rule. A group of 3 leaves room for 2 dummies, but the defaults list
    // steps for 4. The last time to join must lie strictly between start and end, so being equal
    // to either is refused as well.
    const std::pair<std::function<void(MerrikRaceDataCreateParam&)>, const char*> cases[]{
        {[](auto& season) { season.seasonNumber = 0; }, "시즌 번호는 1 이상이어야 합니다."},
        {[](auto& season) { season.groupSize = 1; }, "그룹 크기는 2 이상이어야 합니다."},
        {[](auto& season) { season.groupSize = 3; }, "dummyMinSteps의 크기(4)는 DummyCount(2)와 같아야 합니다."},
        {[](auto& season) { season.lastJoinTime = season.endTime; }, "종료시간이 인입마감시간보다 빠릅니다."},
        {[](auto& season) { season.lastJoinTime = season.startTime; }, "인입마감시간이 시작시간보다 빠릅니다."},
        {[](auto& season) { season.startTime.reset(); }, "startTime이 입력되지 않았습니다."},
        {[](auto& season) { season.intervalUpgradeDummyMillisecond = 999; }, "더미 업데이트 주기가 너무 빠릅니다. (999ms)"}};
    for (const auto& [spoil, reason] : cases)
    {
        // A fresh copy for each case, so that the rule broken before does not hide the next one.
        MerrikRaceDataCreateParam broken = param;
        spoil(broken);
        EXPECT_EQ(broken.GetInvalidReason(), reason);
        // Creating the document applies the same rules and gives nothing for parameters that break
        // one.
        EXPECT_FALSE(MerrikRaceServerData::CreateData(broken));
    }
}

}
