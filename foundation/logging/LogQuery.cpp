/*
 * Builds the query string of a log event and puts it into an address. Begin fills the pairs with
 * values that are already escaped, callers may add more, ToText joins them in their order, and
 * Address sets the text between the path and the fragment. ToText escapes nothing, so a raw value
 * added after Begin goes out raw.
 */
#include "foundation/logging/LogQuery.h"

#include "engine/core/Encoding.h"
#include "foundation/logging/AppFacts.h"

namespace Q7NPlatform::Diagnostics
{

LogQuery::Pairs LogQuery::Begin(std::string_view eventName, Engine::DateTime utc, std::string_view vid, std::string_view prefix)
{
    using Engine::EscapeUrl;
    const std::string identifier = AppFacts::Identifier(), version = EscapeUrl(AppFacts::Version());
    Pairs pairs;
    pairs["event"] = EscapeUrl(eventName);
    pairs["logdate"] = Date(utc);
    // Without a dot rfind gives npos, and npos + 1 wraps to 0, so the whole identifier is taken;
    // "com.studio.game" gives "game".
    pairs["a"] = EscapeUrl(identifier.substr(identifier.rfind('.') + 1));
    pairs["b"] = EscapeUrl(identifier);
    pairs["vid"] = EscapeUrl(vid);
    pairs["v"] = version;
    pairs["dv"] = version + EscapeUrl(prefix);
    pairs["o"] = EscapeUrl(AppFacts::OperatingSystem());
    pairs["d"] = EscapeUrl(AppFacts::DeviceModel());
    return pairs;
}

std::string LogQuery::Date(Engine::DateTime utc) { return Engine::EscapeUrl(utc.ToString(DATE_FORMAT) + " GMT"); }

std::string_view LogQuery::QueryOf(std::string_view address)
{
    // The fragment goes first, or a '?' inside it would be taken for the start of the query.
    address = address.substr(0, address.find('#'));
    return address.substr(std::min(address.find('?'), address.size()));
}

std::string LogQuery::ToText(const Pairs& pairs)
{
    std::string text;
    for (const auto& [name, value] : pairs) text += (text.empty() ? '?' : '&') + name + '=' + value;
    return text;
}

std::string LogQuery::Address(std::string_view address, const Pairs& pairs)
{
    const std::string_view fragment = address.substr(std::min(address.find('#'), address.size()));
    return fmt::format("{}{}{}", address.substr(0, address.find_first_of("?#")), ToText(pairs), fragment);
}

}
