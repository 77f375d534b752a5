/*
 * Sends real HTTP requests to servers on this machine and checks what the client makes of the
 * answers: redirects, headers, forms, uploads, timeouts, refusals and cancelling. Each server
 * answers on its own thread through a lambda that mostly echoes the request, so the body of the
 * response shows what was really sent. A request that gets no usable answer still ends with a
 * response, whose status is 0.
 */
#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "engine/net/Http.h"
#include "tests/Await.h"
#include "tests/engine/net/LoopbackServer.h"

using namespace Engine;

namespace
{

TEST(Http, SpeaksWithAServer)
{
    LoopbackServer server([](const LoopbackServer::Request& request) -> LoopbackServer::Answer
    {
        if (request.path == "/moved") return {.status = 302, .headers = {{"Location", "/here"}}};
        if (request.path == "/gone") return {.status = 404, .body = "no"};
        return {.body = fmt::format("{} {} {} {}", request.method, request.path, request.headers.at("host").substr(0, 9), request.body),
                .headers = {{"X-Kind", " sweet "}}};
    });
    const HttpResponse got = Await(Http::Send(HttpRequest::Get(server.Url("/moved"))));
    EXPECT_EQ(got.body, "GET /here 127.0.0.1 ");
    EXPECT_EQ(got.headers.at("x-kind"), "sweet");
    // In a form a space becomes %20 and the ampersand %26, so 1&2 stays one value.
    EXPECT_EQ(Await(Http::Send(HttpRequest::Form(server.Url("/f"), {{"a b", "1&2"}}))).body, "POST /f 127.0.0.1 a%20b=1%262");
    const HttpResponse gone = Await(Http::Send(HttpRequest::Get(server.Url("/gone"))));
    EXPECT_TRUE(gone.status == 404 && gone.body == "no" && !gone.IsOk());

    HttpRequest upload{.url = server.Url("/u"), .method = "POST"};
    upload.parts = {{"log", "text in it", "log.zip", "application/zip"}};
    EXPECT_NE(Await(Http::Send(upload)).body.find("filename=\"log.zip\""), std::string::npos);
}

TEST(Http, SaysWhyNoAnswerCame)
{
    std::string nowhere;
    {
        LoopbackServer silent([](const auto&) { return LoopbackServer::Answer{.never = true}; });
        HttpRequest request = HttpRequest::Get(silent.Url());
        request.timeout = 0.1;
        EXPECT_TRUE(Await(Http::Send(request)).timedOut);
        // The address is kept while the server lives. Past the brace nobody listens on that port,
        // so the next request is refused at once and doesn't time out.
        nowhere = silent.Url();
    }
    const HttpResponse refused = Await(Http::Send(HttpRequest::Get(nowhere)));
    EXPECT_TRUE(refused.status == 0 && !refused.timedOut && !refused.error.empty());
    EXPECT_EQ(Await(Http::Send(HttpRequest::Get("file:///etc/passwd"))).body, "");
}

TEST(Http, SendsHeadersAsGivenAndToNoOtherHost)
{
    const auto tellHeaders = [](const LoopbackServer::Request& request) -> LoopbackServer::Answer
    {
        // The path says how to redirect: /to/307/ answers 307 with the location /, and whatever
        // follows the three digits is taken as the location.
        if (request.path.starts_with("/to/"))
            return {.status = std::stoi(request.path.substr(4, 3)), .headers = {{"Location", request.path.substr(7)}}};
        const auto key = request.headers.find("apikey");
        return {.body = fmt::format("{} key={} types={} {}", request.method, key == request.headers.end() ? "none" : key->second,
                                    request.headers.count("content-type"), request.body)};
    };
    LoopbackServer home(tellHeaders), other(tellHeaders);
    const auto post = [&](const std::string& path, const std::string& key)
    { return Await(Http::Send({.url = home.Url(path), .method = "POST", .headers = {{"apikey", key}}, .body = "word"})); };

    // A header with an empty value is still sent, which is why this says key= and not key=none.
    EXPECT_EQ(post("/", "").body, "POST key= types=0 word");
    EXPECT_EQ(post("/to/307/", "secret").body, "POST key=secret types=0 word");
    EXPECT_EQ(post("/to/302" + other.Url(), "secret").body, "GET key=none types=0 ");
    // A 307 would have to repeat the body for the other host, so the request ends there instead.
    EXPECT_EQ(post("/to/307" + other.Url(), "secret").status, 0);
    EXPECT_EQ(post("/", "a\r\nX-Other: b").status, 0);

    Http::Route("https://secure.invalid", [&] { return home.Url(""); });
    EXPECT_EQ(Await(Http::Send(HttpRequest::Get("https://secure.invalid/to/302/"))).status, 200);
    // Having begun with https, the request doesn't follow a redirect to a plain http address.
    EXPECT_EQ(Await(Http::Send(HttpRequest::Get("https://secure.invalid/to/302" + other.Url()))).status, 0);
    // Routes are shared by all requests, so this one is taken back for later tests.
    Http::Route("https://secure.invalid", nullptr);
}

TEST(Http, ADownloadThatGoesOnIsNotIdle)
{
    LoopbackServer server([](const auto&) { return LoopbackServer::Answer{.never = true}; });
    std::vector<float> progress;
    const auto download =
        Http::Send({.url = server.Url(), .timeout = {}, .idleTimeout = 1, .progress = [&](float now) { progress.push_back(now); }});
    Http::WaitsForAnswers = false;
    server.Say("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 4\r\n\r\n");
    for (const char* piece : {"a", "b", "c", "d"})
    {
        // These frames stay below the idle limit of 1, and the single long one after them must not
        // use it up.
        Program::Steps(50);
        Program::Step(60); // back from the background
        server.Say(piece);
        // Frames of zero length let the piece arrive without moving the clock.
        for (const size_t seen = progress.size(); progress.size() == seen && !download.IsDone();) Program::Step(0);
    }
    Http::WaitsForAnswers = true;
    EXPECT_EQ(Await(download).body, "abcd");
    // The announced length is 4, so each byte adds a quarter.
    EXPECT_THAT(progress, testing::ElementsAre(0.25f, 0.5f, 0.75f, 1));

    Cancellation cancellation;
    const auto idle = Http::Send({.url = server.Url(), .idleTimeout = 1});
    const auto unwanted = Http::Send({.url = server.Url(), .cancel = cancellation.GetToken()});
    cancellation.Cancel();
    EXPECT_TRUE(Await(unwanted).cancelled);
    // Stays just short of the idle limit, so the request must still be open; cancelling the other
    // one has not ended it.
    Program::Steps(57);
    EXPECT_FALSE(idle.IsDone());
    EXPECT_TRUE(Await(idle).timedOut);
}

}
