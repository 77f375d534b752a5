#pragma once

#include "engine/net/Http.h"
#include "engine/resources/Resources.h"

namespace Q7NModule::Network
{

/// How a transfer ended. It succeeded when neither flag is set.
struct WebRequestError
{
    bool isNetworkError = false; // no answer came; also a time-out or a stop
    bool isHttpError = false; // the answer has an error status
    std::string text;
};

/// `const auto [error, text] = co_await WebRequestHelper::Get(…)`. The payload of an error status is the body that came with it.
template <class T> struct WebReply
{
    WebRequestError error{true, false, "canceled"};
    T payload{};
};

/// What a stopped request's task fails with.
struct WebRequestException : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

using ResponseHeaders = std::map<std::string, std::string>; // names in lower case
using RawData = std::vector<uint8_t>;
using AssetBundle = Engine::Ref<Engine::PackSource>;

class IProgressReceiver : public virtual Engine::Object
{
public:
    virtual void ProgressDownload(float progress) = 0;
};

class IWebRequestReceiver : public virtual IProgressReceiver
{
public:
    virtual void ReceiveWebResponse(const WebRequestError& error, const std::string& res) = 0;
};

class IAssetBundleDownloadReceiver : public virtual IProgressReceiver
{
public:
    virtual void ReceiveDownload(const WebRequestError& error, const AssetBundle& bundle) = 0;
};

/// HTTP for the platform's services. A time-out is the seconds for which nothing of the answer may arrive.
class WebRequestHelper
{
public:
    static constexpr const char *CONTENT_TYPE = "Content-Type", *TEXT_PLAIN = "text/plain", *APP_OCTET_STREAM = "application/octet-stream";
    static constexpr const char *CANCELED = "canceled", *TIME_OUT = "timeout";

    /// Without any, the content type is plain text; given ones are sent as they are.
    using Headers = std::optional<Engine::HttpHeaders>;

    static Engine::Task<WebReply<ResponseHeaders>> Head(std::string url, float timeout);
    static Engine::Task<WebReply<std::string>> Get(std::string url, float timeout);
    static Engine::Task<WebReply<std::string>> Post(std::string url, std::string data, float timeout, Headers headers);
    static Engine::Task<WebReply<std::string>> Post(std::string url, const RawData& rawData, float timeout, Headers headers);
    static Engine::Task<WebReply<std::string>> PostForGzip(std::string url, std::string_view uriFormData, float timeout, Headers headers);
    static Engine::Task<WebReply<RawData>> Post(std::string url, const RawData& data, float timeout);

    /// The milliseconds that an echo takes, or -1.
    static Engine::Task<int> CheckPing(std::string hostName, float timeout);

    template <class T> using Callback = std::function<void(const WebRequestError&, const T&)>;
    using HeadCallback = Callback<ResponseHeaders>;
    using GetCallback = Callback<std::string>;
    using PostStringCallback = Callback<std::string>;
    using PostBinaryCallback = Callback<RawData>;
    using AssetBundleCallback = Callback<AssetBundle>;
    using ProgressCallback = std::function<void(float)>;

    // These return at once, with the id that StopRequest takes.
    static int Head(std::string url, float timeout, HeadCallback callback);
    static int Get(std::string url, float timeout, GetCallback callback, ProgressCallback progressCallback);
    static int Get(std::string url, float timeout, IWebRequestReceiver& receiver);
    static int Post(std::string url, std::string data, float timeout, PostStringCallback callback, ProgressCallback progressCallback);
    static int Post(std::string url, std::string data, float timeout, IWebRequestReceiver& receiver);
    static int Post(std::string url, const RawData& data, float timeout, PostBinaryCallback callback, ProgressCallback progressCallback);

    // A bundle with a version's hash is downloaded once, and taken from the disk from then on. One that is damaged is absent, and
    // the error has a text but no flag.
    static int DownloadAssetBundle(std::string url, float timeout, AssetBundleCallback callback, ProgressCallback progressCallback);
    static int DownloadAssetBundle(std::string url, std::string hash, float timeout, AssetBundleCallback callback,
                                   ProgressCallback progressCallback);
    static int DownloadAssetBundle(std::string url, float timeout, IAssetBundleDownloadReceiver& receiver);
    static int DownloadAssetBundle(std::string url, std::string hash, float timeout, IAssetBundleDownloadReceiver& receiver);

    /// From the next frame on. A callback then hears "canceled"; a task fails with WebRequestException.
    static void StopRequest(int reqId);
    static void CancelAllRequest();
};

}
