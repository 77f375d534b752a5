/*
 * Turns the stored text of a setting into a number or a truth value, trimming it first. A text
 * that does not fit is reported through AssertParsed and yields 0 or false.
 */
#include "platform/remote_config/ConfigValue.h"

#include "engine/core/Words.h"
#include "platform/remote_config/InternalLog.h"

namespace Q7NPlatform::RemoteConfig
{

namespace
{

void AssertParsed(bool isParsed, const ConfigValue& value, std::string_view type)
{
    InternalLog::Assert(isParsed, fmt::format("{} Failed to parse {} as {}", value.ToString(), value.StringValue, type));
}

template <class T> T ParsedNumber(const ConfigValue& value, std::string_view text, std::string_view type)
{
    T number{};
    // A text such as "+-5" is refused before the parser sees it.
    const bool isParsed = !text.starts_with("+-") && Engine::FromText(number, text);
    AssertParsed(isParsed, value, type);
    return isParsed ? number : 0;
}

}

int64_t ConfigValue::LongValue() const { return ParsedNumber<int64_t>(*this, Engine::Trim(StringValue), "long"); }

double ConfigValue::DoubleValue() const
{
    std::string text(Engine::Trim(StringValue));
    const auto wholeEnd = text.begin() + std::ptrdiff_t(std::min(text.find_first_of(".eE"), text.size()));
    // Commas go only from the whole part: "1,234.5e3" becomes "1234.5e3". One after the point
    // stays, and a leading one keeps them all.
    if (!text.starts_with(',')) text.erase(std::remove(text.begin(), wholeEnd, ','), wholeEnd);
    return ParsedNumber<double>(*this, text, "double");
}

bool ConfigValue::BoolValue() const
{
    const std::string text = Engine::InSmallLetters(Engine::Trim(StringValue));
    AssertParsed(text == "true" || text == "false", *this, "bool");
    return text == "true";
}

}
