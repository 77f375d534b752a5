#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "engine/net/Http.h"
#include "tests/engine/net/LoopbackServer.h"

using namespace Engine;

namespace
{

HttpResponse Await(Task<HttpResponse> task)
{
    HttpResponse response;
    const auto take = [](Task<HttpResponse> task, HttpResponse* response) -> Task<> { *response = co_await task; };
    take(task, &response).Start();
    while (!task.IsDone())
    {
        Program::Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return response;
}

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
        nowhere = silent.Url();
    }
    const HttpResponse refused = Await(Http::Send(HttpRequest::Get(nowhere)));
    EXPECT_TRUE(refused.status == 0 && !refused.timedOut && !refused.error.empty());
    EXPECT_EQ(Await(Http::Send(HttpRequest::Get("file:///etc/passwd"))).body, "");
}

}
