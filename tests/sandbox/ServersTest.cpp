/*
 * Tests the sandbox's servers through real requests: when they answer, whom they hear, how they
 * fail on demand and which commands change them. Replies arrive as the program steps, so a test
 * either awaits a request or holds its task and steps by hand. The accounts table shows whether a
 * request took effect, whatever the client got to see.
 */
#include "engine/net/Http.h"
#include "engine/store/Folders.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"
#include "tests/Ground.h"
#include "tests/sandbox/SandboxTest.h"

using namespace Engine;

namespace
{

struct SandboxServers : SandboxTest
{
    static Task<HttpResponse> CreateId() { return Http::Send(HttpRequest::Post(Url("/account/CreateId"), "")); }
    static size_t AccountCount() { return Sandbox::Database::Run("SELECT user FROM accounts").size(); }
    static std::string Time() { return Await(Http::Send(HttpRequest::Get(Url("/time/api/time.php")))).body; }
};

TEST_F(SandboxServers, AnswerInTheNextFrame)
{
    // The task is held and not awaited, since awaiting would step the program and hide the frame
    // in which the answer comes.
    const auto created = CreateId();
    EXPECT_FALSE(created.IsDone());
    Program::Step();
    ASSERT_TRUE(created.IsDone());
    EXPECT_EQ(Member(ParseJson(Await(created).body), "result"), "success");
    EXPECT_EQ(Servers::Requests("/account").at(0).Header("content-type"), "application/json");
    EXPECT_EQ(Await(Http::Send(HttpRequest::Post(Url("/account/Login"), "{no"))).status, 400);
    EXPECT_EQ(Await(Http::Send(HttpRequest::Get(Url("/nobody")))).status, 404);
}

TEST_F(SandboxServers, HearOnlyTheGame)
{
    const std::string address = Http::Routed(Url("/account/CreateId")), host = address.substr(0, address.find('/', 7));
    EXPECT_TRUE(Await(Http::Send(HttpRequest::Post(address, ""))).IsOk());
    for (const char* path : {"/account/CreateId", "/", "/0123456789abcdef0123456789abcdef/account/CreateId"})
        EXPECT_EQ(Await(Http::Send(HttpRequest::Post(host + path, ""))).status, 0) << path;
    // The three refused posts leave neither an account nor an entry in the list of requests.
    EXPECT_EQ(AccountCount(), 1);
    EXPECT_EQ(Servers::Requests().size(), 1);
}

TEST_F(SandboxServers, SpoilOneRequest)
{
    // Each case holds the trouble, the status the client sees and the number of accounts made.
    // LoseReply and CutOff give status 0 and yet make one account, so a client cannot take a
    // failure to mean that nothing happened.
    const std::tuple<Trouble, int, size_t> cases[] = {{Trouble::Fail, 503, 0}, {Trouble::Drop, 0, 0},      {Trouble::LoseReply, 0, 1},
                                                      {Trouble::CutOff, 0, 1}, {Trouble::Garbage, 200, 0}, {Trouble::Huge, 0, 0},
                                                      {Trouble::Stall, 0, 0}};
    for (const auto& [trouble, status, made] : cases)
    {
        SCOPED_TRACE(int(trouble));
        const size_t before = AccountCount();
        Servers::Spoil("/account/CreateId", trouble);
        const HttpResponse response = Await(CreateId());
        EXPECT_EQ(response.status, status);
        EXPECT_EQ(response.timedOut, trouble == Trouble::Stall);
        EXPECT_EQ(AccountCount() - before, made);
        // The trouble is used up by one request, so the next one must succeed.
        EXPECT_TRUE(Await(CreateId()).IsOk());
    }
}

TEST_F(SandboxServers, AnswerLateWhenReleased)
{
    Servers::Spoil("/account", Trouble::Stall);
    const auto created = CreateId();
    // Five seconds are too short for the request to time out, so it is still open when the servers
    // let go of it.
    Play(5);
    EXPECT_FALSE(created.IsDone());
    Servers::Release();
    Program::Step();
    ASSERT_TRUE(created.IsDone());
    EXPECT_TRUE(Await(created).IsOk());
}

TEST_F(SandboxServers, ObeyTheCommand)
{
    Command::Run({"fail", "account"});
    EXPECT_EQ(Await(CreateId()).status, 503);
    // Only paths with account in them fail; the time is still served.
    EXPECT_NE(Time(), "");
    Command::Run({"stall"});
    EXPECT_TRUE(Await(CreateId()).timedOut);
    Command::Run({"mend"});
    Command::Run({"offline"});
    EXPECT_EQ(Await(CreateId()).status, 0);
    Command::Run({"reset"});
    EXPECT_TRUE(Await(CreateId()).IsOk());

    // Unknown words, missing arguments and values that cannot be read all have to throw the same
    // type.
    const std::vector<Sandbox::Words> wrong{{"fly"}, {"country"}, {"country", "Korea"}, {"fail", "x"}, {"date", "soon"}, {"expire", "x"}};
    for (const auto& words : wrong) EXPECT_THROW(Command::Run(words), std::invalid_argument) << words[0];
}

TEST_F(SandboxServers, ResetTakesBackWhatTheyWereGivenToServe)
{
    const std::string file = Ground::Folder() / "given";
    WriteFile(file, "{}");
    const std::pair<Sandbox::Words, const char*> cases[] = {
        {{"config", "promotion", "spring"}, "/remoteconfig/getConfig"},
        {{"link-level", "mine", "7", file}, "/levels?version=mine&level=7"},
        {{"publish", "dataset/master", "5", file}, "/database/get?path=storage_metadata"}};
    for (const auto& [command, path] : cases)
    {
        const auto served = [&] { return Await(Http::Send(HttpRequest::Post(Url(path), R"({"platform": "android"})"))).body; };
        // The reply before the command is the measure for both checks: it must differ afterwards
        // and be the same again after the reset.
        const std::string before = served();
        Command::Run(command);
        EXPECT_NE(served(), before) << command[0];
        Command::Run({"reset"});
        EXPECT_EQ(served(), before) << command[0];
    }
}

TEST_F(SandboxServers, BeforeTheFirstStartThereIsNobodyToGiveTo)
{
    EXPECT_THAT([] { Command::Run({"gift", "coin", "5"}); },
                testing::ThrowsMessage<std::invalid_argument>(testing::HasSubstr("start the game once")));
}

TEST_F(SandboxServers, ARunningGameNoticesWhatAnotherProgramSets)
{
    // The row is written past the command, as another process would do it, so the game can learn
    // of it only by looking again while it plays.
    Sandbox::Database::Run("INSERT INTO settings VALUES ('country', 'KR')");
    Play(0.6);
    EXPECT_EQ(Await(Http::Send(HttpRequest::Get(Url("/country")))).body, R"({"country":"KR"})");
}

TEST_F(SandboxServers, TheDateMovesServersAndPhoneButThePhonesClockOnlyThePhone)
{
    const auto expect = [](const char* servers, const char* phone)
    {
        EXPECT_EQ(Time().substr(0, 10), servers);
        EXPECT_EQ(DateTime::UtcNow().ToString("yyyyMMddHH"), phone);
    };
    const double start = Monotonic::Seconds();
    // From 31 January, 12:00, two days lead to 2 February, 12:00. The monotonic clock has to jump
    // along by 172800 seconds, give or take two.
    Command::Run({"date", "+2d"});
    expect("2024020212", "2024020212");
    EXPECT_NEAR(Monotonic::Seconds() - start, 2 * 86400, 2);
    // The phone falls three hours behind, from 12 to 09, and keeps that distance when the date is
    // set anew: 07 on the servers is 04 on the phone.
    Command::Run({"phone-clock", "-3h"});
    expect("2024020212", "2024020209");
    Command::Run({"date", "2023-05-06T07:00:00"});
    expect("2023050607", "2023050604");
}

}
