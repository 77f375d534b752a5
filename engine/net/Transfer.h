#pragma once

#include "engine/net/Http.h"

struct curl_slist;
struct curl_mime;

namespace Engine
{

/// One request on the wire and its answer, without time-outs or redirections. It moves on only while it is asked; ending it hangs up.
class Transfer
{
public:
    Transfer(const HttpRequest& request, const std::string& url);
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;
    ~Transfer();

    /// Sends and receives what can be without waiting.
    void Advance();
    void WaitForServer(); // see Http::WaitsForAnswers

    bool IsDone() const { return isDone; }
    size_t Received() const { return response.body.size(); }
    float Progress() const;
    HttpResponse TakeResponse() { return std::move(response); }

    /// "https://example.org:443", or nothing for what is no address.
    static std::string OriginOf(const std::string& url);
    /// Where a redirection from this address leads, or nothing.
    static std::string Resolve(const std::string& url, const std::string& location);

private:
    void Prepare(const HttpRequest& request, const std::string& url);
    void AddHeaders(const HttpRequest& request);
    void AddParts(const HttpRequest& request);
    void TakeHeader(std::string_view line);
    bool TakeBody(std::string_view bytes);
    void Fail(std::string why);

    HttpResponse response;
    size_t largestAnswer;
    bool isDone = false, isPutOff = false;
    void* easy = nullptr;
    curl_slist* headers = nullptr;
    curl_mime* mime = nullptr;
};

}
