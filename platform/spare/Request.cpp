/*
 * Builds HTTP requests, sends them and hands back the body. Headers staged with SetHeader wait in
 * one static list, which ConfigureRequest empties into the request that is sent next, so they must
 * be staged before the call they are meant for. The callback methods start a task and return at
 * once, while the PostAsync methods give the task to the caller to await.
 */
#include "platform/spare/Request.h"

#include "engine/core/Log.h"
#include "engine/core/Words.h"
#include "foundation/logging/Q7NLogger.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;

bool Request::SetHeader(std::string name, std::string value)
{
    Assertion::Check(!name.empty(), "Request.SetHeader name instance is null or empty");
    Assertion::Check(!value.empty(), "Request.SetHeader value instance is null or empty");
    // A name that is staged already keeps its first value. Sending empties the list, so the same
    // name can be staged again for a later request.
    const bool isNew = std::ranges::none_of(tempHeaders, [&](const auto& header) { return header.first == name; });
    if (!Assertion::Check(isNew, fmt::format("Request.SetHeader {} is set already", name))) return false;
    tempHeaders.emplace_back(std::move(name), std::move(value));
    return true;
}

void Request::GET(std::string url, Callback callback)
{
    Q7NLogger::Log("Request.Get url : {}", url);
    WaitForRequest(HttpRequest::Get(std::move(url)), "Request::GET success!", std::move(callback)).Start();
}

void Request::PUT(std::string url, std::string data, Callback callback)
{
    Q7NLogger::Log("Request.Put url : {}", url);
    // The log gets the size of the data and not its content.
    Q7NLogger::Log("Request.Put data : {} bytes", data.size());
    StartPut(std::move(url), "PUT", std::move(data), std::move(callback));
}

void Request::PUT(std::string url, std::string method, std::string data, Callback callback)
{
    Q7NLogger::Log("Request.Put({}) url : {}", method, url);
    Q7NLogger::Log("Request.Put({}) data : {} bytes", method, data.size());
    StartPut(std::move(url), std::move(method), std::move(data), std::move(callback));
}

void Request::StartPut(std::string url, std::string method, std::string data, Callback callback)
{
    // Post sets up the body and its content type, then the method is overwritten. The name is
    // passed on as given, so the longer PUT can also send a PATCH, for example.
    HttpRequest request = HttpRequest::Post(std::move(url), std::move(data), "application/octet-stream");
    request.method = std::move(method);
    WaitForRequest(std::move(request), "Request::PUT success!", std::move(callback)).Start();
}

void Request::POST(std::string url, const Form& form, Callback callback)
{
    Q7NLogger::Log("Request.Post url : {}", url);
    Q7NLogger::Log("Request.Post form: {} fields", form.size());
    WaitForRequest(HttpRequest::Form(std::move(url), form), "Form upload complete!", std::move(callback)).Start();
}

Task<std::optional<std::string>> Request::PostAsync(std::string url, const Form& form)
{
    // The form is turned into a request before the coroutine is entered, so the caller's form need
    // not live as long as the task.
    return WaitForRequestPostAsync(HttpRequest::Form(std::move(url), form));
}

Task<std::optional<std::string>> Request::PostAsync(std::string url, std::string postData)
{
    return WaitForRequestPostAsync(HttpRequest::Post(std::move(url), std::move(postData)));
}

void Request::ConfigureRequest(HttpRequest& request)
{
    request.timeout = VQ_REQUEST_TIMEOUT;
    // The static list is emptied before the loop, so headers staged from here on belong to a later
    // request.
    for (auto& staged : std::exchange(tempHeaders, {}))
    {
        // A staged header takes the place of the request's own header of that name, so the two do
        // not go out together.
        std::erase_if(request.headers, [&](const auto& header) { return IsSameWord(header.first, staged.first); });
        request.headers.push_back(std::move(staged));
    }
}

// The parameters are taken by value because the coroutine goes on after its caller has returned;
// references could dangle by the time the answer comes.
Task<> Request::WaitForRequest(HttpRequest request, std::string successLine, Callback callback)
{
    ConfigureRequest(request);
    const HttpResponse response = co_await Http::Send(std::move(request));
    // Status 0 means that no answer came. A 404 does not stop here: its body goes to the callback.
    if (response.status == 0) co_return Q7NLogger::LogWarning(response.Failure());
    Q7NLogger::Log(successLine);
    if (callback) callback(response.body);
}

Task<std::optional<std::string>> Request::WaitForRequestPostAsync(HttpRequest request)
{
    Q7NLogger::Log("Request.PostAsync url : {}", request.url);
    ConfigureRequest(request);
    Log::Info("<color=red>send</color>");
    const HttpResponse response = co_await Http::Send(std::move(request));
    // An empty Failure() is the sign of success. Unlike WaitForRequest, this path gives no body
    // for an error status.
    if (!Assertion::Check(response.Failure().empty(), response.Failure())) co_return std::nullopt;
    Log::Info("<color=red>sended</color>");
    co_return response.body;
}

}
