#pragma once

#include "engine/core/Cancellation.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Engine
{

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest
{
    struct Part
    {
        std::string name, content, fileName, type; // a file when it has a file name
    };

    std::string url;
    std::string method = "GET";
    HttpHeaders headers; // sent as they are, also with an empty value; no content type is added
    std::string body;
    std::vector<Part> parts; // sent as multipart/form-data in place of the body

    // Both are seconds of frames; one of half a second or more (a hitch, the return from the background) is not counted.
    std::optional<double> timeout = 30; // for the whole exchange
    std::optional<double> idleTimeout; // for the time in which nothing of the answer arrives

    size_t largestAnswer = 16 << 20;
    bool isDirect = false; // past the proxy of the machine's settings
    std::function<void(float)> progress; // from 0 to 1, when it has changed
    Cancellation::Token cancel;

    static HttpRequest Get(std::string url) { return {.url = std::move(url)}; }
    static HttpRequest Post(std::string url, std::string body, std::string type = "application/json");
    static HttpRequest Form(std::string url, const std::vector<std::pair<std::string, std::string>>& fields);
};

struct HttpResponse
{
    int status = 0; // 0: no answer came, or not all of it
    std::map<std::string, std::string> headers; // names in lower case
    std::string body;
    std::string error; // why no answer came
    bool timedOut = false, cancelled = false;

    bool IsOk() const { return status >= 200 && status < 300; }

    /// Why no answer came, or "HTTP 404". Empty for a status below 400.
    std::string Failure() const;
};

struct Http
{
    /// The answer comes in a later frame. A failed or cancelled exchange is an answer with an error.
    /// A redirection is followed, but not from https to http; another host gets neither the headers nor the body.
    static Task<HttpResponse> Send(HttpRequest request);

    /// What goes to this origin ("https://example.invalid") goes to the one that the function names. Without a function, no longer.
    static void Route(const std::string& origin, std::function<std::string()> to);
    static std::string Routed(const std::string& url); // where a request to this address really goes

    /// For tests, whose frames take no time: Send holds the program until the server has answered, or has said with the status 102
    /// that it will take its time. So no time-out overtakes an answer, and each arrives in the very next frame.
    static inline bool WaitsForAnswers = false;
};

}
