// Alone in its folder, and so in its batch: the library takes long to compile.
#include "sandbox/backend/server/HttpServer.h"

#include "engine/core/Words.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/websocket.hpp>

#include <list>

namespace Sandbox
{

namespace asio = boost::asio;
namespace http = boost::beast::http;
using Tcp = asio::ip::tcp;

namespace
{

// 64 MiB. Without a limit of our own, Beast would refuse request bodies above 1 MiB.
constexpr uint64_t largestRequest = 64 << 20;

// Shared by the acceptor and the request sockets. They make blocking calls, so no thread has to
// run it.
asio::io_context& Context()
{
    [[clang::no_destroy]] static asio::io_context context; // lines may outlive their server
    return context;
}

using Message = http::request<http::string_body>;

// Runs asynchronous operations on a context of its own, but only inside Send and Receive. The
// handlers therefore run on the calling thread, and the flags need no lock.
class UpgradedLine final : public SocketLine
{
public:
    UpgradedLine(Tcp::socket&& from, const Message& request)
    {
        Tcp::socket socket(context);
        // A socket stays bound to its context, so the bare handle is moved into one that lives on
        // ours. It is IPv4 because the listener is.
        socket.assign(Tcp::v4(), from.release());
        stream.emplace(std::move(socket));
        boost::system::error_code error;
        // Answers the handshake from the request that was already read. If that fails, isOpen
        // stays false, and Send and Receive return at once.
        stream->accept(request, error);
        isOpen = !error;
    }
    ~UpgradedLine() override
    {
        boost::system::error_code ignored;
        stream->next_layer().shutdown(Tcp::socket::shutdown_both, ignored);
    }

    bool IsOpen() const override { return isOpen; }

    void Send(const std::string& text) override
    {
        if (!isOpen) return;
        isWriting = true;
        stream->async_write(asio::buffer(text), [this](boost::system::error_code error, size_t)
        {
            isWriting = false;
            if (error) isOpen = false;
        });
        // Waits until the write is done, because the buffer only points into the caller's text. A
        // context that ran out of work stays stopped until restart. A pending read may finish here
        // too; its message then waits in arrived.
        for (context.restart(); isWriting;) context.run_one();
    }

    std::optional<std::string> Receive(std::chrono::milliseconds patience) override
    {
        // A stream allows one read at a time. When patience runs out the read stays pending, and
        // the next call waits for it instead of starting another. Since arrived is emptied before
        // each return, no message overwrites an earlier one.
        if (isOpen && !std::exchange(isReading, true))
            stream->async_read(buffer, [this](boost::system::error_code error, size_t)
            {
                isReading = false;
                if (error) isOpen = false;
                else arrived = boost::beast::buffers_to_string(buffer.data());
                // Otherwise the next message would be appended to this one.
                buffer.clear();
            });
        const auto end = std::chrono::steady_clock::now() + patience;
        for (context.restart(); isOpen && !arrived && context.run_one_until(end) > 0;)
        {}
        return std::exchange(arrived, std::nullopt);
    }

private:
    // Declared before the stream, so that it is destroyed after it.
    asio::io_context context;
    std::optional<boost::beast::websocket::stream<Tcp::socket>> stream;
    boost::beast::flat_buffer buffer;
    std::optional<std::string> arrived;
    bool isOpen = false, isReading = false, isWriting = false;
};

class RequestLine final : public HttpLine
{
public:
    Tcp::socket socket{Context()};

    ~RequestLine() override
    {
        boost::system::error_code ignored;
        socket.shutdown(Tcp::socket::shutdown_both, ignored);
    }

    std::optional<Request> Read(const std::string& folder)
    {
        boost::beast::flat_buffer buffer;
        http::request_parser<http::string_body> parser;
        parser.body_limit(largestRequest);
        parser.header_limit(1 << 20);
        boost::system::error_code error;
        // The header is read alone first, so a request outside the folder is dropped before its
        // body is taken in, and gets no reply.
        http::read_header(socket, buffer, parser, error);
        if (error || !parser.get().target().starts_with(folder)) return std::nullopt;
        http::read(socket, buffer, parser, error);
        if (error) return std::nullopt;

        message = parser.release();
        const std::string target(message.target().substr(folder.size()));
        // With the folder "/a", the target "/a/rank?id=3" gives the path "/rank" and the query
        // "id=3". Without a question mark, substr up to npos takes the whole rest as the path.
        const size_t mark = target.find('?');
        Request request{.method = std::string(message.method_string()),
                        .path = target.substr(0, mark),
                        .query = mark == target.npos ? "" : target.substr(mark + 1),
                        .body = message.body()};
        // Header names ignore case, so they are kept in small letters. Of a repeated header the
        // last value remains.
        for (const auto& field : message) request.headers[Engine::InSmallLetters(field.name_string())] = std::string(field.value());
        wantsBody = request.method != "HEAD";
        return request;
    }

    void Send(const Reply& reply) override { Write(Head(reply, reply.body.size()) + (wantsBody ? reply.body : "")); }
    // Announces one byte more than the body has and sends half of it: for 10 bytes it says 11 and
    // sends 5. Even an empty body thus looks cut off to the client.
    void SendHalf(const Reply& reply) override { Write(Head(reply, reply.body.size() + 1) + reply.body.substr(0, reply.body.size() / 2)); }
    void PutOff() override { Write("HTTP/1.1 102 Processing\r\n\r\n"); }

    bool IsOpen() const override
    {
        char byte;
        // Peeks without taking or waiting: 0 means that the client has closed its side, while a
        // waiting byte gives 1 and silence gives -1.
        return ::recv(const_cast<Tcp::socket&>(socket).native_handle(), &byte, 1, MSG_PEEK | MSG_DONTWAIT) != 0;
    }
    std::unique_ptr<SocketLine> Upgrade() override
    {
        if (!boost::beast::websocket::is_upgrade(message)) return nullptr;
        // The socket moves out, so from here on the connection belongs to the new line alone.
        return std::make_unique<UpgradedLine>(std::move(socket), message);
    }

    void SendWithoutEnd() override
    {
        const std::string block(1 << 16, ' ');
        // Announces 2^40 bytes and sends 64 KiB at a time until a write fails.
        for (bool isOpen = Write(Head({}, size_t(1) << 40)); isOpen;) isOpen = Write(block);
    }

private:
    // The length is passed separately because some callers announce more than they send.
    static std::string Head(const Reply& reply, size_t length)
    {
        std::string head = fmt::format("HTTP/1.1 {} {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nConnection: close\r\n", reply.status,
                                       std::string(http::obsolete_reason(http::status(reply.status))), reply.type, length);
        for (const auto& [name, value] : reply.headers) head += fmt::format("{}: {}\r\n", name, value);
        return head + "\r\n";
    }

    bool Write(const std::string& bytes)
    {
        boost::system::error_code error;
        asio::write(socket, asio::buffer(bytes), error);
        return !error;
    }

    Message message;
    bool wantsBody = true;
};

}

class HttpServer::Listener
{
public:
    Listener(Receiver receiver, std::string folder) : receiver(std::move(receiver)), folder(std::move(folder)) {}

    // The order matters: the flag keeps Accept from going round again, the shutdown wakes its
    // blocking call, and only after the join does nobody else touch visits. Cutting the
    // connections then wakes their threads, which are joined as the list is destroyed.
    ~Listener()
    {
        isEnding = true;
        ::shutdown(acceptor.native_handle(), SHUT_RDWR);
        accepting.join();
        for (const Visit& visit : visits) ::shutdown(visit.handle, SHUT_RDWR);
    }

    int Port() const { return acceptor.local_endpoint().port(); }

private:
    /// The thread that serves one connection, and a handle of our own by which it can be woken.
    struct Visit
    {
        // A duplicate, so it stays valid, and its number is not reused, after the line has closed
        // its own.
        int handle = -1;
        std::atomic<bool> isOver = false;
        std::thread thread;

        ~Visit()
        {
            if (thread.joinable()) thread.join();
            ::close(handle);
        }
    };

    void Accept()
    {
        while (!isEnding)
        {
            auto line = std::make_unique<RequestLine>();
            boost::system::error_code error;
            acceptor.accept(line->socket, error);
            // Erasing joins the thread, which has nothing left to do once isOver is set.
            std::erase_if(visits, [](const Visit& visit) { return visit.isOver.load(); });
            if (error)
            {
                if (!isEnding) std::this_thread::sleep_for(std::chrono::milliseconds(50)); // out of handles, most likely
                continue;
            }
            line->socket.set_option(Tcp::no_delay(true), error);
            // The thread keeps a reference to its visit, and a list leaves elements in place when
            // others come and go.
            Visit& visit = visits.emplace_back();
            visit.handle = ::fcntl(line->socket.native_handle(), F_DUPFD_CLOEXEC, 0);
            visit.thread = std::thread([this, &visit, line = std::move(line)]() mutable
            {
                if (std::optional<Request> request = line->Read(folder)) receiver(std::move(*request), std::move(line));
                // Empty already if the receiver took the line; otherwise this cuts a refused
                // connection.
                line.reset();
                visit.isOver = true;
            });
        }
    }

    Receiver receiver;
    const std::string folder;
    // Port 0 lets the system pick a free one, which Port reads back.
    Tcp::acceptor acceptor{Context(), {asio::ip::address_v4::loopback(), 0}};
    std::list<Visit> visits;
    std::atomic<bool> isEnding = false;
    // Must stay last: the thread starts at once and uses the members above.
    std::thread accepting{[this] { Accept(); }};
};

HttpServer::HttpServer(Receiver receiver, std::string folder) : listener(std::make_unique<Listener>(std::move(receiver), std::move(folder)))
{}

HttpServer::~HttpServer() = default;

int HttpServer::Port() const { return listener->Port(); }

}
