#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/OrderedMap.h"

#include <string>

namespace Q7NPlatform::Diagnostics
{

/// The query in which the log server gets an event. Its values are escaped when they are put in, and never afterwards.
struct LogQuery
{
    using Pairs = Engine::OrderedMap<std::string, std::string>;
    static constexpr const char* DATE_FORMAT = "yyyy-MM-dd HH:mm:ss";

    /// What each begins with: the event, its time, the app and the device.
    static Pairs Begin(std::string_view eventName, Engine::DateTime utc, std::string_view vid, std::string_view prefix);
    static std::string Date(Engine::DateTime utc);

    /// Of an address, with its '?'; or empty.
    static std::string_view QueryOf(std::string_view address);
    static std::string ToText(const Pairs& pairs);
    /// The address with these pairs in place of its query.
    static std::string Address(std::string_view address, const Pairs& pairs);
};

}
