// Alone in its folder, and so in its batch: the library takes long to compile.
#include "engine/net/web_socket/WebSocket.h"

#include "engine/net/Transfer.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/connect.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

namespace Engine
{

namespace asio = boost::asio;
namespace beast = boost::beast;
using Tcp = asio::ip::tcp;

namespace
{

// 4 * 1048576 = 4194304 bytes. A longer message makes the read fail, and that ends the line like a
// lost connection.
constexpr size_t largestMessage = 4 << 20;
constexpr std::chrono::seconds longestHold{60};

/// Carries all sockets, as long as the program lives: so hanging up does not wait for a name server.
asio::io_context& SocketCarrier()
{
    [[clang::no_destroy]] static asio::io_context context;
    // A context that has run out of work counts as stopped, and poll or run_one_for would then
    // return at once without doing anything. Restarting at each access lets a later socket work
    // again.
    context.restart();
    return context;
}

asio::ssl::context& TrustedIssuers()
{
    [[clang::no_destroy]] static asio::ssl::context context = []
    {
        asio::ssl::context made(asio::ssl::context::tls_client);
        made.set_default_verify_paths();
        // This checks the chain of the certificate only; that it was issued for this very host is
        // checked in Connect.
        made.set_verify_mode(asio::ssl::verify_peer);
        return made;
    }();
    return context;
}

struct SocketAddress
{
    bool isSecure = false;
    std::string host, port, target;

    explicit SocketAddress(const std::string& url)
    {
        const std::string origin = Transfer::OriginOf(url); // "https://example.org:443"
        const size_t start = origin.find("//") + 2, colon = origin.rfind(':');
        if (origin.empty()) return;
        isSecure = origin.starts_with("https:");
        host = origin.substr(start, colon - start);
        port = origin.substr(colon + 1);
        target = url.substr(std::min(url.find_first_of("/?", url.find("//") + 2), url.size()));
        if (!target.starts_with('/')) target = "/" + target;
    }
};

}

// What WebSocket sees of a connection, whatever stream is below. The handlers that change these
// fields run only inside poll or run_one_for, so on the thread that asks, and need no lock.
class WebSocket::Line
{
public:
    bool isOpen = false, hasEnded = false;
    std::string failure;
    std::deque<std::string> unsent, received;

    virtual ~Line() = default;
    virtual void SendNext() = 0;
    virtual void HangUp() = 0;
};

template <class Stream> class WebSocket::LineOver final : public Line, public std::enable_shared_from_this<LineOver<Stream>>
{
public:
    template <class... More> explicit LineOver(More&... more) : socket(SocketCarrier(), more...) {}

    void Begin(SocketAddress address)
    {
        // Needs a shared_ptr that already owns the line, so it cannot move into the constructor.
        asio::co_spawn(SocketCarrier(), Run(this->shared_from_this(), std::move(address)), asio::detached);
    }

    void SendNext() override
    {
        // The buffer only points into the front message, which therefore stays queued until the
        // write is over. Adding at the back of a deque leaves it in place. One write runs at a
        // time, as Beast demands, and each starts the next.
        socket.async_write(asio::buffer(this->unsent.front()), [self = this->shared_from_this()](beast::error_code error, size_t)
        {
            self->unsent.pop_front();
            if (!error && !self->unsent.empty()) self->SendNext();
        });
    }
    void HangUp() override
    {
        beast::error_code ignored;
        beast::get_lowest_layer(socket).close(ignored);
    }

private:
    // Static, with the pointer and the address taken by value, so that the coroutine itself keeps
    // both alive even when the WebSocket is gone.
    static asio::awaitable<void> Run(std::shared_ptr<LineOver> self, SocketAddress address)
    {
        try
        {
            co_await self->Connect(address);
            self->isOpen = true;
            if (!self->unsent.empty()) self->SendNext();
            // Only an exception leaves this loop, so an orderly close by the server also ends in
            // the catch and fills in the failure.
            for (beast::flat_buffer buffer;; buffer.clear())
            {
                co_await self->socket.async_read(buffer, asio::use_awaitable);
                self->received.push_back(beast::buffers_to_string(buffer.data()));
            }
        }
        catch (const std::exception& failure)
        {
            self->failure = failure.what();
        }
        self->isOpen = false;
        self->hasEnded = true;
    }

    asio::awaitable<void> Connect(const SocketAddress& address)
    {
        Tcp::resolver resolver(SocketCarrier());
        const auto places = co_await resolver.async_resolve(address.host, address.port, asio::use_awaitable);
        Tcp::socket& wire = beast::get_lowest_layer(socket);
        co_await asio::async_connect(wire, places, asio::use_awaitable);
        wire.set_option(Tcp::no_delay(true));
        if constexpr (!std::same_as<Stream, Tcp::socket>)
        {
            // The name has to be set before the handshake, because the server chooses its
            // certificate by it.
            SSL_set_tlsext_host_name(socket.next_layer().native_handle(), address.host.c_str());
            socket.next_layer().set_verify_callback(asio::ssl::host_name_verification(address.host));
            co_await socket.next_layer().async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
        }
        socket.read_message_max(largestMessage);
        co_await socket.async_handshake(address.host + ":" + address.port, address.target, asio::use_awaitable);
    }

    beast::websocket::stream<Stream> socket;
};

WebSocket::WebSocket(const std::string& url)
{
    SocketAddress address(url);
    const auto begin = [&](const auto& made)
    {
        line = made;
        // Names under .invalid are reserved never to resolve, so the line ends here without a
        // lookup.
        if (address.host.empty() || address.host.ends_with(".invalid"))
        {
            made->failure = "Cannot resolve destination host";
            made->hasEnded = true;
        }
        else made->Begin(std::move(address));
    };
    if (address.isSecure) begin(std::make_shared<LineOver<asio::ssl::stream<Tcp::socket>>>(TrustedIssuers()));
    else begin(std::make_shared<LineOver<Tcp::socket>>());
    Advance();
}

WebSocket::~WebSocket()
{
    // Closing aborts what is pending, and the Advance after it lets those handlers run and drop
    // their hold on the line.
    line->HangUp();
    Advance();
}

void WebSocket::Advance() { SocketCarrier().poll(); }

// One handler run for any socket counts, since all share the carrier; look at the state again
// afterwards.
bool WebSocket::WaitForServer() { return !line->hasEnded && SocketCarrier().run_one_for(longestHold) > 0; }

bool WebSocket::IsOpen() const { return line->isOpen; }
bool WebSocket::HasEnded() const { return line->hasEnded; }
const std::string& WebSocket::Failure() const { return line->failure; }

void WebSocket::Send(std::string message)
{
    line->unsent.push_back(std::move(message));
    // A size of 1 means that no write is under way, because a message being written still counts.
    // Before the opening, messages just gather, and Run sends the first.
    if (line->isOpen && line->unsent.size() == 1) line->SendNext();
}

std::optional<std::string> WebSocket::Receive()
{
    if (line->received.empty()) return std::nullopt;
    std::string message = std::move(line->received.front());
    line->received.pop_front();
    return message;
}

}
