// Alone in its folder, and so in its batch: the library takes long to compile.
#include "sandbox/backend/server/HttpServer.h"

#include "engine/core/Words.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>

#include <list>

namespace Sandbox
{

namespace asio = boost::asio;
namespace http = boost::beast::http;
using Tcp = asio::ip::tcp;

namespace
{

constexpr uint64_t largestRequest = 64 << 20;

asio::io_context& Context()
{
    [[clang::no_destroy]] static asio::io_context context; // lines may outlive their server
    return context;
}

class SocketLine final : public HttpLine
{
public:
    Tcp::socket socket{Context()};

    ~SocketLine() override
    {
        boost::system::error_code ignored;
        socket.shutdown(Tcp::socket::shutdown_both, ignored);
    }

    std::optional<Request> Read()
    {
        boost::beast::flat_buffer buffer;
        http::request_parser<http::string_body> parser;
        parser.body_limit(largestRequest);
        parser.header_limit(1 << 20);
        boost::system::error_code error;
        http::read(socket, buffer, parser, error);
        if (error) return std::nullopt;

        auto message = parser.release();
        const std::string target(message.target());
        const size_t mark = target.find('?');
        Request request{.method = std::string(message.method_string()),
                        .path = target.substr(0, mark),
                        .query = mark == target.npos ? "" : target.substr(mark + 1),
                        .body = std::move(message.body())};
        for (const auto& field : message) request.headers[Engine::InSmallLetters(field.name_string())] = std::string(field.value());
        wantsBody = request.method != "HEAD";
        return request;
    }

    void Send(const Reply& reply) override { Write(Head(reply, reply.body.size()) + (wantsBody ? reply.body : "")); }
    void SendHalf(const Reply& reply) override { Write(Head(reply, reply.body.size() + 1) + reply.body.substr(0, reply.body.size() / 2)); }
    void PutOff() override { Write("HTTP/1.1 102 Processing\r\n\r\n"); }

    void SendWithoutEnd() override
    {
        const std::string block(1 << 16, ' ');
        for (bool isOpen = Write(Head({}, size_t(1) << 40)); isOpen;) isOpen = Write(block);
    }

private:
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

    bool wantsBody = true;
};

}

class HttpServer::Listener
{
public:
    explicit Listener(Receiver receiver) : receiver(std::move(receiver)) {}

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
            auto line = std::make_unique<SocketLine>();
            boost::system::error_code error;
            acceptor.accept(line->socket, error);
            std::erase_if(visits, [](const Visit& visit) { return visit.isOver.load(); });
            if (error)
            {
                if (!isEnding) std::this_thread::sleep_for(std::chrono::milliseconds(50)); // out of handles, most likely
                continue;
            }
            line->socket.set_option(Tcp::no_delay(true), error);
            Visit& visit = visits.emplace_back();
            visit.handle = ::fcntl(line->socket.native_handle(), F_DUPFD_CLOEXEC, 0);
            visit.thread = std::thread([this, &visit, line = std::move(line)]() mutable
            {
                if (std::optional<Request> request = line->Read()) receiver(std::move(*request), std::move(line));
                line.reset();
                visit.isOver = true;
            });
        }
    }

    Receiver receiver;
    Tcp::acceptor acceptor{Context(), {asio::ip::address_v4::loopback(), 0}};
    std::list<Visit> visits;
    std::atomic<bool> isEnding = false;
    std::thread accepting{[this] { Accept(); }};
};

HttpServer::HttpServer(Receiver receiver) : listener(std::make_unique<Listener>(std::move(receiver))) {}

HttpServer::~HttpServer() = default;

int HttpServer::Port() const { return listener->Port(); }

}
