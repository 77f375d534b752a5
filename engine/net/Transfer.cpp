/*
 * Runs one HTTP exchange with libcurl without blocking. All transfers share one multi handle, so
 * an Advance of one moves them all, and each result goes to its owner through the pointer stored
 * in the easy handle. Callbacks fill the headers and the body while libcurl works; the status is
 * set only at a successful end. Since libcurl keeps the object's address, a Transfer must stay
 * where it was made, and as the shared handle has no lock, transfers must not be used from several
 * threads at once.
 */
#include "engine/net/Transfer.h"

#include "engine/core/Calendar.h"
#include "engine/core/Words.h"

#include <curl/curl.h>

namespace Engine
{

namespace
{

/// Carries all transfers and keeps their connections, as long as the program lives.
CURLM* Carrier()
{
    // The global setup has to come before the first handle; both happen once, at the first call.
    static CURLM* const multi = (curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init());
    return multi;
}

// Once a text cannot be parsed the object stays invalid, and Get then gives an empty text for any
// part.
class ParsedUrl
{
public:
    explicit ParsedUrl(const std::string& url) { Follow(url); }
    // On a handle that already holds an address, libcurl resolves a relative one against it: "c"
    // after "/a/b" gives "/a/c". So one call serves both the first address and a redirection.
    void Follow(const std::string& url) { isValid = isValid && curl_url_set(handle.get(), CURLUPART_URL, url.c_str(), 0) == CURLUE_OK; }

    std::string Get(CURLUPart part, unsigned flags = 0) const
    {
        char* text = nullptr;
        if (!isValid || curl_url_get(handle.get(), part, &text, flags) != CURLUE_OK) return "";
        std::string result = text;
        curl_free(text);
        return result;
    }
    std::string Host() const { return InSmallLetters(Get(CURLUPART_HOST)); }

private:
    std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> handle{curl_url(), curl_url_cleanup};
    bool isValid = true;
};

// The length 3 brings in the zero character, which would cut the text short where it is passed on
// as a C string.
bool BreaksLine(std::string_view text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos; }

}

Transfer::Transfer(const HttpRequest& request, const std::string& url) : largestAnswer(request.largestAnswer)
{
    const std::string host = ParsedUrl(url).Host();
    const auto isBroken = [](const auto& header) { return BreaksLine(header.first) || BreaksLine(header.second); };
    // An address that cannot be parsed has an empty host too. These checks come before a handle is
    // made, and a failure here is reported like any other, as a finished response.
    if (host.empty() || BreaksLine(url)) Fail("Malformed URL");
    else if (host.ends_with(".invalid")) Fail("Cannot resolve destination host"); // no name server needs to be asked
    else if (BreaksLine(request.method) || std::ranges::any_of(request.headers, isBroken)) Fail("A header holds a line break");
    if (isDone) return;

    CURLM* const carrier = Carrier();
    easy = curl_easy_init();
    Prepare(request, url);
    // An empty text switches off the proxy, also one that the environment names.
    if (request.isDirect || host == "127.0.0.1" || host == "localhost") curl_easy_setopt(easy, CURLOPT_PROXY, "");
    if (curl_multi_add_handle(carrier, easy) != CURLM_OK) Fail("The request cannot be sent");
    // Starts the connection at once instead of a frame later.
    Advance();
}

Transfer::~Transfer()
{
    // The order matters: the handle leaves the shared one before it is freed, and the header list
    // and the parts go last, because the handle refers to them until then.
    if (easy) curl_multi_remove_handle(Carrier(), easy);
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
    curl_mime_free(mime);
}

void Transfer::Prepare(const HttpRequest& request, const std::string& url)
{
    // The library's function takes variable arguments, so each value must have the exact type of
    // its option, such as 1L for a long.
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L); // hanging up does not wait for a name server
    set(CURLOPT_TCP_KEEPALIVE, 1L); // a dead line ends also a request that may take as long as it likes
    set(CURLOPT_ACCEPT_ENCODING, "");
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* self) -> size_t
    { return static_cast<Transfer*>(self)->TakeBody({data, size}) ? size : 0; });
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, void* self) -> size_t
    {
        static_cast<Transfer*>(self)->TakeHeader({data, size});
        return size;
    });
    // Parts win over a body. An empty POST or PUT still gets a body of length 0. The size is set
    // before the copy, which relies on it to keep zero bytes. These options make libcurl choose
    // POST, so the method's name is set after them.
    if (!request.parts.empty()) AddParts(request);
    else if (!request.body.empty() || request.method == "POST" || request.method == "PUT")
    {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        set(CURLOPT_COPYPOSTFIELDS, request.body.c_str());
    }
    set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    // Otherwise libcurl would wait for the body that a length in the headers announces, and a HEAD
    // never brings one.
    if (request.method == "HEAD") set(CURLOPT_NOBODY, 1L);
    AddHeaders(request);
}

void Transfer::AddHeaders(const HttpRequest& request)
{
    // To the library, "name;" is a header with an empty value, and "name:" takes one of its own away.
    const auto add = [this](const std::string& line) { headers = curl_slist_append(headers, line.c_str()); };
    // With parts, libcurl writes the type itself, including the boundary between them, so it must
    // not be taken away below.
    bool hasType = !request.parts.empty();
    for (const auto& [name, value] : request.headers)
    {
        add(value.empty() ? name + ";" : name + ": " + value);
        if (InSmallLetters(name) == "content-type") hasType = true;
    }
    // Keeps libcurl from declaring a plain body to be form data.
    if (!hasType) add("Content-Type:");
    // Keeps libcurl from asking the server's leave before a larger body, which can cost a wait.
    add("Expect:");
    // The list is not copied, so it has to live as long as the handle.
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
}

void Transfer::AddParts(const HttpRequest& request)
{
    mime = curl_mime_init(easy);
    for (const HttpRequest::Part& part : request.parts)
    {
        curl_mimepart* added = curl_mime_addpart(mime);
        curl_mime_name(added, part.name.c_str());
        // The content is copied, and with its length given it may hold zero bytes.
        curl_mime_data(added, part.content.data(), part.content.size());
        if (!part.fileName.empty()) curl_mime_filename(added, part.fileName.c_str());
        if (!part.type.empty()) curl_mime_type(added, part.type.c_str());
    }
    curl_easy_setopt(easy, CURLOPT_MIMEPOST, mime);
}

void Transfer::Advance()
{
    if (isDone) return;
    int active = 0, left = 0;
    curl_multi_perform(Carrier(), &active);
    while (const CURLMsg* message = curl_multi_info_read(Carrier(), &left))
    {
        if (message->msg != CURLMSG_DONE) continue;
        // This may be another transfer than the one whose Advance is running.
        Transfer* ended = nullptr;
        long status = 0;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
        curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
        // It has failed on its own, as with an answer that is too large, and the library's message
        // must not replace that reason.
        if (ended->isDone) continue;
        ended->isDone = true;
        // Fail drops the headers and the part of the body that came; a success keeps them and only
        // adds the status.
        if (message->data.result != CURLE_OK) ended->Fail(curl_easy_strerror(message->data.result));
        else if (status < 200) ended->Fail("The server hung up");
        else ended->response.status = int(status);
    }
}

void Transfer::WaitForServer()
{
    const double end = Monotonic::MachineSeconds() + 60; // so that a server that breaks the rule fails a test, and does not hang it
    while (!isDone && !isPutOff && Monotonic::MachineSeconds() < end)
    {
        // Returns early when something arrives, and otherwise after 100 milliseconds, so that the
        // conditions are checked again.
        curl_multi_poll(Carrier(), nullptr, 0, 100, nullptr);
        Advance();
    }
}

float Transfer::Progress() const
{
    if (isDone) return response.status != 0 ? 1 : 0;
    curl_off_t have = 0, all = 0;
    curl_easy_getinfo(easy, CURLINFO_SIZE_DOWNLOAD_T, &have);
    curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &all);
    // The length is not positive when the server does not tell it, and the progress then stays 0.
    // With 512 of 2048 bytes it is 0.25.
    return all > 0 ? float(double(have) / double(all)) : 0;
}

void Transfer::TakeHeader(std::string_view line)
{
    if (line.starts_with("HTTP/"))
    {
        // One exchange can bring several blocks of headers, for instance an interim 102 before the
        // real answer. Only the last block counts, and its status line also takes back isPutOff.
        response.headers.clear();
        isPutOff = line.find(" 102") != line.npos;
        return;
    }
    const size_t colon = line.find(':');
    // The empty line at the end of a block has no colon. The limit keeps at most 201 different
    // names.
    if (colon == line.npos || colon == 0 || response.headers.size() > 200) return;
    // When a name comes twice, the later value replaces the earlier.
    response.headers[InSmallLetters(line.substr(0, colon))] = Trim(line.substr(colon + 1));
}

bool Transfer::TakeBody(std::string_view bytes)
{
    // The bytes arrive here unpacked, so the limit holds for the unpacked size; an answer of
    // exactly that size still passes.
    if (response.body.size() + bytes.size() > largestAnswer) Fail("The answer is too large");
    else response.body += bytes;
    // After a failure the callback reports 0 bytes taken, which makes libcurl break off the
    // transfer.
    return !isDone;
}

void Transfer::Fail(std::string why)
{
    response = {.error = std::move(why)};
    isDone = true;
}

std::string Transfer::OriginOf(const std::string& url)
{
    const ParsedUrl parsed(url);
    if (parsed.Host().empty()) return "";
    // The port is always written out: an https address without one gets 443 and so equals one that
    // names it.
    return fmt::format("{}://{}:{}", parsed.Get(CURLUPART_SCHEME), parsed.Host(), parsed.Get(CURLUPART_PORT, CURLU_DEFAULT_PORT));
}

std::string Transfer::Resolve(const std::string& url, const std::string& location)
{
    ParsedUrl parsed(url);
    parsed.Follow(location);
    return parsed.Get(CURLUPART_URL);
}

}
