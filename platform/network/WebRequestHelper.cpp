/*
 * Sends HTTP requests, either as tasks to await or as calls that return an id and answer through a
 * callback or receiver. Both build an HttpRequest and pass it through WaitForRequest, which keeps
 * a Cancellation in runningReqs while the transfer lasts; StopRequest and CancelAllRequest work on
 * that map. ReplyOf then turns the response into an error and a payload. Asset bundles take a
 * longer path, FetchBundle, which looks on the disk first and stores what it downloads. CheckPing
 * stands apart and uses datagrams.
 */
#include "platform/network/WebRequestHelper.h"

#include "engine/core/Clock.h"
#include "engine/core/Digest.h"
#include "engine/core/Encoding.h"
#include "engine/core/Log.h"
#include "engine/net/Datagrams.h"
#include "engine/resources/AssetBundle.h"
#include "engine/store/Folders.h"
#include "foundation/logging/Compressor.h"

namespace Q7NModule::Network
{

using namespace Engine;

namespace
{

using Helper = WebRequestHelper;

// 256 << 20 is 268,435,456 bytes. FetchBundle sets it as the limit for a bundle's answer; other
// requests keep the default of HttpRequest.
constexpr size_t largestBundle = 256 << 20;

// Raised before each use, so the first id given out is 2. Tasks and callbacks draw from the same
// counter, which keeps their entries in runningReqs apart.
int nextReqId = 1;
std::map<int, Cancellation> runningReqs;

/// Is among the running requests while it lives.
class RunningRequest
{
public:
    // Indexing the map creates the entry. The id used here is the parameter, since the member is
    // set after token.
    explicit RunningRequest(int id) : token(runningReqs[id].GetToken()), id(id) {}
    ~RunningRequest() { runningReqs.erase(id); }

    const Cancellation::Token token;

private:
    int id;
};

HttpRequest MakeRequest(std::string method, std::string url, float timeout, Helper::ProgressCallback progress = {})
{
    // The caller's seconds limit the silence, not the whole transfer, so a long download may go on
    // while data keeps coming.
    return {.url = std::move(url), .method = std::move(method), .timeout = {}, .idleTimeout = timeout, .progress = std::move(progress)};
}

HttpRequest MakePost(std::string url, std::string body, float timeout, HttpHeaders headers, Helper::ProgressCallback progress = {})
{
    HttpRequest request = MakeRequest("POST", std::move(url), timeout, std::move(progress));
    request.body = std::move(body);
    request.headers = std::move(headers);
    return request;
}

HttpHeaders TypeOnly(const char* type) { return {{Helper::CONTENT_TYPE, type}}; }

std::string AsText(const RawData& data) { return {data.begin(), data.end()}; }

Task<HttpResponse> WaitForRequest(HttpRequest request, int id)
{
    // Lives in the coroutine across the wait, so the id can be stopped until the transfer ends,
    // and the entry also goes when Send throws.
    const RunningRequest running(id);
    request.cancel = running.token;
    co_return co_await Http::Send(std::move(request)).OrThrow();
}

template <class T> WebReply<T> ReplyOf(HttpResponse response)
{
    // Comes before the status is looked at: a stop or a time-out counts as a network error and
    // leaves the payload empty. If both are set, the text is "timeout".
    if (response.cancelled || response.timedOut) return {{true, false, response.timedOut ? Helper::TIME_OUT : Helper::CANCELED}};
    // Status 0 stands for no answer. A 404 sets isHttpError and still hands over its body; a 200
    // sets neither flag.
    const WebRequestError error{response.status == 0, response.status >= 400, response.Failure()};
    // For HEAD the headers are the payload. Otherwise the body is copied byte by byte into a
    // string or a vector, whichever T is.
    if constexpr (std::same_as<T, ResponseHeaders>) return {error, std::move(response.headers)};
    else return {error, T(response.body.begin(), response.body.end())};
}

template <class T> Task<WebReply<T>> AwaitReply(HttpRequest request)
{
    // This id is not handed to the caller, so a task is stopped through CancelAllRequest.
    HttpResponse response = co_await WaitForRequest(std::move(request), ++nextReqId).OrThrow();
    // Awaiting callers get an exception for a stop, while a time-out still comes back as a reply.
    // Deliver has no such line, so callbacks hear of both through the error.
    if (response.cancelled) throw WebRequestException("Canceled");
    co_return ReplyOf<T>(std::move(response));
}

template <class T> Task<> Deliver(HttpRequest request, int id, Helper::Callback<T> callback)
{
    const WebReply<T> reply = ReplyOf<T>(co_await WaitForRequest(std::move(request), id).OrThrow());
    if (callback) callback(reply.error, reply.payload);
}

template <class T> int StartRequest(HttpRequest request, Helper::Callback<T> callback)
{
    // The id is chosen before the request starts, so that the caller can be given the same one
    // under which it is registered.
    const int id = ++nextReqId;
    Deliver<T>(std::move(request), id, std::move(callback)).Start();
    return id;
}

Helper::ProgressCallback ProgressTo(IProgressReceiver& receiver)
{
    return [to = Ref<IProgressReceiver>(&receiver)](float progress) { to->ProgressDownload(progress); };
}

Helper::GetCallback ResponseTo(IWebRequestReceiver& receiver)
{
    // Generic parameters are enough here, as the callbacks of Get and of the text Post are the
    // same type.
    return [to = Ref<IWebRequestReceiver>(&receiver)](const auto& error, const auto& res) { to->ReceiveWebResponse(error, res); };
}

std::filesystem::path BundleFile(const std::string& url, const std::string& hash)
{
    // The line break keeps address and hash apart: "ab" with "c" and "a" with "bc" would otherwise
    // give the same digest. A new hash means a new file name, so a stored bundle of another
    // version is not picked up. Hex makes the digest fit for a file name.
    const auto digest = Md5(url + '\n' + hash);
    return Folders::Data() / "downloads" / ToHex({reinterpret_cast<const char*>(digest.data()), digest.size()});
}

/// Opens the file, after writing it if there are bytes. What is no bundle does not stay on the disk.
WebReply<AssetBundle> OpenBundle(const std::filesystem::path& file, const std::string* bytes)
{
    std::error_code ignored;
    try
    {
        std::filesystem::create_directories(file.parent_path());
        // Without bytes this is a mere attempt to read what is stored.
        if (bytes) WriteFile(file, *bytes);
        return {{}, Engine::AssetBundle::Read(file)}; // all of it must be sound
    }
    catch (const std::runtime_error& failure)
    {
        // Takes the error code so that a failed removal does not throw out of the handler. File
        // system errors are runtime errors too, and so end up here as well.
        std::filesystem::remove(file, ignored);
        return {{false, false, failure.what()}};
    }
}

Task<WebReply<AssetBundle>> FetchBundle(HttpRequest request, std::string hash, int id)
{
    const std::filesystem::path file = BundleFile(request.url, hash);
    // An empty hash skips the disk, since nothing would tell whether the stored bundle is current.
    // If the stored one cannot be read, the payload is empty and the download below follows.
    if (const auto kept = hash.empty() ? WebReply<AssetBundle>() : OpenBundle(file, nullptr); kept.payload)
    {
        // A bundle from the disk is registered and waits a frame like a transfer. So its id can be
        // stopped, and the callback does not run before the caller has that id. The default reply
        // already says "canceled".
        const RunningRequest running(id);
        co_await Frame.Next();
        co_return running.token.IsCancelled() ? WebReply<AssetBundle>() : kept;
    }
    request.largestAnswer = largestBundle;
    const auto [error, bytes] = ReplyOf<std::string>(co_await WaitForRequest(std::move(request), id).OrThrow());
    // Bytes are written once the transfer has ended without an error text, so the body of an error
    // status does not land in the bundle's file. Without a hash the file is written too, and the
    // next download replaces it.
    co_return error.text.empty() ? OpenBundle(file, &bytes) : WebReply<AssetBundle>{error};
}

Task<> DeliverBundle(Task<WebReply<AssetBundle>> fetching, Helper::AssetBundleCallback callback)
{
    // The error goes to the callback along with the bundle, also after a stop.
    const auto [error, bundle] = co_await fetching.OrThrow();
    if (callback) callback(error, bundle);
}

}

Task<WebReply<ResponseHeaders>> WebRequestHelper::Head(std::string url, float timeout)
{
    return AwaitReply<ResponseHeaders>(MakeRequest("HEAD", std::move(url), timeout));
}

Task<WebReply<std::string>> WebRequestHelper::Get(std::string url, float timeout)
{
    return AwaitReply<std::string>(MakeRequest("GET", std::move(url), timeout));
}

Task<WebReply<std::string>> WebRequestHelper::Post(std::string url, std::string data, float timeout, Headers headers)
{
    return AwaitReply<std::string>(MakePost(std::move(url), std::move(data), timeout, headers.value_or(TypeOnly(TEXT_PLAIN))));
}

Task<WebReply<std::string>> WebRequestHelper::Post(std::string url, const RawData& rawData, float timeout, Headers headers)
{
    // The bytes are copied into a string before the task is returned, so rawData need not outlive
    // the call.
    return Post(std::move(url), AsText(rawData), timeout, std::move(headers));
}

Task<WebReply<std::string>> WebRequestHelper::PostForGzip(std::string url, std::string_view uriFormData, float timeout, Headers headers)
{
    using Q7NPlatform::GZipCompressor::Compressor;
    // Empty data is sent as an empty body rather than as a compressed nothing. The compression
    // happens during the call, so the view may end after it.
    return Post(std::move(url), uriFormData.empty() ? "" : Compressor::CompressFromString(uriFormData), timeout, std::move(headers));
}

Task<WebReply<RawData>> WebRequestHelper::Post(std::string url, const RawData& data, float timeout)
{
    return AwaitReply<RawData>(MakePost(std::move(url), AsText(data), timeout, TypeOnly(APP_OCTET_STREAM)));
}

Task<int> WebRequestHelper::CheckPing(std::string hostName, float timeout)
{
    std::string address;
    try
    {
        // The time-out applies to the echo below; the lookup is not given it.
        address = co_await Datagrams::LookUp(hostName).OrThrow();
    }
    catch (const std::runtime_error& failure)
    {
        Log::Info(fmt::format("CheckPing: the host lookup failed: {}", failure.what()));
        // The same -1 as for an echo that does not come, so callers such as PingCheckRoutine need
        // a single test. An echo of 0 milliseconds still counts as an answer.
        co_return -1;
    }
    co_return (co_await Datagrams::Ping(address, timeout).OrThrow()).value_or(-1);
}

int WebRequestHelper::Head(std::string url, float timeout, HeadCallback callback)
{
    return StartRequest(MakeRequest("HEAD", std::move(url), timeout), std::move(callback));
}

int WebRequestHelper::Get(std::string url, float timeout, GetCallback callback, ProgressCallback progressCallback)
{
    return StartRequest(MakeRequest("GET", std::move(url), timeout, std::move(progressCallback)), std::move(callback));
}

int WebRequestHelper::Get(std::string url, float timeout, IWebRequestReceiver& receiver)
{
    // The receiver serves both as the target of the response and as that of the progress.
    return Get(std::move(url), timeout, ResponseTo(receiver), ProgressTo(receiver));
}

int WebRequestHelper::Post(std::string url, std::string data, float timeout, PostStringCallback callback, ProgressCallback progressCallback)
{
    return StartRequest(MakePost(std::move(url), std::move(data), timeout, TypeOnly(TEXT_PLAIN), std::move(progressCallback)),
                        std::move(callback));
}

int WebRequestHelper::Post(std::string url, std::string data, float timeout, IWebRequestReceiver& receiver)
{
    return Post(std::move(url), std::move(data), timeout, ResponseTo(receiver), ProgressTo(receiver));
}

int WebRequestHelper::Post(std::string url, const RawData& data, float timeout, PostBinaryCallback callback,
                           ProgressCallback progressCallback)
{
    return StartRequest(MakePost(std::move(url), AsText(data), timeout, TypeOnly(APP_OCTET_STREAM), std::move(progressCallback)),
                        std::move(callback));
}

int WebRequestHelper::DownloadAssetBundle(std::string url, float timeout, AssetBundleCallback callback, ProgressCallback progressCallback)
{
    // The empty hash makes each call download anew.
    return DownloadAssetBundle(std::move(url), "", timeout, std::move(callback), std::move(progressCallback));
}

int WebRequestHelper::DownloadAssetBundle(std::string url, std::string hash, float timeout, AssetBundleCallback callback,
                                          ProgressCallback progressCallback)
{
    // Taken here and handed down, because FetchBundle registers it on either path, disk or
    // network.
    const int id = ++nextReqId;
    HttpRequest request = MakeRequest("GET", std::move(url), timeout, std::move(progressCallback));
    DeliverBundle(FetchBundle(std::move(request), std::move(hash), id), std::move(callback)).Start();
    return id;
}

int WebRequestHelper::DownloadAssetBundle(std::string url, float timeout, IAssetBundleDownloadReceiver& receiver)
{
    return DownloadAssetBundle(std::move(url), "", timeout, receiver);
}

int WebRequestHelper::DownloadAssetBundle(std::string url, std::string hash, float timeout, IAssetBundleDownloadReceiver& receiver)
{
    const auto deliver = [to = Ref<IAssetBundleDownloadReceiver>(&receiver)](const WebRequestError& error, const AssetBundle& bundle)
    { to->ReceiveDownload(error, bundle); };
    return DownloadAssetBundle(std::move(url), std::move(hash), timeout, deliver, ProgressTo(receiver));
}

void WebRequestHelper::StopRequest(int reqId)
{
    // Leaves the entry in the map, for RunningRequest to erase when the request ends. An id that
    // has ended or never existed is ignored.
    if (const auto found = runningReqs.find(reqId); found != runningReqs.end()) found->second.Cancel();
}

void WebRequestHelper::CancelAllRequest()
{
    // The loop counts on requests ending in a later frame: one that ended inside Cancel would
    // erase its entry from the map being walked.
    for (auto& [id, cancellation] : runningReqs) cancellation.Cancel();
}

}
