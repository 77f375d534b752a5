#pragma once

#include "engine/net/Http.h"

namespace Vorteq
{

/// The older way to a server, with headers that are staged beforehand. New code takes WebRequestHelper.
class Request
{
public:
    static constexpr int VQ_REQUEST_TIMEOUT = 3; // seconds
    using Form = std::vector<std::pair<std::string, std::string>>;

    /// Gets the body of any answer, also of one with an error status. It is not called when none comes.
    using Callback = std::function<void(const std::string& body)>;

    /// For the next request only. False, and an error, when the name has a value already.
    static bool SetHeader(std::string name, std::string value);

    static void GET(std::string url, Callback callback);
    static void PUT(std::string url, std::string data, Callback callback);
    static void PUT(std::string url, std::string method, std::string data, Callback callback);
    static void POST(std::string url, const Form& form, Callback callback);

    /// Nothing when no answer comes, or one with an error status.
    static Engine::Task<std::optional<std::string>> PostAsync(std::string url, const Form& form);
    static Engine::Task<std::optional<std::string>> PostAsync(std::string url, std::string postData);

private:
    static void ConfigureRequest(Engine::HttpRequest& request);
    static Engine::Task<> WaitForRequest(Engine::HttpRequest request, std::string successLine, Callback callback);
    static void StartPut(std::string url, std::string method, std::string data, Callback callback);
    static Engine::Task<std::optional<std::string>> WaitForRequestPostAsync(Engine::HttpRequest request);

    static inline Engine::HttpHeaders tempHeaders;
};

}
