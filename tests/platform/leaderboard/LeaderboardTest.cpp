/*
 * Runs the leaderboard helper against the sandbox servers, from upload and list requests to the
 * typed rows a screen would show. Player lists for the world and for the country come from one
 * request and share a cache, so the tests count requests to tell a cached answer from a fresh one.
 * Spoiled replies stand in for the server where a test needs failures or odd rows. The last test
 * takes a season through registration, a new score and its board, in that order.
 */
#include "platform/account/TalvorHelper.h"
#include "platform/leaderboard/VudazadazHelper.h"
#include "sandbox/backend/people/People.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

using namespace Engine;
using namespace Q7NPlatform::Vudazadaz;
using Q7NPlatform::Talvor::TalvorHelper;
using Sandbox::Command, Sandbox::People, Sandbox::Reply, Sandbox::Servers, Sandbox::Trouble;

namespace
{

using Leaderboard = GameTest;

// Waits for the global list, whether it comes from the cache or from the server.
Ref<VudazadazItemDataCollection> Players() { return Await(VudazadazHelper::GetGlobalPlayerItemDataCollection()); }
int CountOf(const char* path) { return int(Servers::Requests(path).size()); }

TEST_F(Leaderboard, EveryoneStandsThereByHisLevelAndThePlayerAmongThem)
{
    PrepareCleared(40);
    Play([]
    {
        // The upload precedes the first list, so that the player is already among the rows when
        // they are loaded.
        EXPECT_TRUE(Await(VudazadazHelper::UploadPlayerData("Anna 7", 150, 0)));
        const auto players = Players();
        ASSERT_TRUE(players->HasRank());
        EXPECT_EQ(players->Datas.size(), 1000u);
        // Ranks must run 1, 2, 3 without gaps or shared places. The highest int as the first
        // predecessor lets any score pass in the first row; after that std::exchange hands back
        // the previous score while storing the current one.
        int rank = 0, before = std::numeric_limits<int>::max();
        for (const auto& data : players->Datas)
        {
            const auto& row = dynamic_cast<const VudazadazPlayerItemData&>(*data);
            EXPECT_EQ(row.Rank, ++rank);
            EXPECT_LE(row.Score1, std::exchange(before, row.Score1));
            if (const People::Person* person = People::Find(row.UserId))
            {
                EXPECT_EQ(row.Name, person->name);
                EXPECT_EQ(row.HasTeam, person->team >= 0);
                EXPECT_TRUE(row.Common);
            }
            else EXPECT_EQ(&row, players->MyItemData.Get());
        }
        const auto& mine = dynamic_cast<const VudazadazPlayerItemData&>(*players->MyItemData);
        EXPECT_EQ(mine.Name, "Anna 7");
        EXPECT_EQ(mine.Score1, 150);

        const auto local = Await(VudazadazHelper::GetLocalPlayerItemDataCollection());
        EXPECT_LT(local->Datas.size(), 500u);
        EXPECT_TRUE(local->HasRank());
        EXPECT_EQ(CountOf("/leaderboard/players/list"), 1) << "both lists come with one reply";

        const auto teams = Await(VudazadazHelper::GetGlobalTeamItemDataCollection());
        EXPECT_EQ(teams->Datas.size(), People::Teams().size());
        EXPECT_EQ(VudazadazHelper::TeamCapacity(), People::TeamCapacity);
    });
}

TEST_F(Leaderboard, AListLastsAnHourUnlessThePlayerHasChanged)
{
    Play([]
    {
        const char* path = "/leaderboard/players/list";
        Await(TalvorHelper::WaitReady());
        // Only the next request fails. An empty result of that kind must not be cached for an
        // hour, which is why the helper still reports an update as due.
        Servers::Spoil(path, Trouble::Fail);
        EXPECT_FALSE(Players()->HasData());
        EXPECT_TRUE(VudazadazHelper::IsWillUpdatePlayersCache()) << "a failed load leaves it due";
        // Both calls are made before either is awaited, so the second finds the first one's load
        // under way. With the failed request that makes two in total.
        const auto first = VudazadazHelper::GetGlobalPlayerItemDataCollection(),
                   second = VudazadazHelper::GetLocalPlayerItemDataCollection();
        EXPECT_TRUE(Await(first)->HasData() && Await(second)->HasData());
        EXPECT_EQ(CountOf(path), 2) << "who asks together shares one load";

        // 59 minutes after the load the cache still answers. Two more make 61, past the hour, and
        // the third request goes out.
        Pass(TimeSpan::FromMinutes(59));
        Players();
        EXPECT_EQ(CountOf(path), 2);
        Pass(TimeSpan::FromMinutes(2));
        Players();
        EXPECT_EQ(CountOf(path), 3);
        // An upload makes the cached list outdated at once, without any time passing, since the
        // player's own row has changed.
        Await(VudazadazHelper::UploadPlayerData("Anna", 3, 0));
        Players();
        EXPECT_EQ(CountOf(path), 4);
    });
}

TEST_F(Leaderboard, RowsAreReadAsTheyCome)
{
    // Each row is odd in its own way: a null name with a numeric team id, a team given as text, a
    // blank team id, and a badge that is no number. Neither these nor the unknown field may cost
    // the other rows their place in the list.
    constexpr const char* players = R"({"result": "", "unknown": 1, "global": [
        {"userId": "a", "name": null, "score1": 7, "metaData": {"teamInfo": {"teamId": 123, "metaData": {"badgeIndex": "7"}}}},
        {"userId": "b", "name": "Bo", "metaData": {"teamInfo": "none"}, "commonInt": {}, "commonFloat": {}},
        {"userId": "c", "name": "Invalid authentication credentials", "metaData": {"teamInfo": {"teamId": " ", "metaData": {}}},
         "commonInt": {"UserProfileIcon": 3}, "commonFloat": {}, "commonString": {}},
        {"userId": "d", "metaData": {"teamInfo": {"teamId": "t", "metaData": {"badgeIndex": "abc"}}}}]})";
    Play([&]
    {
        Await(TalvorHelper::WaitReady());
        Servers::Spoil("/leaderboard/players/list", Reply{.body = players});
        const auto rows = Players();
        ASSERT_EQ(rows->Datas.size(), 4u);
        const auto row = [&](size_t i) -> VudazadazPlayerItemData& { return dynamic_cast<VudazadazPlayerItemData&>(*rows->Datas[i]); };
        EXPECT_EQ(row(0).Name, "AnonymousPlayer");
        EXPECT_EQ(row(0).TeamId, "123");
        EXPECT_EQ(row(0).TeamBadgeIndex, 7);
        EXPECT_TRUE(row(0).HasTeam);
        // Common stays empty here because commonString is absent; the next row has all three
        // tables and gets one.
        EXPECT_FALSE(row(1).HasTeam || row(1).Common);
        EXPECT_EQ(row(1).TeamBadgeIndex, 0);
        EXPECT_FALSE(row(2).HasTeam);
        // A team without a badge gives a player's row -1, while a badge that cannot be read gives
        // 0, as in the last row.
        EXPECT_EQ(row(2).TeamBadgeIndex, -1);
        EXPECT_EQ(row(2).Common->GetInt("UserProfileIcon", 0), 3);
        EXPECT_FALSE(row(3).HasTeam) << "its badge is no number";
        EXPECT_EQ(row(3).TeamBadgeIndex, 0);
        EXPECT_FALSE(rows->HasRank());
        EXPECT_FALSE(Await(VudazadazHelper::GetLocalPlayerItemDataCollection())->HasData());
        // The third row's name reads like a server's message about a rejected login. Found in a
        // name, it must not end the session.
        EXPECT_TRUE(TalvorHelper::IsReady()) << "a player's name logs nobody out";

        Servers::Spoil("/leaderboard/teams/list", Reply{.body = R"({"result": "failure", "capacity": 9})"});
        EXPECT_FALSE(Await(VudazadazHelper::GetLocalTeamItemDataCollection())->HasData());
        // The reply does carry a capacity of 9, but with the result "failure" none of it is taken
        // over.
        EXPECT_EQ(VudazadazHelper::TeamCapacity(), 0);

        Servers::Spoil("/leaderboard/teams/list", Reply{.body = R"({"result": "success", "global": [
            {"teamId": "a", "metaData": {"badgeIndex": "3", "wins": 7}}, {"teamId": "b", "metaData": {}}, {"teamId": "c"}]})"});
        const auto teams = Await(VudazadazHelper::GetGlobalTeamItemDataCollection());
        const auto team = [&](size_t i) -> VudazadazTeamItemData& { return dynamic_cast<VudazadazTeamItemData&>(*teams->Datas.at(i)); };
        // The second argument is the fallback: the first team has 7 wins stored, the second has
        // none and gives back 1.
        EXPECT_TRUE(team(0).TeamBadgeIndex == 3 && team(0).GetMetaDataToIntSafely("wins", 1) == 7);
        EXPECT_TRUE(team(1).TeamBadgeIndex == 0 && team(1).GetMetaDataToIntSafely("wins", 1) == 1);
        EXPECT_EQ(team(2).TeamBadgeIndex, Neutral<int>::Value());
    });
}

TEST_F(Leaderboard, ASeasonCountsTheLevelsOfItsMonth)
{
    Play([]
    {
        const auto ongoing = Await(VudazadazHelper::GetSeasonOngoing());
        // Stops the test here if there is no season, because the next line goes through both
        // pointers.
        ASSERT_TRUE(ongoing && ongoing->season);
        const std::string id = ongoing->season->seasonId;
        // Registration comes first and starts the player at 0; the update then sets the 900 that
        // the board shows.
        EXPECT_EQ(Await(VudazadazHelper::RegisterSeason(id, "US", "Anna", nullptr))->player->score, 0);
        EXPECT_TRUE(Await(VudazadazHelper::UpdateSeason(id, "US", "Anna", 900, nullptr)));
        const auto board = Await(VudazadazHelper::GetSeasonLeaderBoard(id, "US"));
        EXPECT_EQ(board->globalRank, 1);
        EXPECT_EQ(board->player->score, 900);
        EXPECT_EQ(Await(VudazadazHelper::GetSeasonTopPlayer(3))->topPlayers->size(), 3u);
        // A season id that the service does not know gives an empty result rather than an
        // exception.
        EXPECT_FALSE(Await(VudazadazHelper::RegisterSeason("winter", "US", "Anna", nullptr)));
    });
}

}
