#pragma once

#include "engine/core/Task.h"

#include <map>
#include <string>
#include <vector>

namespace Engine
{

struct HttpRequest
{
    struct Part
    {
        std::string name, content, fileName, type; // a file when it has a file name
    };

    std::string url;
    std::string method = "GET";
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    std::vector<Part> parts; // sent as multipart/form-data in place of the body
    double timeout = 30; // seconds for the whole exchange

    static HttpRequest Get(std::string url) { return {.url = std::move(url)}; }
    static HttpRequest Post(std::string url, std::string body, std::string type = "application/json");
    static HttpRequest Form(std::string url, const std::vector<std::pair<std::string, std::string>>& fields);
};

struct HttpResponse
{
    int status = 0; // 0: no answer came
    std::map<std::string, std::string> headers; // names in lower case
    std::string body;
    std::string error; // why no answer came
    bool timedOut = false;

    bool IsOk() const { return status >= 200 && status < 300; }
};

struct Http
{
    /// Runs in the background; the answer comes on the main thread. A failed exchange is an answer with an error.
    static Task<HttpResponse> Send(HttpRequest request);

    static std::string Escape(std::string_view text);
};

}
