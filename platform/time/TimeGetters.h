#pragma once

#include "engine/core/Cancellation.h"
#include "engine/core/DateTime.h"

namespace Q7NModule::TimeUtility
{

struct FetchedTime
{
    bool success = false;
    Engine::DateTime time; // universal
    float jump = 0; // seconds
};

/// A source of the trusted time. A reply that cannot be read is a fetch that failed, and is tried again: else one would leave the game
/// without the time until the network is lost and found.
class BaseTimeGetter : public Engine::Object
{
public:
    /// A fetch over HTTP is cancelled by the next one, and by Dispose.
    virtual Engine::Task<FetchedTime> GetTime() = 0;
    void Dispose() { fetching.Renew(); }

protected:
    Engine::Task<FetchedTime> Fetch(std::string url, FetchedTime (*read)(std::string_view body));

private:
    Engine::Cancellation fetching;
};

/// Answers "20240131235959".
class VorteqTimeGetter final : public BaseTimeGetter
{
public:
    explicit VorteqTimeGetter(std::string url) : url(std::move(url)) {}
    Engine::Task<FetchedTime> GetTime() override { return Fetch(url, Read); }
    static FetchedTime Read(std::string_view body);

private:
    std::string url;
};

/// Answers {"now": …, "diff": …}, both in milliseconds.
class CustomTimeGetter final : public BaseTimeGetter
{
public:
    explicit CustomTimeGetter(std::string url) : url(std::move(url)) {}
    Engine::Task<FetchedTime> GetTime() override { return Fetch(url, Read); }
    static FetchedTime Read(std::string_view body);

private:
    std::string url;
};

/// SNTP, as in RFC 4330.
class GoogleNTPTimeGetter final : public BaseTimeGetter
{
public:
    explicit GoogleNTPTimeGetter(std::string host, int port = 123) : host(std::move(host)), port(port) {}
    Engine::Task<FetchedTime> GetTime() override;
    static FetchedTime Read(std::string_view packet);

private:
    std::string host;
    int port;
};

}
