/*
 * Runs the Socket.IO client against a scripted server in the same process and compares the events
 * it reports and the packets that crossed the line. The server looks up each packet in a table of
 * answers, over a WebSocket or over polling, and writes down both sides. Its handlers run beside
 * the test, while the client moves on only as the test steps frames. So a test fills the table,
 * connects, and then waits for a number of news.
 */
#include "engine/net/SocketIo.h"
#include "engine/core/Program.h"
#include "sandbox/backend/server/HttpServer.h"

using namespace Engine;
using Sandbox::HttpLine, Sandbox::HttpServer, Sandbox::Reply, Sandbox::Request;

namespace
{

/// The other end, which says what it was told to say, and writes all down.
struct ScriptedServer
{
    std::string upgrades = R"(["websocket"])";
    std::map<std::string, std::vector<std::string>> answers; // to a packet
    // Set by the test while the loop of an open WebSocket reads it.
    std::atomic<bool> cutsLines = false;

    // A poll waits in its handler while a POST is handled, so both may want the lists at the same
    // time.
    std::mutex mutex;
    std::vector<std::string> transcript; // "< " what has come, "> " what was answered
    std::vector<std::string> waiting; // for the next poll

    // Notes the packet and returns its answers as a copy made under the lock. A packet that isn't
    // in the table gets no answer, which is how a test makes the server silent.
    std::vector<std::string> Hear(const std::string& packet)
    {
        const std::lock_guard lock(mutex);
        if (packet == "6") return {"6"}; // a test's client asks whether all was said
        transcript.push_back("< " + packet);
        for (const std::string& answer : answers[packet]) transcript.push_back("> " + answer);
        return answers[packet];
    }

    // Tells requests apart by their query: without a sid it is the opening, with websocket the
    // upgrade, and otherwise a POST that brings packets or a GET that waits for some.
    void Receive(const Request& request, std::unique_ptr<HttpLine> line)
    {
        if (request.query == "EIO=4&transport=polling")
            return line->Send(
                Reply::Text(fmt::format(R"(0{{"sid":"s1","upgrades":{},"pingInterval":25000,"pingTimeout":20000}})", upgrades)));
        if (request.query == "EIO=4&transport=websocket&sid=s1")
        {
            const auto socket = line->Upgrade();
            // The short wait in Receive lets the loop look at cutsLines every few milliseconds.
            // Leaving it drops the socket, which the client sees as a lost line.
            while (socket && socket->IsOpen() && !cutsLines)
                if (const auto packet = socket->Receive(std::chrono::milliseconds(5)))
                    for (const std::string& answer : Hear(*packet)) socket->Send(answer);
            return;
        }
        EXPECT_EQ(request.query, "EIO=4&transport=polling&sid=s1");
        if (request.method == "POST")
        {
            std::istringstream packets(request.body);
            // Packets that share a body are parted by the character 0x1e. Hear has let go of the
            // lock by the time its answers are queued, so taking it again for each of them can't
            // block.
            for (std::string packet; std::getline(packets, packet, '\x1e');)
                for (const std::string& answer : Hear(packet)) (std::lock_guard(mutex), waiting.push_back(answer));
            // Waits up to 200 rounds of a millisecond until a poll has fetched the answers, so
            // they usually travel before this POST is confirmed. The limit keeps it from waiting
            // forever if no poll comes.
            for (int i = 0; i < 200 && !TakeWaiting(false).empty(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            return line->Send(Reply::Text("ok"));
        }
        line->PutOff();
        // Ends without an answer once the client has closed the line.
        for (; line->IsOpen(); std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            if (const auto packets = TakeWaiting(true); !packets.empty())
                return line->Send(Reply::Text(fmt::format("{}", fmt::join(packets, "\x1e"))));
    }
    // With away the list is emptied under the same lock, so no packet goes out in two polls;
    // without it this is only a look.
    std::vector<std::string> TakeWaiting(bool away)
    {
        const std::lock_guard lock(mutex);
        return away ? std::exchange(waiting, {}) : waiting;
    }

    // Stands after the lists and the mutex that its handler uses, so it is destroyed before them.
    HttpServer server{[this](const Request& request, std::unique_ptr<HttpLine> line) { Receive(request, std::move(line)); }};
    std::string host = "127.0.0.1";
    std::string Url() const { return fmt::format("http://{}:{}/chat/", host, server.Port()); }
};

struct SocketIoTest : testing::Test, Object
{
    ScriptedServer server;
    Ref<SocketIo> client;
    std::vector<std::string> news;

    // The callbacks are added before Open, so not even the first event can be missed. The
    // credentials become the body of the connect packet, which the tests' tables spell out as
    // 40{"apikey":"k"}.
    void Connect()
    {
        client = New<SocketIo>(server.Url(), SocketIo::Options{.credentials = [] { return Json(JsonObject{{"apikey", "k"}}); }});
        client->Connected.Add(*this, [this](const std::string& sid) { news.push_back("connected " + sid); });
        client->Disconnected.Add(*this, [this] { news.emplace_back("disconnected"); });
        client->Failed.Add(*this, [this](const SocketIo::Failure& failure)
        { news.push_back(fmt::format("failed {} {}", failure.code, failure.message)); });
        client->Heard.Add(*this,
                          [this](const std::string& event, const Json& argument) { news.push_back(event + " " + WriteJson(argument)); });
        client->Open();
    }
    void WaitForNews(size_t count)
    {
        // The limit on frames turns news that never comes into a failed test instead of an endless
        // one.
        for (int frames = 0; news.size() < count && frames < 20000; ++frames) Program::Step();
        ASSERT_GE(news.size(), count);
    }
    // Runs before the members are destroyed, so that nothing still under way calls back into news.
    ~SocketIoTest() override
    {
        if (client) client->Close();
        Frame.CancelAll();
    }
};

TEST_F(SocketIoTest, SpeaksTheProtocolOverAWebSocket)
{
    // The first digit is the kind of packet: 2 asks, 3 answers, 4 carries a message, in which 0
    // connects and 2 is an event. The lone 2 at the end is a ping that the client has to answer
    // with 3.
    server.answers = {{"2probe", {"3probe"}},
                      {R"(40{"apikey":"k"})", {R"(40{"sid":"n1"})", R"(42["requestInfo",{"cid":"7"}])", "2"}},
                      {R"(42["chat",{"message":"hi"}])", {R"(42["chat",{"context":"hi"}])"}}};
    Connect();
    WaitForNews(2);
    client->Emit("chat", JsonObject{{"message", "hi"}});
    WaitForNews(3);
    EXPECT_EQ(news, (std::vector<std::string>{"connected n1", R"(requestInfo {"cid":"7"})", R"(chat {"context":"hi"})"}));
    // The order matters: the client connects only after the probe was answered and it has sent 5
    // to complete the upgrade.
    EXPECT_EQ(server.transcript, (std::vector<std::string>{"< 2probe", "> 3probe", "< 5", R"(< 40{"apikey":"k"})", R"(> 40{"sid":"n1"})",
                                                           R"(> 42["requestInfo",{"cid":"7"}])", "> 2", "< 3",
                                                           R"(< 42["chat",{"message":"hi"}])", R"(> 42["chat",{"context":"hi"}])"}));
}

TEST_F(SocketIoTest, PollsPastAnyProxyWhereThereIsNoWebSocket)
{
    // A request that took this proxy would fail, so the news can only arrive if the client goes
    // past it.
    setenv("http_proxy", "http://127.0.0.1:1", 1); // where nobody listens
    setenv("no_proxy", "none", 1);
    server.host = "chat.localhost"; // to 127.0.0.1 no request takes a proxy
    // With no upgrade on offer the client has to stay with polling, so the table needs no answer
    // to a probe.
    server.upgrades = "[]";
    server.answers = {{R"(40{"apikey":"k"})", {R"(40{"sid":"n1"})", R"(42["a",1])", R"(42["b",2])"}}};
    Connect();
    WaitForNews(3);
    EXPECT_EQ(news, (std::vector<std::string>{"connected n1", "a 1", "b 2"}));
}

TEST_F(SocketIoTest, PollsWhereTheWebSocketStaysSilent)
{
    // There is no answer to 2probe here, so the WebSocket opens but the probe hangs.
    server.answers = {{R"(40{"apikey":"k"})", {R"(40{"sid":"n1"})"}}};
    Http::WaitsForAnswers = false;
    Connect();
    // Steps of zero length wait for the probe without using up the client's patience. The clock
    // moves only in the 660 frames after it, which must be enough for the client to give up and go
    // back to polling.
    for (bool hasProbed = false; !hasProbed; Program::Step(0)) hasProbed = (std::lock_guard(server.mutex), !server.transcript.empty());
    Program::Steps(11 * 60);
    Http::WaitsForAnswers = true;
    WaitForNews(1);
    EXPECT_EQ(news[0], "connected n1");
}

TEST_F(SocketIoTest, ComesBackByItselfUntilTheServerEndsIt)
{
    // 44 refuses the connection with a message and a code. The client reports it but tries again,
    // so the new answer below is enough to get it connected.
    server.answers = {{"2probe", {"3probe"}}, {R"(40{"apikey":"k"})", {R"(44{"message":"not today","code":7})"}}};
    Connect();
    WaitForNews(1);
    EXPECT_EQ(news[0], "failed 7 not today");

    server.answers[R"(40{"apikey":"k"})"] = {R"(40{"sid":"n1"})"};
    WaitForNews(2);
    server.cutsLines = true;
    WaitForNews(3);
    // Must be off again before the client returns, or its next line would be cut too.
    server.cutsLines = false;
    const double lost = Frame.RealTime;
    // The 41 is the server's own goodbye. Unlike the cut line before, it must leave the client
    // closed, with no further attempt.
    server.answers[R"(40{"apikey":"k"})"] = {R"(40{"sid":"n2"})", "41"};
    WaitForNews(5);
    // The client pauses before it comes back, neither at once nor for long.
    EXPECT_THAT(Frame.RealTime - lost, testing::AllOf(testing::Gt(0.4), testing::Lt(2)));
    EXPECT_EQ(std::vector(news.begin() + 1, news.end()),
              (std::vector<std::string>{"connected n1", "disconnected", "connected n2", "disconnected"}));
    EXPECT_TRUE(client->IsClosed());
}

}
