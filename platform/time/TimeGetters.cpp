/*
 * Fetches the time from one of three kinds of source and brings each reply into the same
 * FetchedTime. The two HTTP getters share Fetch and differ in the Read function they hand to it,
 * while the NTP getter exchanges a datagram of its own. Readable times pass through Accepted,
 * which turns down those too near the ends of the calendar. An unreadable reply comes back as a
 * result without success, which ServerTime tries again.
 */
#include "platform/time/TimeGetters.h"

#include "engine/core/Describe.h"
#include "engine/net/Datagrams.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/network/WebRequestHelper.h"
#include "platform/time/TimeExtensions.h"

namespace Q7NModule::TimeUtility
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger;

namespace
{

constexpr float httpTimeout = 5, ntpTimeout = 0.5f;
constexpr size_t ntpPacketSize = 48, ntpTransmitTimeAt = 40;

/// The clock has to run on from the time, and to jump, without leaving the calendar.
FetchedTime Accepted(DateTime time, double jump = 0)
{
    // A jump may reach 100 years either way, and the years 200 to 9800 leave room for it within
    // the years 1 to 9999.
    constexpr double century = 100 * 365.25 * 86400;
    if (time.Year() < 200 || time.Year() > 9800 || std::abs(jump) > century) return {};
    return {true, time, float(jump)};
}

/// Servers write them as numbers or as texts.
std::optional<int64_t> MillisecondsOf(const Json& json)
{
    int64_t number = 0;
    if (json.is_int64()) return json.get_int64();
    // The bound keeps the rounded number within 64 bits, and also turns down NaN, for which the
    // comparison is false.
    if (json.is_double() && std::abs(json.get_double()) < 1e18) return std::llround(json.get_double());
    if (json.is_string() && FromText(number, std::string_view(json.get_string()))) return number;
    return std::nullopt;
}

}

Task<FetchedTime> BaseTimeGetter::Fetch(std::string url, FetchedTime (*read)(std::string_view))
{
    // This cancels the getter's previous fetch, so it has to come before the new token is taken.
    fetching.Renew();
    const auto [error, body] = co_await OrCancelled(Network::WebRequestHelper::Get(url, httpTimeout), fetching.GetToken()).OrThrow();
    const FetchedTime fetched = error.isNetworkError ? FetchedTime() : read(body);
    if (!fetched.success) Q7NLogger::Log("ServerTime:: {}", error.text.empty() ? "the reply holds no time" : error.text);
    co_return fetched;
}

FetchedTime VorteqTimeGetter::Read(std::string_view body)
{
    // The length must match exactly, so even a line break after the 14 digits makes the reply
    // unreadable.
    const bool isDigits = body.size() == 14 && body.find_first_not_of("0123456789") == body.npos;
    const std::optional<DateTime> time = isDigits ? DateTime::ParseExact(body, "yyyyMMddHHmmss") : std::nullopt;
    return time ? Accepted(*time) : FetchedTime();
}

FetchedTime CustomTimeGetter::Read(std::string_view body)
{
    try
    {
        const Json json = ParseJson(body);
        const auto now = MillisecondsOf(Member(json, "now"));
        // A null diff means no jump, but one that is there and cannot be read fails the whole
        // reply. A diff of 1500 becomes a jump of 1.5 seconds.
        const auto diff = Member(json, "diff").is_null() ? 0 : MillisecondsOf(Member(json, "diff"));
        if (now && diff) return Accepted(DateTimeExtension::ToDateTime(*now), double(*diff) * 0.001);
    }
    catch (const JsonError&)
    {}
    catch (const std::out_of_range&)
    {}
    return {};
}

Task<FetchedTime> GoogleNTPTimeGetter::GetTime()
{
    std::string request(ntpPacketSize, '\0');
    request[0] = 0x1B; // version 3, from a client
    // A failed lookup or exchange that throws a runtime_error ends as a fetch without success, so
    // that the caller's retries go on.
    try
    {
        const std::string address = co_await Datagrams::LookUp(host).OrThrow();
        co_return Read(co_await Datagrams::Exchange(address, port, request, ntpTimeout).OrThrow());
    }
    catch (const std::runtime_error& failure)
    {
        Q7NLogger::Log("ServerTime:: {}", failure.what());
    }
    co_return FetchedTime();
}

FetchedTime GoogleNTPTimeGetter::Read(std::string_view packet)
{
    if (packet.size() < ntpPacketSize) return {};
    uint64_t stamp = 0; // seconds since 1900, with 32 bits after the point
    // The bytes come with the highest first. The cast keeps a byte of 0x80 or more from being
    // extended with sign bits over those already read.
    for (const char byte : packet.substr(ntpTransmitTimeAt, 8)) stamp = stamp << 8 | uint8_t(byte);
    // The upper half counts seconds and the lower half fractions: 0x80000000 below gives 500
    // milliseconds.
    const uint64_t milliseconds = (stamp >> 32) * 1000 + ((stamp & 0xFFFF'FFFF) * 1000 >> 32);
    // An empty stamp counts as no answer: success stays false, and the device's time is only
    // filled in.
    if (milliseconds == 0) return {.time = DateTime::UtcNow()};
    return Accepted(DateTime(1900, 1, 1, 0, 0, 0, DateTime::Kind::Utc) + TimeSpan(int64_t(milliseconds) * TimeSpan::TicksPerMillisecond));
}

}
