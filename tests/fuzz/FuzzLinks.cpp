// cmake --preset fuzz && cmake --build --preset fuzz --target fuzz_links && build/fuzz/fuzz_links -max_total_time=600 tests/fuzz/links

#include "engine/core/Encoding.h"
#include "platform/deep_link/Link.h"

using Q7NPlatform::DeepLink::Link, Q7NPlatform::DeepLink::LinkParameters;

/// An address is read or refused, and what was read of it reads the same when it is written out again.
extern "C" int FuzzLinks(const uint8_t* data, size_t size)
{
    std::string host;
    LinkParameters parameters;
    try
    {
        const Link link({reinterpret_cast<const char*>(data), size});
        host = link.host;
        parameters = link.Parameters();
    }
    catch (const std::invalid_argument&)
    {
        return 0;
    }

    std::string url = "a://" + host;
    for (char before = '?'; const auto& [name, value] : parameters)
        url += std::exchange(before, '&') + Engine::EscapeUrl(name) + "=" + Engine::EscapeUrl(value);
    if (url.size() > Link::MostBytes) return 0;
    if (const Link again(url); again.host != host || again.Parameters() != parameters) __builtin_trap();
    return 0;
}
