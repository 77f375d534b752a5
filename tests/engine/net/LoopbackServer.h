#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <string>

#include <thread>

/// The other side of the game's requests, on this machine: answers each one with what the test says.
class LoopbackServer
{
public:
    struct Request
    {
        std::string method, path, body;
        std::map<std::string, std::string> headers; // names in lower case
    };
    struct Answer
    {
        int status = 200;
        std::string body;
        std::string type = "application/json";
        std::map<std::string, std::string> headers = {};
        bool never = false; // holds the connection and says nothing
    };

    explicit LoopbackServer(std::function<Answer(const Request&)> answer); // called on the server's thread
    ~LoopbackServer();

    std::string Url(const std::string& path = "/") const;

    /// Sends more on the connection that it has held last.
    void Say(std::string_view bytes) const;

private:
    void Serve(int connection);

    std::function<Answer(const Request&)> answer;
    int listener = -1;
    int port = 0;
    std::atomic<int> lastHeld = -1;
    std::thread thread;
};
