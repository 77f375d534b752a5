/*
 * Plays a polling client against the chat server. Connect opens a session, stores its sid in
 * address and sends credentials; Say posts packets and fetches the reply with a second request.
 * Since both work on address, Connect has to come before Say. The tests put rows into the database
 * first and judge the replies, or the rows left behind.
 */
#include "engine/net/Http.h"
#include "sandbox/Database.h"
#include "tests/sandbox/SandboxTest.h"

using namespace Engine;
using testing::StartsWith;

namespace
{

/// The server's side of the protocol, as any client would meet it that polls.
struct ChatService : SandboxTest
{
    std::string address = "/chat/socket/?EIO=4&transport=polling";

    std::string Connect(const std::string& credentials)
    {
        const std::string greeting = Await(Http::Send(HttpRequest::Get(Url(address)))).body;
        EXPECT_THAT(greeting, StartsWith("0{\"sid\":"));
        // The greeting is the packet type 0 followed by JSON, so the first character is cut off
        // before parsing.
        address += "&sid=" + std::string(ParseJson(greeting.substr(1)).at("sid").as_string());
        return Say("40" + credentials);
    }
    std::string Say(const std::string& packets)
    {
        EXPECT_EQ(Await(Http::Send(HttpRequest::Post(Url(address), packets, "text/plain"))).body, "ok");
        return Await(Http::Send(HttpRequest::Get(Url(address)))).body;
    }
};

TEST_F(ChatService, KnowsAGameByItsSessionAlone)
{
    EXPECT_EQ(Connect(R"({"apikey":"stolen"})"), R"(44{"message":"Invalid authentication credentials"})");

    // Connect appends a sid to the address, so a second session has to start from the bare one.
    address = "/chat/socket/?EIO=4&transport=polling";
    Sandbox::Database::Run("INSERT INTO sessions VALUES ('key', 'ann')");
    Sandbox::Database::Run("INSERT INTO band_lives VALUES (NULL, 1, 'bob', 'x', 0, 0)");
    const std::string welcome = Connect(R"({"apikey":"key"})");
    EXPECT_THAT(welcome, StartsWith("40{\"sid\":"));
    EXPECT_THAT(welcome, testing::EndsWith("\x1e"
                                           R"(42["requestInfo",{"cid":"ann"}])"));
    EXPECT_EQ(Say(R"(42["checkHeartMessage",{"userId":"bob"}])"), R"(42["heartMessage",[]])") << "another's lives";
    EXPECT_EQ(Say(R"(42["enterTeamChat",{"teamId":"t"}])"), R"(42["enterTeamResult",{"result":false}])");

    // One more letter makes the sid one that no session has.
    address += "x";
    EXPECT_EQ(Await(Http::Send(HttpRequest::Get(Url(address)))).status, 400);
}

TEST_F(ChatService, ALifeGoesToTheRequestThatCanBeSeen)
{
    using Sandbox::Database;
    constexpr int64_t later = int64_t(1) << 59, forever = int64_t(1) << 60;
    Database::Run("INSERT INTO sessions VALUES ('key', 'ann')");
    Database::Run("INSERT INTO band_members VALUES ('ann', 't', 2, 0)");
    // The rows get the ids 1 and 2. Only the first is due, as the second waits until 2^59, so the
    // heart must be booked on request 1.
    for (const int64_t due : {int64_t(0), later}) // a mate's day is written beforehand
        Database::Run("INSERT INTO band_chat VALUES (NULL, 't', ?, ?, 'h', '', 'bob', 'Bob', '')", {due, forever});
    Connect(R"({"apikey":"key"})");
    Say(R"(42["sendHeart",{"teamId":"t","requestUserId":"bob"}])"
        "\x1e"
        R"(42["checkHeartMessage",{}])");
    EXPECT_EQ(Database::Find("SELECT request FROM band_lives"), "1");
}

}
