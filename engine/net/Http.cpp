#include "engine/net/Http.h"

#include "engine/core/Threads.h"

#include <curl/curl.h>

#include <mutex>
#include <thread>

namespace Engine
{

namespace
{

constexpr size_t largestAnswer = 256u << 20;

/// One exchange on its way.
class Transfer
{
public:
    Transfer(HttpRequest sent, std::function<void(HttpResponse)> finished) : request(std::move(sent)), finished(std::move(finished)) {}
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;
    ~Transfer()
    {
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
        curl_mime_free(mime);
    }

    CURL* Begin()
    {
        easy = curl_easy_init();
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 10L);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_ACCEPT_ENCODING, "");
        set(CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
        set(CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* self) -> size_t
        {
            std::string& body = static_cast<Transfer*>(self)->response.body;
            if (body.size() + size > largestAnswer) return 0;
            body.append(data, size);
            return size;
        });
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, void* self) -> size_t
        {
            static_cast<Transfer*>(self)->TakeHeader({data, size});
            return size;
        });
        set(CURLOPT_HEADERDATA, this);
        if (!request.parts.empty()) AddParts();
        else if (!request.body.empty() || request.method == "POST" || request.method == "PUT")
        {
            set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.c_str());
        }
        set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        if (request.method == "HEAD") set(CURLOPT_NOBODY, 1L);
        for (const auto& [name, value] : request.headers) headers = curl_slist_append(headers, fmt::format("{}: {}", name, value).c_str());
        headers = curl_slist_append(headers, "Expect:");
        set(CURLOPT_HTTPHEADER, headers);
        return easy;
    }

    void End(CURLcode code)
    {
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        if (code == CURLE_OK) response.status = int(status);
        else
        {
            response.error = curl_easy_strerror(code);
            response.timedOut = code == CURLE_OPERATION_TIMEDOUT;
        }
        finished(std::move(response));
    }

private:
    void TakeHeader(std::string_view line)
    {
        if (line.starts_with("HTTP/")) response.headers.clear(); // after a redirection they begin anew
        const size_t colon = line.find(':');
        if (colon == line.npos) return;
        std::string name(line.substr(0, colon));
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
        const size_t first = line.find_first_not_of(" \t", colon + 1), last = line.find_last_not_of(" \t\r\n");
        if (!name.empty()) response.headers[name] = first == line.npos || last < first ? "" : line.substr(first, last + 1 - first);
    }

    void AddParts()
    {
        mime = curl_mime_init(easy);
        for (const HttpRequest::Part& part : request.parts)
        {
            curl_mimepart* added = curl_mime_addpart(mime);
            curl_mime_name(added, part.name.c_str());
            curl_mime_data(added, part.content.data(), part.content.size());
            if (!part.fileName.empty()) curl_mime_filename(added, part.fileName.c_str());
            if (!part.type.empty()) curl_mime_type(added, part.type.c_str());
        }
        curl_easy_setopt(easy, CURLOPT_MIMEPOST, mime);
    }

    HttpRequest request;
    std::function<void(HttpResponse)> finished;
    HttpResponse response;
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    curl_mime* mime = nullptr;
};

/// One thread carries all exchanges.
class Carrier
{
public:
    Carrier()
    {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        thread = std::thread([this] { Run(); });
    }
    ~Carrier()
    {
        ending = true;
        curl_multi_wakeup(multi);
        thread.join();
        curl_multi_cleanup(multi);
    }

    void Add(std::unique_ptr<Transfer> transfer)
    {
        {
            std::lock_guard lock(mutex);
            added.push_back(std::move(transfer));
        }
        curl_multi_wakeup(multi);
    }

private:
    void Run()
    {
        std::map<CURL*, std::unique_ptr<Transfer>> running;
        while (!ending)
        {
            std::vector<std::unique_ptr<Transfer>> fresh;
            {
                std::lock_guard lock(mutex);
                fresh.swap(added);
            }
            for (auto& transfer : fresh)
            {
                CURL* easy = transfer->Begin();
                running[easy] = std::move(transfer);
                curl_multi_add_handle(multi, easy);
            }
            int active = 0, left = 0;
            curl_multi_perform(multi, &active);
            while (const CURLMsg* message = curl_multi_info_read(multi, &left))
            {
                if (message->msg != CURLMSG_DONE) continue;
                CURL* easy = message->easy_handle;
                const CURLcode code = message->data.result;
                curl_multi_remove_handle(multi, easy);
                running.extract(easy).mapped()->End(code);
            }
            curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
        }
        for (auto& [easy, transfer] : running) curl_multi_remove_handle(multi, easy);
    }

    CURLM* multi;
    std::mutex mutex;
    std::vector<std::unique_ptr<Transfer>> added;
    std::atomic<bool> ending = false;
    std::thread thread;
};

struct Exchange : Object
{
    Completion<HttpResponse> answer{*this};
};

/// The exchanges whose answer is still awaited. When the program ends, nobody waits any more.
std::map<int, Ref<Exchange>>& OpenExchanges()
{
    static std::map<int, Ref<Exchange>> open;
    return open;
}

}

Task<HttpResponse> Http::Send(HttpRequest request)
{
    static int lastNumber = 0;
    const int number = ++lastNumber;
    auto exchange = New<Exchange>();
    OpenExchanges()[number] = exchange;
    const Task<HttpResponse> answer = exchange->answer.Wait();

    static Carrier carrier;
    carrier.Add(std::make_unique<Transfer>(std::move(request), [number](HttpResponse response)
    {
        Threads::Post([number, response = std::move(response)]
        {
            if (auto found = OpenExchanges().extract(number)) found.mapped()->answer.Set(response);
        });
    }));
    return answer;
}

HttpRequest HttpRequest::Post(std::string url, std::string body, std::string type)
{
    return {.url = std::move(url), .method = "POST", .headers = {{"Content-Type", std::move(type)}}, .body = std::move(body)};
}

HttpRequest HttpRequest::Form(std::string url, const std::vector<std::pair<std::string, std::string>>& fields)
{
    std::string body;
    for (const auto& [name, value] : fields) body += (body.empty() ? "" : "&") + Http::Escape(name) + "=" + Http::Escape(value);
    return Post(std::move(url), std::move(body), "application/x-www-form-urlencoded");
}

std::string Http::Escape(std::string_view text)
{
    std::string escaped;
    for (const unsigned char c : text)
    {
        if (std::isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~') escaped += char(c);
        else escaped += fmt::format("%{:02X}", c);
    }
    return escaped;
}

}
