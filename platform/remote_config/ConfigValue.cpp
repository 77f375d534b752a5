#include "platform/remote_config/ConfigValue.h"

#include "platform/remote_config/InternalLog.h"

#include <boost/algorithm/string.hpp>

namespace Q7NPlatform::RemoteConfig
{

namespace
{

void AssertParsed(bool isParsed, const ConfigValue& value, std::string_view type)
{
    InternalLog::Assert(isParsed, fmt::format("{} Failed to parse {} as {}", value.ToString(), value.StringValue, type));
}

template <class T> T ParsedNumber(const ConfigValue& value, const std::string& text, std::string_view type)
{
    T number{};
    const bool isParsed = !text.starts_with("+-") && Engine::FromText(number, text);
    AssertParsed(isParsed, value, type);
    return isParsed ? number : 0;
}

}

int64_t ConfigValue::LongValue() const { return ParsedNumber<int64_t>(*this, boost::trim_copy(StringValue), "long"); }

double ConfigValue::DoubleValue() const
{
    std::string text = boost::trim_copy(StringValue);
    const auto wholeEnd = text.begin() + std::ptrdiff_t(std::min(text.find_first_of(".eE"), text.size()));
    if (!text.starts_with(',')) text.erase(std::remove(text.begin(), wholeEnd, ','), wholeEnd);
    return ParsedNumber<double>(*this, text, "double");
}

bool ConfigValue::BoolValue() const
{
    const std::string text = boost::to_lower_copy(boost::trim_copy(StringValue));
    AssertParsed(text == "true" || text == "false", *this, "bool");
    return text == "true";
}

}
