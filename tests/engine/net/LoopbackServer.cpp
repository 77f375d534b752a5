/*
 * A small HTTP server for tests, which reads one request per connection and answers with what a
 * callback returns. A single thread accepts and serves connections in turn, so the callback never
 * runs twice at once. Sockets stay open until the server ends, which lets a test hold a request
 * unanswered and later send raw bytes on it through Say.
 */
#include "tests/engine/net/LoopbackServer.h"

#include "engine/core/Words.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

LoopbackServer::LoopbackServer(std::function<Answer(const Request&)> answer) : answer(std::move(answer))
{
    listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), length) != 0 || listen(listener, 16) != 0)
        throw std::runtime_error("no loopback server");
    // The address was bound with port 0, so the system chose a free one, and only now can it be
    // read.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
    port = ntohs(address.sin_port);
    thread = std::thread([this]
    {
        std::vector<int> held;
        for (int connection; (connection = accept(listener, nullptr, nullptr)) >= 0; held.push_back(connection)) Serve(connection);
        for (const int connection : held) close(connection);
    });
}

LoopbackServer::~LoopbackServer()
{
    // Makes the waiting accept fail, which ends the thread's loop. The listener is closed only
    // after the join, so the thread never uses a number that may already belong to something else.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
}

std::string LoopbackServer::Url(const std::string& path) const { return fmt::format("http://127.0.0.1:{}{}", port, path); }

// MSG_NOSIGNAL turns a connection closed by the client into a failed send instead of a signal that
// would end the process.
void LoopbackServer::Say(std::string_view bytes) const { send(lastHeld, bytes.data(), bytes.size(), MSG_NOSIGNAL); }

void LoopbackServer::Serve(int connection)
{
    std::string text;
    char block[4096];
    // While bodyAt is 0 the end of the headers hasn't been found; a found one gives at least 4.
    size_t bodyAt = 0, length = 0;
    Request request;
    while (bodyAt == 0 || text.size() < bodyAt + length)
    {
        const ssize_t count = recv(connection, block, sizeof block, 0);
        if (count <= 0) return;
        text.append(block, size_t(count));
        const size_t end = text.find("\r\n\r\n");
        if (bodyAt != 0 || end == text.npos) continue;
        bodyAt = end + 4;
        const size_t space = text.find(' ');
        request.method = text.substr(0, space);
        // In "GET /a HTTP/1.1" the spaces are at 3 and 6, so the path is the 6 - 3 - 1 = 2
        // characters from 4 on.
        request.path = text.substr(space + 1, text.find(' ', space + 1) - space - 1);
        for (size_t at = text.find("\r\n") + 2; at < end;)
        {
            const size_t next = text.find("\r\n", at), colon = text.find(':', at);
            // Skips the colon and one space. With nothing after the colon, the length would wrap
            // below zero and take in the rest of the text, hence the case of its own.
            request.headers[Engine::InSmallLetters(text.substr(at, colon - at))] =
                colon + 1 == next ? "" : text.substr(colon + 2, next - colon - 2);
            at = next + 2;
        }
        if (request.headers.contains("content-length")) length = std::stoul(request.headers["content-length"]);
    }
    request.body = text.substr(bodyAt);
    const Answer given = answer(request);
    if (given.never)
    {
        // Has to come before Say, which sends on this connection. A 102 is not a final answer, so
        // the client goes on waiting.
        lastHeld = connection;
        return Say("HTTP/1.1 102 Processing\r\n\r\n");
    }
    std::string reply = fmt::format("HTTP/1.1 {} X\r\nContent-Type: {}\r\nContent-Length: {}\r\nConnection: close\r\n", given.status,
                                    given.type, given.body.size());
    for (const auto& [name, value] : given.headers) reply += fmt::format("{}: {}\r\n", name, value);
    reply += "\r\n" + given.body;
    send(connection, reply.data(), reply.size(), MSG_NOSIGNAL);
    // Tells the client that the answer is complete, although the socket itself is closed only at
    // the end.
    shutdown(connection, SHUT_WR);
}
