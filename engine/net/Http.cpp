/*
 * Carries out a request by looking at a Transfer once a frame until it is done, cancelled or
 * overdue, with a new Transfer for each redirection. The routes, shared by the whole program,
 * change only the address that a Transfer connects to; redirections are judged by the address in
 * the request. A failed exchange comes back as a response with an error, so callers check the
 * response and need not catch anything for it.
 */
#include "engine/net/Http.h"

#include "engine/core/Clock.h"
#include "engine/core/Encoding.h"
#include "engine/net/Transfer.h"

namespace Engine
{

namespace
{

// The first request is not counted, so up to 11 transfers are made.
constexpr int mostRedirections = 10;
constexpr float longestCountedFrame = 0.5f;

std::map<std::string, std::function<std::string()>> routes; // by origin

bool IsRedirection(const HttpResponse& response)
{
    const int status = response.status;
    // A status such as 304, or a redirection without a location, goes to the caller as it is.
    return ((status >= 301 && status <= 303) || status == 307 || status == 308) && response.headers.contains("location");
}

/// Turns the request into the one that the server asks for. Says why, if that must not be sent.
std::string Redirect(HttpRequest& request, const HttpResponse& response)
{
    const std::string url = Transfer::Resolve(request.url, response.headers.at("location"));
    const std::string from = Transfer::OriginOf(request.url), to = Transfer::OriginOf(url);
    // Judged before the request is changed. A location that cannot be read has an empty origin, so
    // it is refused here too when coming from https.
    if (from.starts_with("https:") && !to.starts_with("https:")) return "Refused a redirection to an insecure address";
    // A 303 turns all but HEAD into GET; 301 and 302 do so only with POST. A PUT answered by 302,
    // or anything answered by 307 or 308, keeps its method and body.
    if (response.status == 303 ? request.method != "HEAD" : response.status < 303 && request.method == "POST")
    {
        request.method = "GET";
        request.body.clear();
        request.parts.clear();
    }
    if (to != from)
    {
        // This comes after the change to GET, so a POST answered by 303 may go on to another host,
        // while one answered by 307 may not.
        if (!request.body.empty() || !request.parts.empty()) return "Refused to send the body on to another host";
        // They may hold credentials that were meant for the first host only.
        request.headers.clear();
    }
    request.url = url;
    return "";
}

/// Follows one exchange from frame to frame, through its redirections.
class ExchangeWatch
{
public:
    // The request is held by reference and must outlive the watch. One watch spans all
    // redirections, so the time-out covers them together.
    explicit ExchangeWatch(const HttpRequest& request) : request(request) {}

    void Look(const Transfer& transfer)
    {
        const float seconds = Frame.RealDelta < longestCountedFrame ? Frame.RealDelta : 0;
        elapsed += seconds;
        // The idle time grows while the count of received bytes stays the same, and starts again
        // at 0 when it changes.
        idle = std::exchange(received, transfer.Received()) == transfer.Received() ? idle + seconds : 0;
        const float now = transfer.Progress();
        // After a redirection the value can fall from 1 back to 0, as it belongs to the current
        // transfer.
        if (std::exchange(progress, now) != now && request.progress) Guard([&] { request.progress(now); });
    }
    bool IsOverdue() const
    {
        return (request.timeout && elapsed > *request.timeout) || (request.idleTimeout && idle > *request.idleTimeout);
    }

private:
    const HttpRequest& request;
    double elapsed = 0, idle = 0;
    size_t received = 0;
    float progress = 0;
};

}

Task<HttpResponse> Http::Send(HttpRequest request)
{
    ExchangeWatch watch(request);
    for (int redirections = 0; redirections <= mostRedirections; ++redirections)
    {
        Transfer transfer(request, Routed(request.url));
        if (WaitsForAnswers) transfer.WaitForServer();
        do {
            // Waiting comes first, so that even a transfer that failed when it was made is
            // answered in a later frame.
            co_await Frame.Next();
            if (request.cancel.IsCancelled()) co_return HttpResponse{.error = "Request aborted", .cancelled = true};
            transfer.Advance();
            if (WaitsForAnswers) transfer.WaitForServer();
            watch.Look(transfer);
        } while (!transfer.IsDone() && !watch.IsOverdue());
        // An answer that is complete in the frame in which the time runs out still counts.
        if (!transfer.IsDone()) co_return HttpResponse{.error = "Request timeout", .timedOut = true};

        HttpResponse response = transfer.TakeResponse();
        if (!IsRedirection(response)) co_return std::move(response);
        if (std::string refusal = Redirect(request, response); !refusal.empty()) co_return HttpResponse{.error = std::move(refusal)};
    }
    co_return HttpResponse{.error = "Too many redirections"};
}

void Http::Route(const std::string& origin, std::function<std::string()> to)
{
    // The key is the normalized origin, so it makes no difference whether the default port is
    // written out.
    if (to) routes[Transfer::OriginOf(origin)] = std::move(to);
    else routes.erase(Transfer::OriginOf(origin));
}

std::string Http::Routed(const std::string& url)
{
    const auto route = routes.find(Transfer::OriginOf(url));
    if (route == routes.end()) return url;
    // Only the part up to the end of the host is replaced: "/a?b" behind it stays. With nothing
    // behind the host, the cut is at the end of the text.
    return route->second() + url.substr(std::min(url.find_first_of("/?#", url.find("//") + 2), url.size()));
}

std::string HttpResponse::Failure() const
{
    if (status == 0) return error.empty() ? "No answer" : error;
    return status >= 400 ? fmt::format("HTTP {}", status) : "";
}

HttpRequest HttpRequest::Post(std::string url, std::string body, std::string type)
{
    return {.url = std::move(url), .method = "POST", .headers = {{"Content-Type", std::move(type)}}, .body = std::move(body)};
}

HttpRequest HttpRequest::Form(std::string url, const std::vector<std::pair<std::string, std::string>>& fields)
{
    std::string body;
    // Names and values are escaped, so that a "&" or "=" inside them does not split a field.
    for (const auto& [name, value] : fields) body += (body.empty() ? "" : "&") + EscapeUrl(name) + "=" + EscapeUrl(value);
    return Post(std::move(url), std::move(body), "application/x-www-form-urlencoded");
}

}
